#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemState : public CUIUnbuiltWindow
{
public:
    bool IsTeleportActive() const
    {
        UNBUILT();
        return false;
    }
};
