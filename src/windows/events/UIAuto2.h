#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIAuto2 : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
    bool IsLootTarget(const ItemInstance&) const
    {
        UNBUILT();
        return false;
    }
    void SendStartStop(bool /*start*/) { UNBUILT(); }
};
