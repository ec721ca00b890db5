// Putting on, taking off and dragging what is worn.
#include "windows/character/UICharacterInfo.h"

#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "ui/J8UIImage.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

using namespace item_slot;

namespace
{
constexpr int32_t kMessageWrongSlot = 1015;
constexpr int32_t kMessageStaysInBag = 8115;

constexpr Color kFits = 0x3380FF00;
constexpr Color kDoesNotFit = 0x33FF2200;

// PutOn and SwapWith ask this before they send a request. A pet depends on the player's form: with
// m_byForm 0 it suits, and in a form it suits unless its row says kNotInForm. Everything else is
// left to CanUseItem.
bool SuitsPlayer(const ItemTableRow& row)
{
    if (row.equipPos == kPet)
        return g_pMyPlayer->m_byForm == 0 || row.useRule != use_rule::kNotInForm;
    return g_pMyPlayer->CanUseItem(&row, kNone);
}

bool IsUnappraised(const ItemInstance& item)
{
    return GetItemJudgeState(item) == JudgeState::Unappraised;
}

Color ChooseTargetColour(const ItemInstance& item, const ItemTableRow& row)
{
    // Pet gear is settled first, so CanUseItem, which judges the player, has no say in its colour.
    if (KindOf(row.kind).Is(item_trait::kPetGear))
        return kFits;
    if (!g_pMyPlayer->CanUseItem(&row, kNone) || IsUnappraised(item))
        return kDoesNotFit;
    return row.kind == item_kind::kPet || item.count != 0 ? kFits : kDoesNotFit;
}

// The pet cannot change under its rider, nor a weapon in the middle of a blow.
bool IsHeldNow(int slot)
{
    return (slot == kPet && g_pMyPlayer->IsRiding()) ||
           (kWeapons.Holds(slot) && g_pMyPlayer->HasPendingAction());
}
}  // namespace

void CUICharacterInfo::RefreshEquipSlots()
{
    if (!IsVisible())
        return;
    for (const int slot : EquipAreas::Slots())
        m_areas.Place(OwnIconAt(slot), slot);
}

// ---- Where a dragged item belongs

void CUICharacterInfo::ShowEquipTarget(CUIItemIcon* icon)
{
    // The old mark and ghost go first, so that the return below leaves nothing marked.
    m_target.reset();
    m_ghost.reset();
    // A null icon travels on as kNone. Nothing tests icon again before it is dereferenced, so
    // AreaOf has to give null for the slot that GetWearingSlot makes of kNone.
    const int position = icon ? icon->GetEquipPos() : kNone;
    const int slot = GetWearingSlot(position);
    CJ8UIBase* area = m_areas.AreaOf(slot);
    if (!area)
        return;

    m_target = {area, ChooseTargetColour(icon->item, *icon->GetRow())};
    // The wearing slot can differ from the item's own position. The ghost is left out when both
    // are the same slot of kEquipment and something is worn there, which then gets the colour
    // alone.
    const bool covers = !kEquipment.Holds(slot) || slot != position;
    if ((covers || !OwnIconAt(position)) && icon->GetFirstImage())
        ShowGhost(*icon, *area);
}

void CUICharacterInfo::ShowGhost(const CUIItemIcon& icon, const CJ8UIBase& area)
{
    constexpr uint8_t kAlpha = 160;
    constexpr Size kSize{32, 32};
    m_ghost = MakeUI<CJ8UIImage>();
    icon.GetFirstImage()->CopyTo(*m_ghost);
    m_ghost->SetParent(this);
    m_ghost->SetRegion(Rect::At(area.GetPos(), kSize));
    m_ghost->SetAlpha(kAlpha);
    m_ghost->SetEnabled(false);
    m_ghost->SetVisible(true);
}

// ---- Presses

bool CUICharacterInfo::CanChangeEquipment() const
{
    if (g_pUIHandler->IsAnyVisible<CUIMoveCash, CUIItemDelete>() || IsMessageInTheWay() ||
        g_PendingItems.Any())
        return false;
    return RequireMovesUnblocked();
}

// `icon` is null for a press on an empty area.
void CUICharacterInfo::OnIconPress(CUIItemIcon* icon)
{
    if (!CanChangeEquipment())
        return;
    if (!CUIItemWndBase::IsItemPicked())
        return icon && IsOwnIcon(*icon) ? PickUpEquipped(*icon) : void();
    // The slot comes from the mouse position and not from icon, which is null over an empty area.
    // Where SlotAt finds no slot, the item stays on the pointer.
    if (const std::optional<int> slot = m_areas.SlotAt(g_pLocalInput->MousePos()))
        DropOnSlot(*slot);
}

void CUICharacterInfo::PickUpEquipped(CUIItemIcon& icon)
{
    if (icon.IsDisabled())
        Refuse(item_message::kItemInUse);
    else if (!IsHeldNow(icon.item.slot))
        g_pUIHandler->PickUpItem(&icon);
}

void CUICharacterInfo::OnIconRightPress(CUIItemIcon& icon)
{
    if (!IsOwnIcon(icon) || !CanChangeEquipment())
        return;
    // The first case that applies ends the press. An open second inventory gets the item before
    // the bag does. The sound here needs both that CheckSpecialUse did not claim the press and
    // that ReturnToBag succeeded.
    if (CUIItemWndBase::IsItemPicked())
        Refuse(item_message::kHandFull);
    else if (IsHeldNow(icon.item.slot))
        return;
    else if (auto* second = g_pUIHandler->IfVisible<CUIChrInventory2>())
        second->ReceiveFromBag(icon);
    else if (!icon.CheckSpecialUse() && ReturnToBag(icon.item))
        PlayOwnItemSound(icon.item.itemId);
}

// ---- Dropping. What is refused stays on the pointer, unless it could never be worn.

void CUICharacterInfo::DropOnSlot(int slot)
{
    const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
    // Needs an item on the pointer, which OnIconPress has checked: the picked icon is dereferenced
    // before source is tested.
    const CUIItemIcon& picked = *CUIItemWndBase::s_pPickedIcon;
    PlayOwnItemSound(picked.item.itemId);
    const CUIItemIcon* worn = OwnIconAt(slot);
    // A shop's goods and the like are not the player's to put on.
    if (!source || source == worn || !IsOwnIcon(*source) || IsUnappraised(picked.item))
        return CUIItemWndBase::CancelPickedItem();
    if (!MayWear(picked, slot))
        return;
    // Decided before worn matters, so an unstarted item goes this way for an empty and a filled
    // slot alike.
    if (IsPeriodUnstarted(picked.item, *picked.GetRow()))
        return AskToStartPicked(slot);

    if (!worn)
        PutOn(slot);
    else if (CUIItemWndBase::s_iPickMode == PickMode::SecondInventory &&
             worn->item.state == ItemState::Locked)
        RefuseDrop(item_message::kNotStorable);
    else
        SwapWith(*worn);
}

bool CUICharacterInfo::MayWear(const CUIItemIcon& icon, int slot) const
{
    const int position = icon.GetEquipPos();
    if (slot != position)
    {
        // An item goes to its own position, with one exception: something for one slot of kWeapons
        // may be put on another of them, though not while an action is pending.
        if (!kWeapons.Holds(slot) || !kWeapons.Holds(position))
            return Refuse(kMessageWrongSlot);
        if (g_pMyPlayer->HasPendingAction())
            return false;
    }
    return RequireFittingPet(icon.item, *icon.GetRow());
}

// Its time begins when it is put on, so that the player is asked first.
void CUICharacterInfo::AskToStartPicked(int slot)
{
    // A copy, since the pick is ended before the question is put and the item is still needed for
    // it.
    const ItemInstance item = CUIItemWndBase::s_pPickedIcon->item;
    const ItemTableRow& row = *CUIItemWndBase::s_pPickedIcon->GetRow();
    CUIItemWndBase::CancelPickedItem();
    if (RequireFittingForm(row))
        AskPeriodStart(*this, item, row, slot);
}

void CUICharacterInfo::SwapWith(const CUIItemIcon& worn)
{
    const CUIItemIcon& picked = *CUIItemWndBase::s_pPickedIcon;
    if (g_pUIHandler->IsAnyVisible<CUIItemPetUpgrade>())
        return CUIItemWndBase::CancelPickedItem();
    if (!SuitsPlayer(*picked.GetRow()))
    {
        RefuseDrop(item_message::kCannotWear);
        return;
    }
    // A swap sends the worn item to where the picked one came from. If it is bound to the bag, it
    // must not land in the second inventory.
    if (worn.GetRow() && worn.GetRow()->tradeRule == trade_rule::kBoundToBag &&
        kSecondInventory.Holds(picked.item.slot))
    {
        Refuse(kMessageStaysInBag);
        return;
    }
    // The pick ends only if RequestSwap accepts; otherwise the item stays on the pointer.
    if (RequestSwap(ItemSwap::Of(ItemSwap::Kind::Drag, picked.item, worn.item)))
        CUIItemWndBase::CancelPickedItem();
}

void CUICharacterInfo::PutOn(int slot)
{
    const CUIItemIcon& picked = *CUIItemWndBase::s_pPickedIcon;
    if (!SuitsPlayer(*picked.GetRow()))
    {
        RefuseDrop(item_message::kCannotWear);
        return;
    }
    // The request is built from the picked icon, so it has to come before the cancel.
    RequestMove(picked.item.Towards(slot));
    CUIItemWndBase::CancelPickedItem();
}
