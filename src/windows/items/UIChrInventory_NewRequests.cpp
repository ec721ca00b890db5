// What the bag asks of the server, and what it asks the player first.

#include "windows/items/UIChrInventory_New.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "ui/Question.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/SecondInventory.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kUITextPieces = 81;
constexpr int32_t kMessageAskBuy = 10088;
constexpr int32_t kMessageAskThrowAway = 19012;
constexpr int32_t kMessageStartedItemStays = 53076;

constexpr float kUseLockSeconds = 1.5f;

bool WouldUnseatRider(int from, int to)
{
    // The pet's slot at either end is enough: taking the mount off and replacing it would both
    // unseat the rider.
    return IsOneOf(item_slot::kPet, from, to) && IsMounting();
}

// What is worn may only make way for something that the player can wear in its place.
bool MayMakeWay(const ItemSwap& swap, const ItemTableRow& leaving)
{
    const ItemTableRow* newcomer = ItemTable::Find(swap.b.itemId);
    // Taking a pet off by a swap puts the newcomer on, which is not allowed while the player is in
    // a form if its rule is kNotInForm.
    if (leaving.equipPos == item_slot::kPet && newcomer && newcomer->useRule == use_rule::kNotInForm &&
        g_pMyPlayer->m_byForm != 0)
        return false;
    // The newcomer is tested against the slot that gets free. If the first item was not worn by
    // the player, nothing is put on there and the test is skipped.
    return !item_slot::IsWornByPlayer(swap.a.from) || g_pMyPlayer->CanUseItem(newcomer, swap.a.from);
}
}  // namespace

bool CUIChrInventory_New::RequestMove(const ItemInstance& item, bool merge)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // A swap that is still unanswered may change either slot, so no move is sent until its reply
    // has come.
    if (!row || pending.swap || WouldUnseatRider(item.slot, item.toSlot))
        return false;
    // Such an item is put on by using it, which asks first.
    if (IsPeriodUnstarted(item, *row) && item_slot::IsWorn(item.toSlot))
        return false;
    // Merge and move have separate pending marks, so one waiting for its reply doesn't hold up the
    // other. False means that nothing went out.
    return merge ? SendOnce(pending.merge, ItemSub::Merge, item)
                 : SendOnce(pending.move, ItemSub::Move, item);
}

bool CUIChrInventory_New::RequestSwap(const ItemSwap& swap)
{
    // MaySwap comes first, so the player hears why a swap is impossible even while another one is
    // pending.
    if (!MaySwap(swap) || pending.swap)
        return false;
    pending.swap = SendItemRequest(ItemSub::Swap, swap);
    return pending.swap.IsOut();
}

bool CUIChrInventory_New::MaySwap(const ItemSwap& swap) const
{
    using namespace item_slot;
    // Tested before the icons are looked up, so a closed extension is always explained and not
    // passed over silently.
    if (kSecondInventoryExtension.Holds(swap.a.from) && !g_SecondInventory.extended)
        return RefuseDrop(item_message::kExtensionClosed);

    const CUIItemIcon* a = OwnIconAt(swap.a.from);
    const ItemTableRow* row = ItemTable::Find(swap.a.itemId);
    // A reply may have emptied the slot since the swap was put together. The same is checked for
    // the other side below.
    if (!a || !row)
        return false;
    if (!MayMakeWay(swap, *row))
        return RefuseDrop(item_message::kCannotWear);
    // The counterpart of the rule in RequestMove: an item whose period has not started can't be
    // put on by a swap either.
    if (IsPeriodUnstarted(a->item, *row) &&
        (kEquipment.Holds(swap.b.from) || kExtraEquipment.Holds(swap.b.from)))
        return false;

    const CUIItemIcon* b = OwnIconAt(swap.b.from);
    if (!b)
        return false;
    // Only a swap with the second inventory is affected: there the item would leave the place that
    // its started period ties it to.
    if (b->GetRow() && IsBoundByPeriod(b->item, *b->GetRow()) && kSecondInventory.Holds(swap.b.from))
        return Refuse(kMessageStartedItemStays);
    return !WouldUnseatRider(swap.a.from, swap.b.from);
}

// `reply` is the caller's own mark in pending and stays set until it is cleared elsewhere. While
// it is set, a second request of that sort is dropped.
bool CUIChrInventory_New::SendOnce(Pending& reply, ItemSub request, const ItemInstance& item)
{
    if (reply)
        return false;
    reply = SendItemRequest(request, item);
    return reply.IsOut();
}

// The time is never renewed: quick slots and auto-hunting rely on a lost reply not blocking them.
bool CUIChrInventory_New::SendUse(const ItemInstance& item)
{
    // Set by the first use only. For 1.5 seconds after it, a use has to wait for the reply to the
    // one before. Later the mark is cleared before each use, so SendOnce no longer blocks.
    if (!m_firstUseTime)
        m_firstUseTime = GetElapsedTime();
    if (GetElapsedTime() - *m_firstUseTime > kUseLockSeconds)
        pending.use = false;
    return SendOnce(pending.use, ItemSub::Use, item);
}

// ---- Questions

void CUIChrInventory_New::ConfirmBuy(const ItemInstance& item)
{
    // A purchase without a reply blocks further questions, so the same goods are not bought twice
    // by impatient presses.
    if (pending.buy)
        return;

    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const ItemTableRow* payment = row ? ItemTable::Find(row->barterItemId) : nullptr;
    // With a barter item the price is a number of pieces of that item. Otherwise, and for goods
    // without a row, it is shown as money.
    const std::string price =
        payment ? fmt::format("{} {} {}", payment->name, item.price, GetUIString(kUITextPieces))
                : FormatMoney(item.price);
    // The item is captured by value because the answer comes after this call has returned.
    // WhileAlive guards the captured `this` in case the window is gone by then.
    AskYesNo(kMessageAskBuy, price, WhileAlive(*this, [this, item] {
                 pending.buy = g_pUIHandler->GetUIItemShop()->SendPurchase(item, item.count);
             }));
}

void CUIChrInventory_New::ConfirmThrowAway()
{
    if (!s_pPickedIcon)
        return;

    // Taken as a copy before CancelPickedItem, because the checks and the question below still
    // need it.
    ItemInstance item = s_pPickedIcon->item;
    const ItemTableRow* row = s_pPickedIcon->GetRow();
    // The request names no slot: were the source gone, it would cost another item of the same id.
    const bool isOwn =
        s_pPickSource && IsOneOf(s_iPickMode, PickMode::Bag, PickMode::SecondInventory, PickMode::Equipment);
    CancelPickedItem();
    if (!isOwn || !row || !RequireUnlocked(item))
        return;

    item.dropKind = DropKind::Item;
    if (g_pUIHandler->IsAnyVisible<CUIItemDelete>())
        Refuse(kMessageCannotDispose);
    else if (!row->dropAllowed)
        Refuse(item_message::kNotDiscardable);
    else
        AskYesNo(kMessageAskThrowAway, row->name, IfStillThere(item, [](const ItemInstance& own) {
                     SendItemRequest(ItemSub::ThrowAway, own);
                 }));
}
