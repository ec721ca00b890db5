#pragma once

#include "data/Columns.h"

// The pages that fill an NPC's shop.
struct ShopRow
{
    TABLE_ROW("tb_ShopTable_Item");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, pageIds, 5);
};

struct ShopGood
{
    COLUMN_GROUP();
    COLUMN(int32_t, itemId);
    COLUMN(uint16_t, slot);  // 0 to 59 on the first tab, 60 to 119 on the second
};

struct ShopPageRow
{
    TABLE_ROW("tb_ShopTable");
    COLUMN(int32_t, id);
    COLUMNS(ShopGood, goods, 20);
};
