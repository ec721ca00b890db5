#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemShop : public CUIUnbuiltWindow
{
public:
    // Its third tab holds what the player has sold.
    bool IsOnBuyBackTab() const
    {
        UNBUILT();
        return false;
    }
};
