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
    void SelectImage() { UNBUILT(); }
    void ShowState(uint16_t /*kind*/, const std::string& /*text*/) { UNBUILT(); }
};
