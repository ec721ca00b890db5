#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaInventory : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
};
