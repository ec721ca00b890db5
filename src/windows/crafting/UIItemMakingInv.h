#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemMakingInv : public CUIUnbuiltWindow
{
public:
    int GetTargetSlot(CUIItemIcon*)
    {
        UNBUILT();
        return -1;
    }
    bool PutSlot(CUIItemIcon*, int /*cell*/)
    {
        UNBUILT();
        return false;
    }
};
