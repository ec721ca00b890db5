#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemCube : public CUIUnbuiltWindow
{
public:
    void MarkUsableItems(bool) { UNBUILT(); }
    bool AddFromBag(CUIItemIcon*)
    {
        UNBUILT();
        return false;
    }
};
