#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChangeDress : public CUIUnbuiltWindow
{
public:
    // The player's slot of the item in that place; 0 for an empty one.
    uint16_t GetSlot(int) const
    {
        UNBUILT();
        return 0;
    }
};
