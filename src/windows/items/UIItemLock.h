#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemLock : public CUIUnbuiltWindow
{
public:
    int FindFreeCell(CUIItemIcon*)
    {
        UNBUILT();
        return -1;
    }
    bool AddItemAt(CUIItemIcon*, int /*cell*/)
    {
        UNBUILT();
        return false;
    }
    bool IsPopupShown() const
    {
        UNBUILT();
        return false;
    }
    bool HoldsSlot(int) const
    {
        UNBUILT();
        return false;
    }
};
