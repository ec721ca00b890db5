#pragma once

#include "world/items/ItemInstance.h"

#include <functional>
#include <optional>

enum class ItemSub : uint8_t;

// What the player asks of the server about one item, or about two that change places. True when the request
// went out.
bool SendItemRequest(ItemSub sub, ItemInstance item);
bool SendItemRequest(ItemSub sub, const ItemSwap& swap);
void RequestOtherWeapon();

// An item that the player was asked about, as it is now. Nothing when its slot holds another, or when it is
// gear that has been changed: the answer was not about that.
std::optional<ItemInstance> FindAgain(const ItemInstance& asked);
// What such an answer does with the item that was found again.
std::function<void()> IfStillThere(const ItemInstance& asked,
                                   std::function<void(const ItemInstance&)> action);
void DestroyItem(const ItemInstance& item);
