#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUILockInven2 : public CUIUnbuiltWindow
{
public:
    uint16_t itemSlot = 0;  // of the item that locks the inventory
    std::string lockCode;
};
