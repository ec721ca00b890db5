#pragma once

#include "data/Columns.h"

// How an event takes bids.
struct PriceTableRow
{
    TABLE_ROW("tb_ZazaPrice");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, coinItemIds, 3);
    COLUMN(uint32_t, price);      // of a bid, in coins
    COLUMN(uint8_t, escalating);  // not 0: each bid placed before adds the price once more
    COLUMN(uint16_t, maxBids);
};

// A treasure hunter who can be sent out from a house; numbered from 1.
struct TreasureHunterRow
{
    TABLE_ROW("tb_Treasure_HunterTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, pictureFile);
    COLUMN(uint32_t, cost);
};
