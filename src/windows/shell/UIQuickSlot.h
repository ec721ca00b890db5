#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuickSlot : public CUIUnbuiltWindow
{
public:
    void LayoutHUD() { UNBUILT(); }
    void OnSecondTab(bool /*enabled*/) { UNBUILT(); }
    bool IsSaveConfirmed() const
    {
        UNBUILT();
        return true;
    }
    void UseByHotkey(int /*index*/) { UNBUILT(); }
    void SetPage(int) { UNBUILT(); }
};
