#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemUpgradeInv : public CUIUnbuiltWindow
{
public:
    int FindAreaForItem(CUIItemIcon*)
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
