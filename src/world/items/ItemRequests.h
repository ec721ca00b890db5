#pragma once

#include "world/items/ItemInstance.h"

enum class ItemSub : uint8_t;

// What the player asks of the server about one item, or about two that change places. Some replies read the
// staged item, which changes only when the request does go out.
bool SendItemRequest(ItemSub sub, ItemInstance item);
bool SendItemRequest(ItemSub sub, const ItemSwap& swap);
void RequestOtherWeapon();
