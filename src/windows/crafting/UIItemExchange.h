#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemExchange : public CUIUnbuiltWindow
{
public:
    int GetPendingId() const
    {
        UNBUILT();
        return -1;
    }
    void ForgetPending() { UNBUILT(); }
    void EnableMoneyButton() { UNBUILT(); }

    bool wantedLock = false;
};
