#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChr_View : public CUIUnbuiltWindow
{
public:
    void SetArea(const Rect&) { UNBUILT(); }
    void SetBackgroundFill(bool) { UNBUILT(); }
};
