#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class ByteReader;
class CUIItemIcon;

class CUIAuctionHouse : public CUIUnbuiltWindow
{
public:
    void PlaceItemForSale(CUIItemIcon*) { UNBUILT(); }
    void SetPrice(int64_t) { UNBUILT(); }
    void OnPacket(ByteReader&) { UNBUILT(); }
};
