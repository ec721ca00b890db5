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

    int m_iPendingKind = 0;  // the one to switch to; 0 for none
};
