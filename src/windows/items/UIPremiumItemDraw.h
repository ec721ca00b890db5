#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemDraw : public CUIUnbuiltWindow
{
public:
    void ShowIfLoaded() { UNBUILT(); }
    bool HasDraws() const
    {
        UNBUILT();
        return false;
    }
    void SetActiveKind() { UNBUILT(); }
    void SetGoldPcState(uint16_t /*kind*/, const std::string& /*text*/) { UNBUILT(); }
};
