#pragma once

#include "ui/UIPtr.h"

class CJ8UIBase;
class CUIItemIcon;
struct ItemInstance;

enum class CellLook
{
    Small,  // in the cell's corner
    Large,  // in its middle
};

// A visible icon of the item in a window's cell. The caller owns it.
UIPtr<CUIItemIcon> ShowItemIn(const CJ8UIBase& cell, const ItemInstance& item,
                              CellLook look = CellLook::Small);
