#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaInfo : public CUIUnbuiltWindow
{
public:
    void SetGuildEmblem(int /*guildId*/, bool /*force*/) { UNBUILT(); }
};
