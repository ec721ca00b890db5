#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMaking : public CUIUnbuiltWindow
{
public:
    // 0 to 3
    void SetMode(int) { UNBUILT(); }
};
