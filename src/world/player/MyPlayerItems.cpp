// The local player's item slots. Their icons are the client's only copy of what the player owns.

#include "base/Log.h"
#include "data/TableMgr.h"
#include "ui/J8UIImage.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

namespace
{
using namespace item_slot;

constexpr SlotRange kAllSlots{0, kCount - 1};
constexpr int kCarrySlot = kFirstTab.first;
constexpr float kFlashDelay = 0.1f;

constexpr const char* kAppraisalMarkId = "questionMark";
constexpr const char* kAppraisalMarkLayout = "icon\\itemjud_1.uif";

bool IsInCharacterWindow(int slot)
{
    return kEquipment.Holds(slot) || kExtraEquipment.Holds(slot);
}

// The server is sending the whole bag.
bool IsBagLoading()
{
    return g_pUIHandler->GetInventory()->sortPending;
}

CJ8UIBase* WindowOf(int slot)
{
    if (IsInCharacterWindow(slot))
        return g_pUIHandler->GetUICharacterInfo();
    if (kSecondInventory.Holds(slot))
        return g_pUIHandler->GetUIChrInventory2();
    if (kJewels.Holds(slot))
        return g_pUIHandler->GetUIJewel();
    return g_pUIHandler->GetInventory();
}

void RefreshWindowOf(int slot)
{
    if (IsInCharacterWindow(slot))
        g_pUIHandler->GetUICharacterInfo()->RefreshEquipSlots();
    else if (kSecondInventory.Holds(slot))
        g_pUIHandler->GetUIChrInventory2()->RefreshSlots();
    else if (kJewels.Holds(slot))
        g_pUIHandler->GetUIJewel()->RefreshSlots();
    else
        g_pUIHandler->GetInventory()->RefreshSlots();
}

// A change to the equipment or the bag shows in both.
void RefreshAfterChange(int slot)
{
    if (!kEquipment.Holds(slot) && !IsInBag(slot))
        return RefreshWindowOf(slot);

    if (!IsBagLoading())
        g_pUIHandler->GetUICharacterInfo()->RefreshEquipSlots();
    g_pUIHandler->GetInventory()->RefreshSlots();
}

void RefreshAfterMove()
{
    for (const SlotRange& range : {kEquipment, kJewels, kFirstTab, kSecondInventory})
        RefreshWindowOf(range.first);
}

void Flash(CUIItemIcon& icon)
{
    icon.delay.StartFlash(CDelayTimer::kDefaultFlashLength, kFlashDelay);
}

// True when the item was on the pointer.
bool DeleteIcon(UIPtr<CUIItemIcon>& icon)
{
    const bool wasPicked = icon && CUIItemWndBase::s_pPickSource.Get() == icon.get();
    if (wasPicked)
        CUIItemWndBase::DiscardPickedItem();
    icon.reset();
    return wasPicked;
}

bool IsCarriedObject(const CUIItemIcon& icon)
{
    return icon.item.slot == kCarrySlot && icon.GetItemKind() == item_kind::kCarried;
}

// Some items are used through a window of their own.
void OpenWindowOfItem(const ItemTableRow& row, int slot)
{
    if (row.kind == item_kind::kItemChange)
        g_pUIHandler->GetUIItemChange()->SetVisible(true);
    else if (IsOneOf(row.kind, item_kind::kChangeCoupon, item_kind::kChangeTicket))
    {
        CUIItemChange2& window = *g_pUIHandler->GetUIItemChange2();
        window.SetItem(row);
        g_pUIHandler->GetInventory()->Dock(window);
        window.SetVisible(true);
    }
    else if (row.kind == item_kind::kTeleportBook && !g_pUIHandler->IsAnyVisible<CUIItem_Teleport>())
    {
        CUIItem_Teleport& window = *g_pUIHandler->GetUIItem_Teleport();
        window.SetVisible(true);
        window.SetItem(row, slot);
    }
}
}  // namespace

// ---- Looking up

CUIItemIcon* CMyPlayer::GetInvenItem(int slot) const
{
    return kAllSlots.Holds(slot) ? m_apInvenItem[static_cast<size_t>(slot)].get() : nullptr;
}

CUIItemIcon* CMyPlayer::GetStorageItem(int slot) const
{
    return kStorage.Holds(slot) ? m_apStorageItem[static_cast<size_t>(slot)].get() : nullptr;
}

ItemInstance CMyPlayer::GetPetItem() const
{
    const CUIItemIcon* icon = GetInvenItem(kPet);
    return icon ? icon->item : ItemInstance{};
}

bool CMyPlayer::IsPetItemIdle() const
{
    const CUIItemIcon* icon = GetInvenItem(kPet);
    return !icon || (icon->item.itemId != 0 && icon->item.OptionU16(0) == 0);
}

// ---- Adding, changing and deleting

void CMyPlayer::AddInvenItem(const ItemInstance& item)
{
    const int slot = item.slot;
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row || !kAllSlots.Holds(slot) || GetInvenItem(slot))
        return;

    CUIItemIcon& icon = *(m_apInvenItem[item.slot] = CUIItemIcon::Create(item, WindowOf(slot)));
    RefreshWindowOf(slot);
    if (kEquipment.Holds(slot) || kCostume.Holds(slot))
        m_outfit.SetEquipPart(item, GetCoveredSlot(slot), GetOptionCount(item, *row), false);

    const bool loading = IsBagLoading();
    if (!loading && IsInBag(slot))
        g_pUIHandler->GetUIQuickSlot()->AddInvenSlot(icon);
    if (!loading && kFirstTab.Holds(slot))
    {
        RefreshAutoHuntWindow();
        g_pUIHandler->GetUIAuto2()->petItemsLeft = 0;
    }

    if (loading || !ApplyGroupCooldown(item, GroupCooldown::Join))
        Flash(icon);
    UpdateAppraisalMark(icon);
}

int CMyPlayer::UpdateInvenItem(ItemInstance item)
{
    CUIItemIcon* icon = GetInvenItem(item.slot);
    if (!icon)
    {
        AddInvenItem(item);
        icon = GetInvenItem(item.slot);
        if (icon && item.count > 0 && IsCarriedObject(*icon))
            ShowCarriedObject(true);
        // The count of a timed item is its time.
        return icon && icon->GetRow()->periodType != item_period::kPermanent ? 1 : item.count;
    }

    const int change = item.count - icon->item.count;
    if (icon->item.remainTime > 0 && item.state == ItemState::Started)
        item.remainTime = icon->item.remainTime;
    if (item.count == 0 && IsCarriedObject(*icon))
        ShowCarriedObject(false);

    UpdateOccupiedSlot(item);
    if (CUIItemIcon* updated = GetInvenItem(item.slot))
        UpdateAppraisalMark(*updated);

    if (item.slot == kPet)
    {
        const bool isPetDead = item.itemId > 0 && item.OptionU16(0) == 0;
        if (isPetDead)
            StartDismount();
        RefreshPetValues();
    }
    else if (kCostume.Holds(item.slot))
    {
        TakeOff(item.slot);
        if (GetInvenItem(item.slot))
            m_outfit.SetEquipPart(item, GetCoveredSlot(item.slot), 0, false);
    }

    RefreshAfterChange(item.slot);
    if (!IsBagLoading())
        g_pUIHandler->GetUIQuickSlot()->UpdateItem(item);
    return change;
}

void CMyPlayer::UpdateOccupiedSlot(const ItemInstance& item)
{
    UIPtr<CUIItemIcon>& icon = m_apInvenItem[item.slot];
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const bool isSameItem = item.itemId == icon->item.itemId;

    // A pet stays when its count runs out.
    if (row && (item.count > 0 ? isSameItem : item.slot == kPet))
        icon->SetItemInstance(item);
    else if (!row || (item.count == 0 && row->equipPos != kPet))
        DeleteIcon(icon);
    else if (!isSameItem)
    {
        const bool wasPicked = DeleteIcon(icon);
        if (kEquipment.Holds(item.slot))
            m_outfit.ResetEquipPart(item.slot);
        AddInvenItem(item);
        if (kEquipment.Holds(item.slot))
            m_outfit.SetEquipPart(item, item.slot, 0, false);
        if (wasPicked)
            g_pUIHandler->PickUpItem(icon.get());
    }
}

void CMyPlayer::SetInvenItemCount(const ItemInstance& item)
{
    const int slot = item.slot;
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    CUIItemIcon* icon = GetInvenItem(slot);
    if (!row || !icon)
        return;

    if (item.count == 0)
    {
        if (!IsBagLoading())
            g_pUIHandler->GetUIQuickSlot()->RemoveInvenSlot(icon->item);
        DeleteIcon(m_apInvenItem[item.slot]);
    }
    else
    {
        icon->SetDisabled(false);
        icon->SetCount(item.count);
        if (!IsBagLoading())
            g_pUIHandler->GetUIQuickSlot()->UpdateItem(icon->item);
    }

    RefreshAfterChange(slot);
    RefreshAutoHuntWindow();
    OpenWindowOfItem(*row, slot);
}

void CMyPlayer::DeleteInvenItem(int slot)
{
    const CUIItemIcon* icon = GetInvenItem(slot);
    if (!icon)
        return;

    if (IsCarriedObject(*icon))
        ShowCarriedObject(false);
    if (!IsBagLoading())
    {
        if (icon->item.state == ItemState::Running)
            ApplyGroupCooldown(icon->item, GroupCooldown::Reset);
        g_pUIHandler->GetUIQuickSlot()->RemoveInvenSlot(icon->item);
    }

    if (CUIItemWndBase::IsItemPicked() && CUIItemWndBase::s_pPickedIcon->item.slot == slot)
        CUIItemWndBase::CancelPickedItem();
    DeleteIcon(m_apInvenItem[static_cast<size_t>(slot)]);

    // Last, because the body is dressed from what the slots hold.
    TakeOff(slot);
    if (!IsBagLoading())
        RefreshAutoHuntWindow();
}

void CMyPlayer::TakeOff(int slot)
{
    if (kCostume.Holds(slot))
    {
        m_outfit.RemoveEquipRecord(slot);
        m_outfit.LoadEquipPart(GetCoveredSlot(slot));
    }
    else if (kEquipment.Holds(slot) || kCharms.Holds(slot))
        m_outfit.ResetEquipPart(slot);

    if (kWeapons.Holds(slot))
        m_outfit.SetEquipPart(CPlayerOutfit::BareHands(m_iClass, slot), slot, 0, false);
}

// ---- Moving

void CMyPlayer::MoveInvenItem(const ItemInstance& item)
{
    const int from = item.slot;
    const int to = item.toSlot;
    CUIItemIcon* icon = GetInvenItem(from);
    if (!icon)
        return;
    if (!kAllSlots.Holds(to) || GetInvenItem(to))
        return WriteLog("CMyPlayer: cannot move the item of slot {} to slot {}", from, to);

    ItemInstance moved = item;
    moved.count = icon->item.count;
    m_apInvenItem[moved.toSlot] = std::move(m_apInvenItem[moved.slot]);
    SettleIcon(to);

    if (IsInCharacterWindow(to) || IsInBag(to))
    {
        RefreshPetValues();
        g_pUIHandler->GetUICharacterInfo()->UpdateSecondPageTexts();
    }
    if (kPetEquipment.Holds(from) || kPetEquipment.Holds(to))
        DressMount();

    RefreshAfterMove();
    g_pUIHandler->GetUIQuickSlot()->OnItemMoved(moved, {});
    RefreshAutoHuntWindow();
}

void CMyPlayer::SwapInvenItems(const ItemSwap& swap)
{
    const uint16_t a = swap.a.from;
    const uint16_t b = swap.b.from;
    if (!GetInvenItem(a) || !GetInvenItem(b))
        return;

    const ItemInstance movedA = GetInvenItem(a)->item.Towards(b);
    const ItemInstance movedB = GetInvenItem(b)->item.Towards(a);
    m_apInvenItem[a].swap(m_apInvenItem[b]);
    SettleIcon(a);
    SettleIcon(b);

    if (kExtraEquipment.Holds(a) || kExtraEquipment.Holds(b))
        RefreshPetValues();
    if (kPetEquipment.Holds(a) || kPetEquipment.Holds(b))
        DressMount();

    RefreshAfterMove();
    g_pUIHandler->GetUIQuickSlot()->OnItemMoved(movedA, movedB);
    RefreshAutoHuntWindow();
}

void CMyPlayer::SettleIcon(int slot)
{
    CUIItemIcon& icon = *GetInvenItem(slot);
    icon.item.slot = static_cast<uint16_t>(slot);
    icon.SetParent(WindowOf(slot));
    icon.MakeAvailable();
    Flash(icon);
}

// ---- The guild storage

void CMyPlayer::AddStorageItem(const ItemInstance& item)
{
    if (!kStorage.Holds(item.slot) || !ItemTable::Find(item.itemId))
        return;

    CUIMunpaInventory* window = g_pUIHandler->GetUIMunpaInventory();
    DeleteStorageItem(item.slot);
    m_apStorageItem[item.slot] = CUIItemIcon::Create(item, window);
    window->RefreshSlots();
}

void CMyPlayer::DeleteStorageItem(int slot)
{
    if (kStorage.Holds(slot))
        DeleteIcon(m_apStorageItem[static_cast<size_t>(slot)]);
}

// ---- What follows from the items

void CMyPlayer::SetInvenIconsEnabled(bool enabled)
{
    for (const UIPtr<CUIItemIcon>& icon : m_apInvenItem)
    {
        if (icon && icon->IsVisible())
            icon->SetEnabled(enabled);
    }
}

void CMyPlayer::UpdateAppraisalMark(CUIItemIcon& icon)
{
    CJ8UIBase* existing = icon.GetChildByID(kAppraisalMarkId);
    if (GetItemJudgeState(icon.item) != JudgeState::Unappraised)
        return icon.DeleteChild(existing);
    if (existing)
        return;

    CJ8UIBase& mark = icon.CreateChild<CJ8UIBase>();
    mark.LoadFromFile(kAppraisalMarkLayout);
    mark.SetID(kAppraisalMarkId);
    mark.SetPos(icon.GetPos());
    if (const CJ8UIImage* picture = icon.GetFirstImage(); picture && mark.GetFirstImage())
        mark.GetFirstImage()->SetSize(picture->GetWidth(), picture->GetHeight());
}

void CMyPlayer::RecalcPetEquipBonus()
{
    g_OwnPet.equipBonus = {};
    const CUIItemIcon* pet = GetInvenItem(kPet);
    for (const int slot : kPetEquipment)
    {
        const CUIItemIcon* gear = GetInvenItem(slot);
        if (!pet || !gear || !gear->GetRow() || gear->GetRow()->levelReq > pet->item.grade)
            continue;

        const ItemStatBlock& stats = gear->GetStatBlock();
        const uint32_t bonuses[] = {stats.opt51, stats.opt52, stats.opt53,
                                    stats.opt54, stats.opt62, stats.opt63};
        for (size_t i = 0; i < g_OwnPet.equipBonus.size(); ++i)
            g_OwnPet.equipBonus[i] =
                static_cast<int32_t>(static_cast<uint32_t>(g_OwnPet.equipBonus[i]) + bonuses[i]);
    }
}

void CMyPlayer::RefreshPetValues()
{
    RecalcPetEquipBonus();
    g_pUIHandler->GetUIPetStateNew()->UpdateFromPetRow();
}

void CMyPlayer::DressMount()
{
    if (!IsRiding() || !GetMount())
        return;

    GetMount()->ResetCostumeParts();
    for (const int slot : kPetEquipment)
    {
        if (const CUIItemIcon* icon = GetInvenItem(slot))
            GetMount()->SetCostumePart(icon->item, slot, 0);
    }
}

void CMyPlayer::RefreshAutoHuntWindow() const
{
    if (g_AutoHunt.running || g_pUIHandler->IsAnyVisible<CUIAuto2>())
        g_pUIHandler->GetUIAuto2()->RefreshSlots();
}
