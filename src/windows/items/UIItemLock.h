#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemLock : public CUIUnbuiltWindow
{
public:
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
