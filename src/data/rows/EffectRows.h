#pragma once

#include "data/Columns.h"

// The layouts of these two tables are shared with existing data files: no column can be added.

struct FXTableRow
{
    TABLE_ROW("tb_FX_Table");
    COLUMN(int32_t, id);
    COLUMN(std::string, file);
    COLUMN(int32_t, soundId);  // 0: silent
};

struct SoundTableRow
{
    TABLE_ROW("tb_Sound_Table");
    COLUMN(int32_t, id);
    COLUMN(std::string, file);
    COLUMNS(int32_t, unused, 2);
};
