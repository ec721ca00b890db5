#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemSocket : public CUIUnbuiltWindow
{
public:
    void SetBaseItem(CUIItemIcon*) { UNBUILT(); }
    bool PlaceItemFromBag(CUIItemIcon*)
    {
        UNBUILT();
        return false;
    }
    void RemoveAddOption() { UNBUILT(); }
};
