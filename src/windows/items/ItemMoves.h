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
// For something new that is to go into `slot`, which was free when the player was asked about it. By the time
// of the answer something may have been picked up into it, and then another takes its place.
std::optional<int> RequireStillEmpty(int slot);
