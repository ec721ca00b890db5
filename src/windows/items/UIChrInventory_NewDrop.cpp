// A left press in the bag: it picks an item up, or drops the one that is picked up.
#include "windows/items/UIChrInventory_New.h"

#include "data/CommonMessages.h"
#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "net/commands/ItemCommands.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIBottle.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/Trade.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageAskThrowAway = 19012;
constexpr int32_t kMessageNotIntoQuickStrip = 30093;
constexpr int32_t kMessageNotFromQuickStrip = 30096;
constexpr int32_t kMessageAskDestroy = 50065;
constexpr int32_t kMessageAskDestroyTimed = 53079;

// With the delete window hidden, IfVisible gives null and no icon counts as listed.
bool IsListedForDeletion(const CUIItemIcon& icon)
{
    const auto* list = g_pUIHandler->IfVisible<CUIItemDelete>();
    return list && list->Lists(icon.item.slot);
}

// The money is checked first, so a player who can't pay hears about that and not about the slot. A
// price equal to the money held passes: 500 against 500 goes on to CanPutItem.
void BuyFromPersonShop(const ItemInstance& item, int target)
{
    if (g_pMyPlayer->m_llMoney < item.price)
        RefuseDrop(kMessageNotEnoughMoney);
    else if (CanPutItem(target))
        g_pUIHandler->GetUIPersonShop()->Buy(item, target);
}
}  // namespace

// `icon` is null for a press on an empty cell.
void CUIChrInventory_New::OnLeftPress(CUIItemIcon* icon)
{
    // A press that InterruptsAppraisal reports as its own is used up here and neither picks up nor
    // drops.
    if (InterruptsAppraisal())
        return;
    // An item in hand makes every further press a drop, whatever lies under the pointer. With an
    // empty hand, an icon that is not one of the player's own is passed on as null and so counts
    // as an empty cell.
    if (IsItemPicked())
        DropAt(g_pLocalInput->MousePos());
    else
        OnPressWithEmptyHand(icon && IsOwnIcon(*icon) ? icon : nullptr);
}

// ---- Picking up

void CUIChrInventory_New::OnPressWithEmptyHand(CUIItemIcon* icon)
{
    if (g_Trade.IsLocked())
    {
        Refuse(kMessageNotDuringTrade);
        return;
    }
    // This returns before the destroy mode is read, so a press on a listed item leaves that mode
    // switched on.
    if (icon && IsListedForDeletion(*icon))
        return;

    // The mode lasts for one press. It is cleared even when the press hits an empty cell, so a
    // later press can't destroy something by surprise.
    const bool destroying = std::exchange(m_destroyMode, false);
    if (icon && destroying)
        AskDestroy(*icon);
    else if (icon)
        PickUpFromSlot(*icon);
}

void CUIChrInventory_New::AskDestroy(const CUIItemIcon& icon)
{
    const ItemTableRow* row = icon.GetRow();
    if (!row || !item_slot::IsInBag(icon.item.slot) || !RequireRemovable(icon.item))
        return;

    // Both conditions must hold for the timed question. A timed item that lies outside kFirstTab
    // gets the plain one.
    const bool timed = row->periodType >= item_period::kDays && item_slot::kFirstTab.Holds(icon.item.slot);
    // The item may move or vanish while the question is open, so the action is wrapped in
    // IfStillThere and does not rely on the icon.
    AskYesNo(*this, timed ? kMessageAskDestroyTimed : kMessageAskDestroy, row->name,
             IfStillThere(icon.item, DestroyItem));
}

void CUIChrInventory_New::PickUpFromSlot(CUIItemIcon& icon)
{
    // While a reply is outstanding the slots may still change, so nothing is picked up. The press
    // is dropped without a message.
    if (g_PendingItems.Any() || g_pUIHandler->IsAnyVisible<CUIMoveCash>() || IsMessageInTheWay())
        return;

    // Items can be picked up from the bag only. Elsewhere, a QuickLocked or Plain item gets a
    // message that says why, and an item in another state gets no answer.
    if (item_slot::IsInBag(icon.item.slot))
        g_pUIHandler->PickUpItem(&icon);
    else if (icon.item.state == ItemState::QuickLocked)
        Refuse(item_message::kQuickLocked);
    else if (icon.item.state == ItemState::Plain)
        Refuse(kMessageNotFromQuickStrip);
}

// ---- Dropping

void CUIChrInventory_New::DropAt(Point pointer)
{
    if (s_iPickMode == PickMode::None)
        return;
    // The quick strip is asked before the tab. A point that is on neither leaves the item in hand,
    // so a miss doesn't end the drag.
    if (const std::optional<int> slot = m_quickStrip.SlotAt(pointer))
        return DropOnQuickStrip(*slot);

    const std::optional<int> target = m_tab.SlotAt(pointer);
    if (!target)
        return;

    // Splitting is offered for PickMode::Bag only. In other modes a held Shift key changes nothing
    // and the drop goes the normal way.
    if (!MayDropOn(*target))
        CancelPickedItem();
    else if (s_iPickMode == PickMode::Bag && g_pLocalInput->IsShiftDown())
        SplitDrop(*target);
    else
        DropPickedItem(*target);
}

// Only the server puts items there.
void CUIChrInventory_New::DropOnQuickStrip(int target)
{
    // The slot is read before CancelPickedItem ends the drag. When the numbers match, the item is
    // put back without a message.
    const int from = s_pPickedIcon->item.slot;
    CancelPickedItem();
    if (target != from)
        Refuse(kMessageNotIntoQuickStrip);
}

// False makes DropAt cancel the drag, so nothing is sent and the item stays where it came from.
// This runs before both the split and the normal drop, so neither repeats these tests.
bool CUIChrInventory_New::MayDropOn(int target) const
{
    if (IsOnClosedTab(target))
        return Refuse(item_message::kSecondTabClosed);
    if (g_pUIHandler->IsAnyVisible<CUIItemLock>())
        return false;
    // What lies there would be put on in exchange. Goods have slots with the same numbers.
    const CUIItemIcon* source = s_pPickSource;
    const CUIItemIcon* other = OwnIconAt(target);
    if (source && IsOwnIcon(*source) && item_slot::IsWorn(source->item.slot) && other && other->GetRow() &&
        !RequireFittingPet(other->item, *other->GetRow()))
        return false;
    return !IsDeletingItems();
}

// Drop::Done ends the drag, whether or not a request went out. Drop::Keep leaves the item in hand,
// so that the player can try another cell with the next press.
void CUIChrInventory_New::DropPickedItem(int target)
{
    PlayOwnItemSound(s_pPickedIcon->item.itemId);
    // Without its source the item is gone: a reply has taken it in the middle of the drag.
    if (!s_pPickSource || g_pUIHandler->IsAnyVisible<CUIItemPetUpgrade>() || DropByMode(target) == Drop::Done)
        CancelPickedItem();
}

CUIChrInventory_New::Drop CUIChrInventory_New::DropByMode(int target)
{
    CUIHandler& ui = *g_pUIHandler;
    // Borrowed from s_pPickedIcon, which keeps ownership. A window that gets this icon must not
    // hold on to it after the drag ends.
    CUIItemIcon* const picked = s_pPickedIcon.get();
    // A copy that carries the target in toSlot, while slot still names the place it came from. The
    // picked icon itself is not changed.
    const ItemInstance item = picked->item.Towards(target);
    switch (s_iPickMode)
    {
    case PickMode::Bag:
    case PickMode::Equipment:
        // Dropping an item on its own slot, or while moves are blocked, ends the drag and sends
        // nothing.
        return target != item.slot && RequireMovesUnblocked() ? DropOwnItem(item) : Drop::Done;
    case PickMode::SecondInventory: return DropOwnItem(item);
    case PickMode::Jewel: DropJewel(item); break;
    case PickMode::ShopGoods: ui.GetUIItemShop()->BuyItem(*picked, target); break;
    case PickMode::ShopBuyBack: ui.GetUIItemShop()->AskBuyBack(*picked, target); break;
    case PickMode::WasteBasket: ui.GetUIWasteBasket()->ConfirmRestore(picked, target); break;
    case PickMode::Bottle: return DropFromBottle(item);
    case PickMode::VisitedPersonShop: BuyFromPersonShop(picked->item, target); break;
    case PickMode::Storage:
        if (CanPutItem(target))
            ui.GetUIMunpaInventory()->TakeOut(item);
        break;
    default: break;
    }
    return Drop::Done;
}

// A cell that CanPutItem turns down is not always occupied, so DropOnOccupied has to cope with
// finding no icon there.
CUIChrInventory_New::Drop CUIChrInventory_New::DropOwnItem(const ItemInstance& item)
{
    if (!CanPutItem(item.toSlot))
        return DropOnOccupied(item);
    RequestMove(item);
    return Drop::Done;
}

// Chooses between merging and swapping. Keep is returned only where another cell may still work. A
// refusal to store the other item ends the drag like a sent request does.
CUIChrInventory_New::Drop CUIChrInventory_New::DropOnOccupied(const ItemInstance& item)
{
    const CUIItemIcon* other = OwnIconAt(item.toSlot);
    if (!other || other->CheckSpecialUse())
        return Drop::Keep;
    if (other->IsDisabled())
    {
        Refuse(item_message::kItemInUse);
        return Drop::Keep;
    }

    // Out of the second inventory the item's id alone decides a merge, and the other item would go in there.
    const bool stored = s_iPickMode == PickMode::SecondInventory;
    // This looks at the item under the pointer, not at the picked one: a swap would carry it into
    // the second inventory.
    const bool staysInBag = other->item.state == ItemState::Locked ||
                            (other->GetRow() && other->GetRow()->tradeRule == trade_rule::kBoundToBag);
    // Checked before merging, so an item that must stay in the bag blocks a merge as well as a
    // swap. Past this point, two stacks of one id merge if their locks match and, within the bag,
    // their options do too. A locked and an unlocked stack of the same id are swapped instead.
    if (stored && staysInBag)
        Refuse(item_message::kNotStorable);
    // The lock of one would be gone, or hold the other too.
    else if (s_pPickedIcon->IsSpecialEquipPos() && other->item.itemId == item.itemId &&
             other->item.IsLocked() == item.IsLocked() && (stored || other->SameOptions(item)))
        RequestMove(item, true);
    else
        RequestSwap(ItemSwap::Of(ItemSwap::Kind::Drag, item, other->item));
    return Drop::Done;
}

// It has never left the bag, so it may also go where it was.
CUIChrInventory_New::Drop CUIChrInventory_New::DropFromBottle(const ItemInstance& item)
{
    // On its own slot there is nothing to move, so only the bottle's window is told.
    if (item.toSlot != item.slot)
    {
        if (!RequireMovesUnblocked())
            return Drop::Done;  // it stays in the bottle's window
        if (DropOwnItem(item) == Drop::Keep)
            return Drop::Keep;
    }
    // Reached only when the drop was not kept, because after this call the bottle's window has let
    // the item go.
    g_pUIHandler->GetUIBottle()->DropOnBag();
    return Drop::Done;
}

// A jewel goes into a cell that accepts it, or changes places with an item of the same equipment
// position. The result isn't reported back: DropByMode ends the drag in each case.
void CUIChrInventory_New::DropJewel(const ItemInstance& item)
{
    const CUIItemIcon* other = OwnIconAt(item.toSlot);
    if (CanPutItem(item.toSlot))
        RequestMove(item);
    else if (other && other->GetEquipPos() == s_pPickedIcon->GetEquipPos())
        RequestSwap(ItemSwap::Of(ItemSwap::Kind::Drag, item, other->item));
    else
        Refuse(kMessageDoesNotGoThere);
}

void CUIChrInventory_New::SplitDrop(int target)
{
    const ItemInstance item = s_pPickedIcon->item.Towards(target);
    // A single piece can't be divided. With a count of 1 the item moves whole, just as in a drop
    // without Shift.
    const bool divisible = s_pPickedIcon->IsSpecialEquipPos() && item.count > 1;
    // Must be read before CancelPickedItem, which ends the drag and with it the link to the
    // source.
    const bool stillThere = s_pPickSource != nullptr;
    CancelPickedItem();
    if (!RequireMovesUnblocked())
        return;

    PlayOwnItemSound(item.itemId);
    // With Shift held, an occupied cell is left alone: there is no merge and no swap.
    if (!stillThere || OwnIconAt(target))
        return;
    // The keypad asks how many to split off, so no request is sent from here for a divisible
    // stack.
    if (divisible)
        g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::Split, item);
    else
        RequestMove(item);
}

void CUIChrInventory_New::ConfirmThrowAway()
{
    if (!s_pPickedIcon)
        return;

    // Copied, since the drag is cancelled before the question is asked and the answer comes later
    // still.
    ItemInstance item = s_pPickedIcon->item;
    const ItemTableRow* row = s_pPickedIcon->GetRow();
    // The request names no slot: were the source gone, it would cost another item of the same id.
    const bool isOwn =
        s_pPickSource && IsOneOf(s_iPickMode, PickMode::Bag, PickMode::SecondInventory, PickMode::Equipment);
    CancelPickedItem();
    if (!isOwn || !row || !RequireRemovable(item))
        return;

    item.dropKind = DropKind::Item;
    if (g_pUIHandler->IsAnyVisible<CUIItemDelete>())
        Refuse(kMessageCannotDispose);
    else if (!row->dropAllowed)
        Refuse(item_message::kNotDiscardable);
    else
        // What is worn may be thrown away with the bag closed.
        AskYesNo(
            ItemAsker(), kMessageAskThrowAway, row->name,
            IfStillThere(item, [](const ItemInstance& own) { SendItemRequest(ItemSub::ThrowAway, own); }));
}
