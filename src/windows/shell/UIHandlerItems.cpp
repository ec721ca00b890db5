// What the item windows share: picking up and the check for trading.
#include "windows/shell/UIHandler.h"

#include "data/CommonMessages.h"
#include "data/rows/ItemRows.h"
#include "ui/Invitations.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/ItemPlacingWnd.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/WindowTable.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageNotTradable = 1024;
constexpr int kTradingLevel = 40;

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
    if (lock.IsPopupShown())
        return false;
    if (!icon.GetRow() || !icon.GetRow()->canLock || lock.HoldsSlot(icon.item.slot))
        return Refuse(kMessageNotLockable);
    return icon.item.state != ItemState::Locked;
}

bool IsTradable(const ItemInstance& item, const ItemTableRow& row)
{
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
    const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
    if (!source || !source->GetRow())
        return true;
    if (IsTradable(source->item, *source->GetRow()))
        return false;

    if (CUIItemIcon* own = OwnIconAt(source->item.slot))
        own->SetDisabled(false);
    RefuseDrop(kMessageNotTradable);
    return true;
}

bool CUIHandler::RejectItem(CUIItemIcon* icon)
{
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
