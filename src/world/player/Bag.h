#pragma once

#include "world/items/ItemSlots.h"

#include <span>

struct ItemInstance;

// What the local player carries in its bag, and where it wears it. A slot that is not found is
// item_slot::kNone.

// The slots of its open tabs.
std::span<const int> UsableBagSlots();
bool IsOnClosedTab(int slot);
int FindEmptyBagSlot();
int CountEmptyBagSlots();

int FindSlotOfItem(int32_t itemId, SlotRange slots);
// On its open tabs.
int FindInBag(int32_t itemId);
int CountItemById(int32_t itemId, bool evenOnClosedTab);
// Sub-kind 0 stands for any.
int CountItemsOfKind(uint8_t kind, uint8_t subKind = 0);
// The first; null without one.
const ItemInstance* FindBagItemByKind(uint8_t kind);
// Worn ones count too.
bool IsItemKindInBag(uint8_t kind);
// Whether the time of such an item runs, apart from the one in the slot `except`.
bool IsItemKindRunning(uint8_t kind, int except = item_slot::kNone);

// Where something with that equipment position is worn: a weapon in the hand that is in use.
int GetWearingSlot(int position);
int GetSpareWeaponSlot();
