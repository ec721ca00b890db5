#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIOtherItemView : public CUIUnbuiltWindow
{
public:
    void SetOwnerName(std::string_view) { UNBUILT(); }
    void AddItem(const ItemInstance&) { UNBUILT(); }
};
