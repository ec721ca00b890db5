#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICharacterInfo : public CUIUnbuiltWindow
{
public:
    // 0 or 1: which of the two weapon slots is in use.
    int GetWeaponSide() const
    {
        UNBUILT();
        return 0;
    }
};
