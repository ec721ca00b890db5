#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMyStateNew : public CUIUnbuiltWindow
{
public:
    void SetUp() { UNBUILT(); }
    // The frame of the bars with its margin; 0 without one.
    int GetFrameHeight() const
    {
        UNBUILT();
        return 0;
    }
    bool IsFuryCountdownRunning() const
    {
        UNBUILT();
        return false;
    }
    void Clear() { UNBUILT(); }
};
