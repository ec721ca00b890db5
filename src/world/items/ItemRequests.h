#pragma once

#include "ui/Pending.h"
#include "world/PlayerData.h"
#include "world/items/ItemInstance.h"

#include <functional>
#include <optional>

enum class ItemSub : uint8_t;

// What has been asked about the player's items and awaits its answer.
struct PendingItemRequests
{
    // An item may lie elsewhere when the answer has come.
    bool Any() const { return move || swap || merge || buy || sell || use || refill; }

    Pending move;
    Pending swap;
    Pending merge;
    Pending buy;
    Pending sell;
    Pending use{1.5f};  // a lost answer must not keep anybody from the next potion for long
    Pending refill;     // the bag is sorted or sent anew, until its last item has come
};
inline PendingItemRequests g_PendingItems = PlayerFact(&g_PendingItems);

// What the player asks of the server about one item, or about two that change places. True when the request
// went out.
bool SendItemRequest(ItemSub sub, ItemInstance item);
bool SendItemRequest(ItemSub sub, const ItemSwap& swap);
// One at a time: `reply` tells whether the answer to another is awaited.
bool SendItemRequestOnce(Pending& reply, ItemSub sub, const ItemInstance& item);
bool SendItemUse(const ItemInstance& item);
void RequestOtherWeapon();

// An item that the player was asked about, as it is now. Nothing when its slot holds another, or when it is
// gear that has been changed: the answer was not about that.
std::optional<ItemInstance> FindAgain(const ItemInstance& asked);
// What such an answer does with the item that was found again.
std::function<void()> IfStillThere(const ItemInstance& asked,
                                   std::function<void(const ItemInstance&)> action);
void DestroyItem(const ItemInstance& item);
