/*
 * Checks and sends the requests that move, merge and swap the player's items, and finds empty bag
 * slots for them. The requests are tracked in g_PendingItems, where a swap that is out holds back
 * moves, merges and further swaps. ReturnToBag and RequireStillEmpty both rely on
 * RequireEmptyBagSlot, which also tells the player when there is no room.
 */
#include "windows/items/ItemMoves.h"

#include "data/CommonMessages.h"
#include "data/Placeholder.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/SecondInventory.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextCost = 859;
constexpr int32_t kTextAskTakeBack = 932;
constexpr int32_t kMessageStartedItemStays = 53076;

bool WouldUnseatRider(int from, int to)
{
    // Either end counts, so the pet can neither be taken off nor replaced meanwhile.
    return IsOneOf(item_slot::kPet, from, to) && IsMounting();
}

// What is worn may only make way for something that the player can wear in its place.
bool MayMakeWay(const ItemSwap& swap, const ItemTableRow& leaving)
{
    // `swap.b` is what would come into the slot that `swap.a` leaves. In the pet slot, one that is
    // not for use in a form is turned away while the player has a form.
    const ItemTableRow* newcomer = ItemTable::Find(swap.b.itemId);
    if (leaving.equipPos == item_slot::kPet && newcomer && newcomer->useRule == use_rule::kNotInForm &&
        g_pMyPlayer->m_byForm != 0)
        return false;
    return !item_slot::IsWornByPlayer(swap.a.from) || g_pMyPlayer->CanUseItem(newcomer, swap.a.from);
}

bool MaySwap(const ItemSwap& swap)
{
    using namespace item_slot;
    if (!RequireOpenPlaces(swap))
        return false;

    const ItemInstance* a = g_pMyPlayer->GetInvenItem(swap.a.from);
    const ItemTableRow* row = ItemTable::Find(swap.a.itemId);
    if (!a || !row)
        return false;
    if (!MayMakeWay(swap, *row))
        return RefuseDrop(item_message::kCannotWear);
    // RequestMove has the same rule for plain moves: an item whose period has not begun is not put
    // on by dragging.
    if (IsPeriodUnstarted(*a, *row) && (kEquipment.Holds(swap.b.from) || kExtraEquipment.Holds(swap.b.from)))
        return false;

    // Both slots have to be filled, since a move into an empty one is RequestMove's work.
    const ItemInstance* b = g_pMyPlayer->GetInvenItem(swap.b.from);
    if (!b || !MayWearAtOnce(*b, swap.a.from))
        return false;
    const ItemTableRow* other = ItemTable::Find(b->itemId);
    // `b` lies in the second inventory here, and the swap would carry it out, so a period-bound
    // item there blocks the swap.
    if (other && IsBoundByPeriod(*b, *other) && kSecondInventory.Holds(swap.b.from))
        return Refuse(kMessageStartedItemStays);
    return !WouldUnseatRider(swap.a.from, swap.b.from);
}
}  // namespace

bool RequestMove(const ItemInstance& item, bool merge)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || g_PendingItems.swap || WouldUnseatRider(item.slot, item.toSlot))
        return false;
    // Such an item is put on by using it, which asks first.
    if (IsPeriodUnstarted(item, *row) && item_slot::IsWorn(item.toSlot))
        return false;
    // Merges and moves have a Pending each, so a merge that is out does not hold back a move here.
    return merge ? SendItemRequestOnce(g_PendingItems.merge, ItemSub::Merge, item)
                 : SendItemRequestOnce(g_PendingItems.move, ItemSub::Move, item);
}

bool RequestSwap(const ItemSwap& swap)
{
    // MaySwap comes first, so the player hears its reasons even while another swap is out. The
    // assignment below replaces the Pending and must not be reached while that is still set.
    if (!MaySwap(swap) || g_PendingItems.swap)
        return false;
    g_PendingItems.swap = SendItemRequest(ItemSub::Swap, swap);
    return g_PendingItems.swap.IsOut();
}

bool RequireOpenPlaces(const ItemSwap& swap)
{
    for (const int slot : {swap.a.from, swap.b.from})
    {
        if (IsOnClosedTab(slot))
            return RefuseDrop(item_message::kSecondTabClosed);
        if (item_slot::kSecondInventoryExtension.Holds(slot) && !g_SecondInventory.extended)
            return RefuseDrop(item_message::kExtensionClosed);
    }
    return true;
}

bool IsDeletingItems()
{
    return g_pUIHandler->IsAnyVisible<CUIItemDelete, CUIItemRags>();
}

bool ReturnToBag(const ItemInstance& item)
{
    // An item id of 0 stands for no item.
    if (item.itemId == 0 || IsDeletingItems())
        return false;
    const std::optional<int> slot = RequireEmptyBagSlot();
    if (slot)
        RequestMove(item.Towards(*slot));
    // Tells whether there was a slot, not whether a request went out, which RequestMove may still
    // decline.
    return slot.has_value();
}

std::optional<int> RequireEmptyBagSlot()
{
    if (const int slot = FindEmptyBagSlot(); slot != item_slot::kNone)
        return slot;
    Refuse(kMessageBagFull);
    return std::nullopt;
}

std::optional<int> RequireStillEmpty(int slot)
{
    // A slot outside the bag is not checked for an occupant and comes back unchanged unless its
    // tab is closed.
    const bool isTaken = IsOnClosedTab(slot) || (item_slot::IsInBag(slot) && g_pMyPlayer->GetInvenItem(slot));
    return isTaken ? RequireEmptyBagSlot() : std::optional(slot);
}

std::string FormatTakeBack(const ItemTableRow& row, int64_t price)
{
    std::string question = GetUIString(kTextAskTakeBack);
    FillPlaceholder(question, row.name);
    return fmt::format("{} {} : {}", question, GetUIString(kTextCost), FormatMoney(price));
}
