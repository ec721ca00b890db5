#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemExchange : public CUIUnbuiltWindow
{
public:
    bool AddFromBag(CUIItemIcon*)
    {
        UNBUILT();
        return false;
    }
    int GetPendingId() const
    {
        UNBUILT();
        return -1;
    }
    void ForgetPending() { UNBUILT(); }
    void EnableMoneyButton() { UNBUILT(); }

    bool wantedLock = false;
};
