#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChange : public CUIUnbuiltWindow
{
public:
    int itemSlot = -1;
};
