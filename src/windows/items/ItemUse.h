#pragma once

#include "ui/Asker.h"
#include "world/items/ItemInstance.h"

class CUIItemIcon;
struct ItemTableRow;

// What using an item of the player's means, kind by kind (world/items/ItemKinds.cpp), for the bag, the quick
// slots and whoever else uses one.

// Puts it on, or does what its kind says, which may be to ask first.
void UseOwnItem(const CUIItemIcon& icon);
// The window of a kind that has one, when the server has agreed to a use.
void OpenWindowOfItem(const ItemTableRow& row, int slot);
// The same as UseOwnItem for what is for wearing (ItemWearing.cpp).
void Wear(const CUIItemIcon& icon, const ItemTableRow& row);
// For an item whose limited period has yet to begin. Something to wear then goes to `position`.
void AskPeriodStart(const Asker& asker, const ItemInstance& item, const ItemTableRow& row, int position);
// Whether a drag may put the item into the slot. Otherwise the player has been told why not, or asked first.
bool MayWearAtOnce(const ItemInstance& item, int slot);

// ---- Rules (ItemUseRules.cpp)

// The second press of a double click would take a new piece off again, or waste another scroll. Only potions
// are drunk, and materials laid into a window, as quickly as one can press.
bool IsPressedTwice(const CUIItemIcon& icon);
// False, after saying so, while the item's state forbids it.
bool RequireUsable(const CUIItemIcon& icon);
// Asks the server at once, unless something stands in the way. True when the request went out.
bool UseItem(const ItemInstance& item);
// Whether no other item of a kind that runs alone is running. `slot` is the item's own.
bool HasNoActiveTwin(const ItemTableRow& row, int slot);
// The player is getting into the saddle, or out of it.
bool IsMounting();
