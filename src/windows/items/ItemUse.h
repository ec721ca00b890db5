#pragma once

class CUIItemIcon;
struct ItemTableRow;

// What using an item of the player's means, kind by kind (world/items/ItemKinds.cpp). The bag and the quick
// slots both come here, after their own tests of whether it can be reached.

// False, after saying so, while the item's state forbids it.
bool RequireUsable(const CUIItemIcon& icon);
// Puts it on, or does what its kind says.
void UseOwnItem(const CUIItemIcon& icon);
// Whether no other item of a kind that runs alone is running. `slot` is the item's own.
bool HasNoActiveTwin(const ItemTableRow& row, int slot);
