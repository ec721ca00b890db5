#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChangeDress : public CUIUnbuiltWindow
{
public:
    int mode = 0;  // 0 gives an item the look of another, 1 its own look back; set before the window is shown
    bool requestPending = false;

    // The player's slot of the item in that place; 0 for an empty one.
    uint16_t GetSlot(int) const
    {
        UNBUILT();
        return 0;
    }
};
