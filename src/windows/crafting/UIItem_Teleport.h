#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemTableRow;

class CUIItem_Teleport : public CUIUnbuiltWindow
{
public:
    void SetItem(const ItemTableRow&, int /*slot*/) { UNBUILT(); }
    void UpdatePlaces() { UNBUILT(); }
};
