#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIRest : public CUIUnbuiltWindow
{
public:
    void SetValue(int /*value*/, int /*maximum*/) { UNBUILT(); }
};
