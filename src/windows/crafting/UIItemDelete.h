#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemDelete : public CUIUnbuiltWindow
{
public:
    int FindBySlot(int) const
    {
        UNBUILT();
        return -1;
    }
};
