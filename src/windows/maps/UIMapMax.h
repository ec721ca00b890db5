#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct Vector3;

class CUIMapMax : public CUIUnbuiltWindow
{
public:
    void SetMyPos(const Vector3&, float /*direction*/) { UNBUILT(); }
    void SetWorldSize(float /*width*/, float /*depth*/) { UNBUILT(); }
    void PlaceMarks() { UNBUILT(); }
    void ArrangeMarks() { UNBUILT(); }
};
