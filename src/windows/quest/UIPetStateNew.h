#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPetStateNew : public CUIUnbuiltWindow
{
public:
    int GetGauge() const
    {
        UNBUILT();
        return 0;
    }
    int GetGaugeMaximum() const
    {
        UNBUILT();
        return 100;
    }
    void UpdateFromPetRow() { UNBUILT(); }
};
