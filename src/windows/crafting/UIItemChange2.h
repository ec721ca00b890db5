#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemTableRow;

class CUIItemChange2 : public CUIUnbuiltWindow
{
public:
    void SetItem(const ItemTableRow&) { UNBUILT(); }
    void SetChangeItemSlot(int) { UNBUILT(); }

    int targetSlot = -1;
};
