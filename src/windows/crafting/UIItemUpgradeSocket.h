#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemUpgradeSocket : public CUIUnbuiltWindow
{
public:
    // 0 or 1
    void SetMode(int) { UNBUILT(); }
    int FindSlotForItem(CUIItemIcon*)
    {
        UNBUILT();
        return -1;
    }
    bool PlaceItemFromBag(CUIItemIcon*, int /*cell*/)
    {
        UNBUILT();
        return false;
    }
};
