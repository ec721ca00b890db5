#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemDraw : public CUIUnbuiltWindow
{
public:
    void Reshow() { UNBUILT(); }
    bool HasDraws() const
    {
        UNBUILT();
        return false;
    }
};
