#pragma once

struct ItemTableRow;

// Of some kinds only one item may run at a time: whether none does in the bag, outside that slot.
bool HasNoActiveTwin(const ItemTableRow& row, int slot);
