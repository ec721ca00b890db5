#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemMaking : public CUIUnbuiltWindow
{
public:
    bool PutItem(CUIItemIcon*)
    {
        UNBUILT();
        return false;
    }
};
