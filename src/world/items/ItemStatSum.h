#pragma once

struct ItemStatBlock;

// Adds what an item that is set into another gives. Of two durations the longer one holds.
void AddStats(ItemStatBlock& sum, const ItemStatBlock& more);
