#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct Vector3;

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
    void SetMyPos(const Vector3&, float /*direction*/) { UNBUILT(); }
    void SetWorldSize(float /*width*/, float /*depth*/) { UNBUILT(); }
    void ArrangeMarks() { UNBUILT(); }
    void SetWorldName(const std::string&) { UNBUILT(); }
    void SetFieldTitle(int /*position*/) { UNBUILT(); }
};
