#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIAuto2 : public CUIUnbuiltWindow
{
public:
    void RefreshSlots() { UNBUILT(); }
};
