#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIAuctionHouse : public CUIUnbuiltWindow
{
public:
    void PlaceItemForSale(CUIItemIcon*) { UNBUILT(); }
};
