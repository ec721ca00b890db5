#pragma once

#include <cstdint>
#include <optional>
#include <string>

struct ItemInstance;
struct ItemSwap;
struct ItemTableRow;

// Moving the player's items. Nothing changes until the server replies.

// From the item's slot to its toSlot. True when a request went out, here and in the next.
bool RequestMove(const ItemInstance& item, bool merge = false);
bool RequestSwap(const ItemSwap& swap);
// Neither item would go where the bag or the second inventory is closed. Says so otherwise, and the picked-up
// item goes back.
bool RequireOpenPlaces(const ItemSwap& swap);
// While the player lists items that a villager shall take, nothing else is done with them.
bool IsDeletingItems();
// Into the first empty slot of the bag. False when there is none, or items are being deleted.
bool ReturnToBag(const ItemInstance& item);

// That slot. Tells the player when the bag is full.
std::optional<int> RequireEmptyBagSlot();
// For something new that is to go into `slot`, which was free when the player was asked about it. By the time
// of the answer something may have been picked up into it, and then another takes its place.
std::optional<int> RequireStillEmpty(int slot);
// The question whether something sold or thrown away shall come back for that price.
std::string FormatTakeBack(const ItemTableRow& row, int64_t price);
