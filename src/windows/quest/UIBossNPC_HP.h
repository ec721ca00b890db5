#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBossNPC_HP : public CUIUnbuiltWindow
{
public:
    void SetHP(uint32_t /*maximum*/, uint32_t /*current*/) { UNBUILT(); }
    void SetTime(uint32_t /*seconds*/) { UNBUILT(); }
};
