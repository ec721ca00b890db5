#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBottle : public CUIUnbuiltWindow
{
public:
    void SetBottle(int /*slot*/, int /*kind*/, bool /*force*/) { UNBUILT(); }
    void DropOnBag(int /*slot*/) { UNBUILT(); }
    void OnFillDone() { UNBUILT(); }
};
