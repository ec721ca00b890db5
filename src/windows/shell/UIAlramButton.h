#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAlramButton : public CUIUnbuiltWindow
{
public:
    Point GetOffset() const
    {
        UNBUILT();
        return {};
    }
    void ShowMailIcon() { UNBUILT(); }
};
