#pragma once

#include "data/Columns.h"

// The columns of the effect table and the sound table are shared with existing data files.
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

// An effect and the point of a character at which it starts.
struct AnchoredEffect
{
    COLUMN_GROUP();
    COLUMN(int32_t, number);
    COLUMN(uint8_t, anchor);
};

// By the status slot, 0 to 45.
struct CharacterStatusRow
{
    TABLE_ROW("tb_CharacterStatus");
    COLUMN(int32_t, id);
    COLUMN(AnchoredEffect, effect);
};

// By the flag of a hit's result: 1, 2, 4 or 8.
struct ResultEffectRow
{
    TABLE_ROW("tb_ResultEffect");
    COLUMN(int32_t, id);
    COLUMN(AnchoredEffect, effect);
};

// One effect in its forms for the kinds of weapon.
struct FxLinkRow
{
    TABLE_ROW("tb_FxLink");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, effects, 11);  // by the weapon effect code
};

struct MissileTableRow
{
    TABLE_ROW("tb_MissileTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, modelFile);  // empty: none
    COLUMN(uint8_t, mode);           // 1 flies straight at the target's middle
    COLUMN(float, speed);
    COLUMN(float, lifetime);  // seconds that it stays after the hit
    COLUMN(int32_t, launchEffect);
    COLUMN(int32_t, flightEffect);
    COLUMN(int32_t, hitEffect);
};
