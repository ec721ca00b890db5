#pragma once

#include <cstdint>

struct ItemInstance;
struct ItemTableRow;

// What an NPC's shop pays, before its surcharge.
uint64_t GetItemValue(const ItemInstance& item);
// What a shop adds to a price; `selling` when it is the player who sells.
int64_t GetPriceSurcharge(int priceClass, int64_t price, bool selling);
// What a shop asks for a piece: money, or the item that it takes for it.
int64_t GetGoodsPrice(const ItemTableRow& row);
// Money in any case: twice what the shop has paid.
int64_t GetBuyBackPrice(const ItemInstance& item);
