#pragma once

#include "ui/Pending.h"
#include "world/PlayerData.h"
#include "world/items/ItemInstance.h"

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
    Pending takeBack;   // from the waste basket or a shop; two at once would name the same free slot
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
void DestroyItem(const ItemInstance& item);
