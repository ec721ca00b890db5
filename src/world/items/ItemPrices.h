#pragma once

#include <cstdint>

struct ItemInstance;

// What an NPC's shop pays, before its surcharge.
uint64_t GetItemValue(const ItemInstance& item);
// What a shop adds to a price; `selling` when it is the player who sells.
int64_t GetPriceSurcharge(int priceClass, int64_t price, bool selling);
// Twice what the shop has paid.
int64_t GetBuyBackPrice(const ItemInstance& item);
