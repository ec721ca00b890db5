#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuickSlot : public CUIUnbuiltWindow
{
public:
    void LayoutHUD() { UNBUILT(); }
    void OnSecondTab(bool /*enabled*/) { UNBUILT(); }
};
