#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemServerMove : public CUIUnbuiltWindow
{
public:
    void SetItemSlot(int) { UNBUILT(); }
};
