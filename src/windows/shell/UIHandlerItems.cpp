// What the item windows share: picking up, dragging and the check for trading.
#include "windows/shell/UIHandler.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "ui/Invitations.h"
#include "ui/J8UIManager.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/ItemPlacingWnd.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/WindowTable.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <cmath>

namespace
{
constexpr int32_t kMessageNotTradable = 1024;
constexpr int kTradingLevel = 40;

// The ranges are tried in this order and the first that holds the slot decides. None makes
// PickUpItem leave the icon where it is.
PickMode PickModeOf(int slot)
{
    using namespace item_slot;
    if (IsInBag(slot))
        return PickMode::Bag;
    if (kSecondInventory.Holds(slot))
        return PickMode::SecondInventory;
    if (kJewels.Holds(slot))
        return PickMode::Jewel;
    return IsWorn(slot) && slot != kUnused ? PickMode::Equipment : PickMode::None;
}

bool MayPickUpForLocking(const CUIItemLock& lock, const CUIItemIcon& icon)
{
    // Returns false without a message while the popup is shown or when the item is locked already.
    // A message appears only for an item that cannot be locked, has no row or lies in the lock
    // window.
    if (lock.IsPopupShown())
        return false;
    if (!icon.GetRow() || !icon.GetRow()->canLock || lock.HoldsSlot(icon.item.slot))
        return Refuse(kMessageNotLockable);
    return icon.item.state != ItemState::Locked;
}

bool IsTradable(const ItemInstance& item, const ItemTableRow& row)
{
    // Bound items are never tradable. Under kFromLevel40 a player of level 39 is turned down and
    // one of level 40 is not, and without a player the item passes; its state is not looked at.
    // Under any other rule only the Started state stands in the way.
    switch (row.tradeRule)
    {
    case trade_rule::kBound:
    case trade_rule::kBoundToBag: return false;
    case trade_rule::kFromLevel40: return !g_pMyPlayer || g_pMyPlayer->GetLevel() >= kTradingLevel;
    default: return item.state != ItemState::Started;
    }
}
}  // namespace

void CUIHandler::PickUpItem(CUIItemIcon* icon)
{
    if (!icon)
        return;
    // While the lock window is visible, its conditions come on top of the slot check below.
    if (const auto* lock = IfVisible<CUIItemLock>(); lock && !MayPickUpForLocking(*lock, *icon))
        return;
    if (const PickMode mode = PickModeOf(icon->item.slot); mode != PickMode::None)
        CUIItemWndBase::PickUpItem(icon, mode);
}

void CUIHandler::PickUpStorageItem(CUIItemIcon* icon)
{
    if (icon && item_slot::kStorage.Holds(icon->item.slot))
        CUIItemWndBase::PickUpItem(icon, PickMode::Storage);
}

bool CUIHandler::RejectPickedItem()
{
    // True means that the caller must not take the item. That includes having no source or no row,
    // for which no message is shown.
    const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
    if (!source || !source->GetRow())
        return true;
    if (IsTradable(source->item, *source->GetRow()))
        return false;

    // The icon in the player's own window is looked up by slot and enabled again, since the item
    // is not going anywhere.
    if (CUIItemIcon* own = OwnIconAt(source->item.slot))
        own->SetDisabled(false);
    RefuseDrop(kMessageNotTradable);
    return true;
}

bool CUIHandler::RejectItem(CUIItemIcon* icon)
{
    // Same answer as RejectPickedItem, but for an icon handed in, which is itself enabled again.
    if (!icon || !icon->GetRow())
        return true;
    if (IsTradable(icon->item, *icon->GetRow()))
        return false;

    icon->SetDisabled(false);
    Refuse(kMessageNotTradable);
    return true;
}

void CUIHandler::AddInvenItem(const ItemInstance& item)
{
    g_pMyPlayer->AddInvenItem(item);
}

void CUIHandler::RemoveInvenItem(const ItemInstance& item)
{
    g_pMyPlayer->DeleteInvenItem(item.slot);
    // Enables every visible own icon from the first equipment slot to the end of the first tab,
    // not just the one whose item has gone.
    for (const int slot : SlotRange{item_slot::kEquipment.first, item_slot::kFirstTab.last})
        if (CUIItemIcon* icon = OwnIconAt(slot); icon && icon->IsVisible())
            icon->SetEnabled(true);
    GetUIItemShop()->SetCellsEnabled(true);
}

void CUIHandler::ForgetItemRequests()
{
    Pending::EndAll();
    g_Invitations.Decline(Invitation::Trade);
    ForgetTrade();
    for (const WindowRow& row : WindowTable())
        if (auto* window = dynamic_cast<ItemPlacingWnd*>(row.existing(*this)))
            window->ForgetRequest();
}

// ---- Dragging

// Whether the button that has picked an item up has also carried it there.
bool CUIHandler::HasDraggedTo(Point pointer) const
{
    // The straight distance counts: 3 across and 4 down make 5. Below half a cell the release is
    // part of a click, and the item stays in hand. The icon must also still be the one that the
    // press picked up.
    const Point way = pointer - m_dragStart;
    return m_dragged && m_dragged == CUIItemWndBase::s_pPickedIcon.get() &&
           std::hypot(way.x, way.y) >= ItemGrid::kCellSize / 2.0f;
}

// One click picks an item up, and another one puts it down. Who drags it means that by letting go.
void CUIHandler::PutDownDragged(Point pointer)
{
    // Cleared first, so that the drag is over whichever way the rest goes.
    m_dragged = nullptr;
    if (!PressWithItem(pointer) || !CUIItemWndBase::IsItemPicked())
        return;
    // What is refused goes back. A quick slot has let go of it, and may also have given what lay there.
    if (CUIItemWndBase::s_pPickSource)
        CUIItemWndBase::CancelPickedItem();
    else
        PressWithItem(m_dragStart);
}

// Without a release it clicks no button. True where an item that stays in the hand has been refused.
bool CUIHandler::PressWithItem(Point point) const
{
    CLocalInput& input = *g_pLocalInput;
    const Point pointer = input.MousePos();
    // The input's own position is moved along with the one passed on, and both are put back at the
    // end. The call without flags comes first so that GetUnderPointer answers for this point and
    // not for the real pointer.
    input.SetMousePos(point.x, point.y);
    g_pJ8UIManager->MouseProc(0, point, point);
    const CJ8UIBase* window = g_pJ8UIManager->GetUnderPointer();
    const bool hasPlace = HasPlaceForItems(window);
    const auto* holder = dynamic_cast<const CUIItemWndBase*>(window);
    // Asked before the press, which may change what the window holds. A window that takes items
    // without being a CUIItemWndBase counts as refusing, so PutDownDragged then goes by whether an
    // item is still in hand.
    const bool refuses = hasPlace && (!holder || holder->Refuses(point));
    const auto* slots = Existing<CUIQuickSlot>();
    // No press is sent on the lock of the quick slots. The answer stands already and does not
    // depend on it.
    if (hasPlace && !(window == slots && slots->IsOnLock(point)))
        g_pJ8UIManager->MouseProc(mouse::kLeftPress, point, point);
    input.SetMousePos(pointer.x, pointer.y);
    g_pJ8UIManager->MouseProc(0, pointer, pointer);
    return refuses;
}

// Any other window would take the press for a click.
bool CUIHandler::HasPlaceForItems(const CJ8UIBase* window) const
{
    // Item windows are known by their type, the others by being the very window that Find returns.
    // A null from Find matches nothing, as window is not null here.
    return window &&
           (dynamic_cast<const CUIItemWndBase*>(window) || dynamic_cast<const CUINewChosicInfo*>(window) ||
            IsOneOf(window, Find(KeyOf<CUIQuickSlot>()), Find(KeyOf<CUICharacterInfo>()),
                    Find(KeyOf<CUIJewel>()), Find(KeyOf<CUIAuctionHouse>()), Find(KeyOf<CUIAuto2>())));
}
