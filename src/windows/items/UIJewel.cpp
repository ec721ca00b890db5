/*
 * Shows the jewels that the player wears and turns presses on them into requests to the server.
 * ReceiveMessage finds the slot of the pressed control, then drops the picked item there, picks up
 * the jewel, or sends it back to the bag. Drops and returns both go through MoveJewel, which asks
 * for a move into an empty slot or a swap with a taken one. The window owns no icons: it looks
 * them up by slot each time and keeps only the areas that tell RefreshSlots where to put them.
 */
#include "windows/items/UIJewel.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 717;

// Anything may go into a slot that is not for a jewel.
bool Fits(const CUIItemIcon& icon, int slot)
{
    if (!item_slot::kJewels.Holds(slot))
        return true;
    if (icon.GetItemKind() != item_kind::kJewel)
        return Refuse(kMessageDoesNotGoThere);
    // A jewel has one slot of its own, given by GetEquipPos, so it is turned away from the other
    // jewel slots.
    return slot == icon.GetEquipPos() && g_pMyPlayer->CanUseItem(icon.GetRow(), slot) &&
           MayWearAtOnce(icon.item, slot);
}

// A jewel in the other slot comes back in exchange.
void MoveJewel(int from, int to)
{
    const CUIItemIcon* item = OwnIconAt(from);
    const CUIItemIcon* other = OwnIconAt(to);
    // Both directions are tested, since in a swap the other item lands in the first one's slot.
    // With a drag from the bag that slot is not for a jewel, so whatever comes back fits.
    if (!item || from == to || !Fits(*item, to) || (other && !Fits(*other, from)))
        return;

    if (!other)
    {
        SendItemRequest(ItemSub::Move, item->item.Towards(to));
        return;
    }
    const auto swap = ItemSwap::Of(ItemSwap::Kind::Drag, item->item, other->item);
    // One swap at a time: the stored result holds back the next swap as long as it is set. A move
    // into an empty slot does not wait for it.
    if (!g_PendingItems.swap && RequireOpenPlaces(swap))
        g_PendingItems.swap = SendItemRequest(ItemSub::Swap, swap);
}
}  // namespace

bool CUIJewel::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUIJewel").Optional();
    // Entry i is the place of slot kJewels.first + i. RefreshSlots and FindSlot count on this
    // order.
    m_areas = bind.Controls<5>("area_%d");
    bind.Text("title").Caption(GetUIString(kTextTitle));
    bind.Control("close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIJewel::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        RefreshSlots();
}

void CUIJewel::RefreshSlots()
{
    for (const int slot : item_slot::kJewels)
    {
        CUIItemIcon* jewel = OwnIconAt(slot);
        if (!jewel)
            continue;
        jewel->SetSelected(false);
        jewel->SetPos(m_areas[static_cast<size_t>(slot - item_slot::kJewels.first)]->GetPos());
        jewel->SetVisible(true);
    }
}

// ---- The mouse

MouseResult CUIJewel::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    const auto isThere = [point](const CJ8UIBase* area) { return area->IsIn(point); };
    // This class does not derive from CUIItemWndBase, so it reaches the shared pick through that
    // class's static members.
    CUIItemWndBase::DragPickedItem(point, std::ranges::any_of(m_areas, isThere));
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUIJewel::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const std::optional<int> slot = FindSlot(sender);
    CUIItemIcon* const jewel = slot ? OwnIconAt(*slot) : nullptr;
    // The drop is tested first, so that a press on a worn jewel while something is carried
    // exchanges the two instead of starting a new pick.
    if (message == UIMessage::IconLeftPress && slot && CUIItemWndBase::IsItemPicked())
        DropPickedItem(*slot);
    else if (message == UIMessage::IconLeftPress && jewel && !jewel->IsDisabled())
        CUIItemWndBase::PickUpItem(jewel, PickMode::Jewel);
    else if (message == UIMessage::IconRightPress && jewel)
        return SendBackToBag(*jewel);
    else
        return CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

std::optional<int> CUIJewel::FindSlot(const CJ8UIBase* control) const
{
    // The test for null matters: an empty slot has no icon, and a null control would otherwise
    // match it.
    for (const int slot : item_slot::kJewels)
        if (control && (control == m_areas[static_cast<size_t>(slot - item_slot::kJewels.first)] ||
                        control == OwnIconAt(slot)))
            return slot;
    return std::nullopt;
}

void CUIJewel::DropPickedItem(int slot)
{
    // Mode, slot and source are read here because CancelPickedItem below clears them and deletes
    // the dragged copy.
    const PickMode mode = CUIItemWndBase::s_iPickMode;
    const int from = CUIItemWndBase::s_pPickedIcon->item.slot;
    // The slots of the other modes are not the player's.
    const bool isOwn =
        CUIItemWndBase::s_pPickSource &&
        IsOneOf(mode, PickMode::Bag, PickMode::SecondInventory, PickMode::Equipment, PickMode::Jewel);
    const CUIItemIcon* there = OwnIconAt(slot);
    // A swap would put the worn jewel into the second inventory, so a locked one stays where it
    // is.
    const bool staysThere =
        mode == PickMode::SecondInventory && there && there->item.state == ItemState::Locked;

    CUIItemWndBase::CancelPickedItem();
    if (staysThere)
        Refuse(item_message::kNotStorable);
    else if (isOwn && (there || !g_pUIHandler->IsAnyVisible<CUIItemLock>()))  // which allows exchanges
        MoveJewel(from, slot);
    // Ending a pick of mode Jewel refreshes the bag but not this window, so it does that itself,
    // also after a refusal.
    RefreshSlots();
}

bool CUIJewel::SendBackToBag(const CUIItemIcon& jewel)
{
    const int slot = FindEmptyBagSlot();
    if (slot == item_slot::kNone)
        return Refuse(kMessageBagTooFull);
    if (jewel.IsDisabled() || !RequireMovesUnblocked())
        return false;
    // The target is an empty slot of the bag, so this comes out as a plain move and never as a
    // swap.
    MoveJewel(jewel.item.slot, slot);
    return true;
}
