#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIJewel : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
};
