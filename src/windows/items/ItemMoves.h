#pragma once

#include <optional>

struct ItemInstance;
struct ItemSwap;

// Moving the player's items. Nothing changes until the server replies.

// From the item's slot to its toSlot. True when a request went out, here and in the next.
bool RequestMove(const ItemInstance& item, bool merge = false);
bool RequestSwap(const ItemSwap& swap);
// Into the first empty slot of the bag. False when there is none, or items are being deleted.
bool ReturnToBag(const ItemInstance& item);

// That slot. Tells the player when the bag is full.
std::optional<int> RequireEmptyBagSlot();
