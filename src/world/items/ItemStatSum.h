#pragma once

struct ItemInstance;
struct ItemStatBlock;
struct ItemTableRow;

// What an item gives together with the items set into it. Of two durations the longer one holds.
ItemStatBlock GetStatSum(const ItemInstance& item, const ItemTableRow& row);
