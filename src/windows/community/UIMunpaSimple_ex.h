#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaSimple_ex : public CUIUnbuiltWindow
{
public:
    void OnGuildRenamed(int32_t /*guildId*/) { UNBUILT(); }
};
