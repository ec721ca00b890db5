#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemExchange : public CUIUnbuiltWindow
{
public:
    bool AddFromBag(CUIItemIcon*)
    {
        UNBUILT();
        return false;
    }
};
