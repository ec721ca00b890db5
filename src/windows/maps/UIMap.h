#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMap : public CUIUnbuiltWindow
{
public:
    void CreateDeviceObjects() { UNBUILT(); }
    Point GetMapImagePos() const
    {
        UNBUILT();
        return {};
    }
    // What the clock hangs under; null when the layout has none.
    const CJ8UIBase* GetClockFrame() const
    {
        UNBUILT();
        return nullptr;
    }
};
