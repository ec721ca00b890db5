#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemUpgradeSocket : public CUIUnbuiltWindow
{
public:
    // 0 or 1
    void SetMode(int) { UNBUILT(); }
};
