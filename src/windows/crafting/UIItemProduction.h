#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIItemProduction : public CUIUnbuiltWindow
{
public:
    void OnItemChanged(const ItemInstance&) { UNBUILT(); }
};
