#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIItemProduction : public CUIUnbuiltWindow
{
public:
    uint8_t productionKind = 0;  // of the recipes that are listed; set before the window is shown

    void OnItemChanged(const ItemInstance&) { UNBUILT(); }
};
