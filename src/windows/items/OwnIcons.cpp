/*
 * Keeps an icon for each record of the player's items and carries every change on to the windows
 * that show them. Changes come in through g_ItemHooks, which the constructor fills and the
 * destructor empties. The handlers for records, counts, states and storage read the current record
 * from g_pMyPlayer, so it must be up to date before the hook is called; a move only swaps two
 * holders. Icons are settled first and windows refreshed afterwards, since these ask for the
 * icons. While the server sends the whole bag, some refreshes and the group cooldowns are held
 * back.
 */
#include "windows/items/OwnIcons.h"

#include "base/Changed.h"
#include "base/CodeSet.h"
#include "data/rows/ItemRows.h"
#include "ui/J8UIImage.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/GroupCooldowns.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

using namespace item_slot;

namespace
{
constexpr float kFlashDelay = 0.1f;

constexpr const char* kAppraisalMarkId = "questionMark";
constexpr const char* kAppraisalMarkLayout = "icon\\itemjud_1.uif";

template <size_t Count>
CUIItemIcon* IconIn(const std::array<UIPtr<CUIItemIcon>, Count>& icons, int slot)
{
    // The slot is compared as a signed number before the cast. Otherwise -1 would turn into a huge
    // index.
    return slot >= 0 && slot < std::ssize(icons) ? icons[static_cast<size_t>(slot)].get() : nullptr;
}

// The server is sending the whole bag.
bool IsBagLoading()
{
    return g_PendingItems.refill.IsOut();
}

bool IsInCharacterWindow(int slot)
{
    return kEquipment.Holds(slot) || kExtraEquipment.Holds(slot);
}

// The bag's window is the fallback for any slot that no earlier range claims.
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

// A change to the equipment or the bag shows in both.
void RefreshWindowsOf(int slot)
{
    const bool isOwnGear = kEquipment.Holds(slot) || IsInBag(slot);
    // During a refill, a change to equipment or bag does not redraw the character window each
    // time. Extra equipment always does.
    if (kExtraEquipment.Holds(slot) || (isOwnGear && !IsBagLoading()))
        g_pUIHandler->GetUICharacterInfo()->RefreshEquipSlots();
    if (isOwnGear || kQuickStrip.Holds(slot))
        g_pUIHandler->GetInventory()->RefreshSlots();
    if (kSecondInventory.Holds(slot))
        g_pUIHandler->GetUIChrInventory2()->RefreshSlots();
    if (kJewels.Holds(slot))
        g_pUIHandler->GetUIJewel()->RefreshSlots();
}

// While the server lists the whole bag, an item may come again in another slot.
void TellQuickSlots()
{
    if (!IsBagLoading())
        g_pUIHandler->GetUIQuickSlot()->FollowBag();
}

void RefreshAutoHuntWindow()
{
    // A running hunt needs current slots even while its window is hidden.
    if (g_AutoHunt.running || g_pUIHandler->IsAnyVisible<CUIAuto2>())
        g_pUIHandler->GetUIAuto2()->RefreshSlots();
}

// Wherever an item arrives, it goes on cooling down, alone or with its group. Any other flashes.
void ShowArrival(CUIItemIcon& icon)
{
    // The group is joined when the whole bag is there.
    const bool waitsWithGroup = !IsBagLoading() && ApplyGroupCooldown(icon.item, GroupCooldown::Join);
    // The order matters: joining the group is tried first, and an icon that is already sweeping
    // keeps its sweep instead of having it overwritten by a flash.
    if (!waitsWithGroup && !icon.delay.IsSweeping())
        icon.delay.StartFlash(CDelayTimer::kDefaultFlashLength, kFlashDelay);
}

bool IsPickSource(const CUIItemIcon* icon)
{
    // Without the null check, an empty slot would match whenever nothing is picked up, as both
    // pointers are null then.
    return icon && CUIItemWndBase::s_pPickSource.Get() == icon;
}

// Goods, stored items and skills have slots of their own.
bool IsPickedCopyOf(int slot)
{
    const CUIItemIcon* picked = CUIItemWndBase::s_pPickedIcon.get();
    // The slot number alone is not enough: a picked skill or stored item may carry the same
    // number. The icon's kind and the pick mode rule those out.
    return picked && picked->item.slot == slot && picked->GetIconKind() == IconKind::Item &&
           IsOneOf(CUIItemWndBase::s_iPickMode, PickMode::QuickSlot, PickMode::Delete, PickMode::Rags,
                   PickMode::Bottle);
}
}  // namespace

OwnIcons::OwnIcons()
{
    g_pOwnIcons = this;
    // The lambdas hold `this`, so the object must stay where it is while they are set. That is why
    // it cannot be copied.
    g_ItemHooks = {
        .changed =
            [this](int slot, ItemHooks::Change change) {
                switch (change)
                {
                case ItemHooks::Change::Record: return OnRecord(slot);
                case ItemHooks::Change::Count: return OnCount(slot);
                case ItemHooks::Change::State: return OnState(slot);
                }
            },
        .moved = [this](int from, int to) { OnMoved(from, to); },
        .storageChanged = [this](int slot) { OnStorage(slot); },
        .appraised = [this](int slot) { At(slot)->PlayUseEffect(); },
    };
}

OwnIcons::~OwnIcons()
{
    // The hooks go first, so that no later change calls into a destroyed object.
    g_ItemHooks = {};
    g_pOwnIcons = nullptr;
}

CUIItemIcon* OwnIcons::At(int slot) const
{
    return IconIn(m_icons, slot);
}

CUIItemIcon* OwnIcons::StorageAt(int slot) const
{
    return IconIn(m_storageIcons, slot);
}

// ---- Following the records

void OwnIcons::OnRecord(int slot)
{
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
    // Noted before anything changes, because Add fills the holder and At would then no longer tell
    // a new item from an old one.
    const bool isNew = !At(slot);
    if (!item)
        Remove(slot);
    else if (isNew)
        Add(*item);
    else if (At(slot)->item.itemId != item->itemId)
        Replace(*item);
    else
    {
        // The same item id keeps its icon, with its cooldown display and any pick that refers to
        // it. Only a different id calls for a new icon.
        Holder(slot)->SetItemInstance(*item);
        UpdateAppraisalMark(*Holder(slot));
    }

    // A slot that was empty until now cannot have had an item placed from it, so there is nobody
    // to tell.
    if (!isNew)
        PlacedItem::OnItemChanged(slot);
    RefreshWindowsOf(slot);
    TellQuickSlots();
    FollowPet();
}

void OwnIcons::OnCount(int slot)
{
    // A count that has run out shows as a missing record, and the icon goes with it.
    if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot))
    {
        At(slot)->SetDisabled(false);
        At(slot)->SetCount(item->count);
    }
    else
        Remove(slot);

    PlacedItem::OnItemChanged(slot);
    RefreshWindowsOf(slot);
    RefreshAutoHuntWindow();
    TellQuickSlots();
}

void OwnIcons::OnState(int slot)
{
    // A change of state presupposes both a record and an icon in the slot. Neither is checked.
    const ItemInstance& item = *g_pMyPlayer->GetInvenItem(slot);
    At(slot)->SetRemainTime(item.remainTime);
    At(slot)->SetItemState(item.state);
    PlacedItem::OnItemChanged(slot);
    TellQuickSlots();
}

void OwnIcons::OnMoved(int from, int to)
{
    // This also covers a move to an empty slot: from 5 to an empty 9, the icon lands in 9 and slot
    // 5 holds null, which Settle passes over.
    Holder(from).swap(Holder(to));
    Settle(from);
    Settle(to);
    PlacedItem::OnItemsMoved(from, to);

    // One slot from each range stands for its window. Together they reach the character window,
    // the bag, the jewels and the second inventory, whatever `from` and `to` were.
    for (const SlotRange& range : {kEquipment, kJewels, kSecondInventory})
        RefreshWindowsOf(range.first);
    g_pUIHandler->GetUIQuickSlot()->OnItemsMoved(from, to);
    RefreshAutoHuntWindow();
    FollowPet();
}

void OwnIcons::OnStorage(int slot)
{
    UIPtr<CUIItemIcon>& icon = m_storageIcons[static_cast<size_t>(slot)];
    // The pick must be dropped while the old icon still exists, since it is recognised by its
    // pointer.
    if (IsPickSource(icon.get()))
        CUIItemWndBase::DiscardPickedItem();
    icon.reset();

    if (const ItemInstance* item = g_pMyPlayer->GetStorageItem(slot))
    {
        CUIMunpaInventory* window = g_pUIHandler->GetUIMunpaInventory();
        icon = CUIItemIcon::Create(*item, window);
        window->RefreshSlots();
    }
}

// Its windows come and go with it. In between they may be hidden with the others.
void OwnIcons::FollowPet()
{
    // Acts only when a pet has come or gone. Otherwise any change of a record would bring back pet
    // windows that are hidden for the moment.
    if (!Changed(m_hasPet, g_pMyPlayer->GetInvenItem(kPet) != nullptr))
        return;
    g_pUIHandler->GetUIPetStateNew()->SetVisible(m_hasPet);
    g_pUIHandler->GetUIPetStateButton()->SetVisible(m_hasPet);
}

// ---- One icon

void OwnIcons::Add(const ItemInstance& item)
{
    const int slot = item.slot;
    // The holder takes ownership first and the reference is drawn from it, so `icon` stays valid
    // for the rest of the call.
    CUIItemIcon& icon = *(Holder(slot) = CUIItemIcon::Create(item, WindowOf(slot)));
    UpdateAppraisalMark(icon);

    // Only items of the first tab concern the hunting window when they arrive.
    if (!IsBagLoading() && kFirstTab.Holds(slot))
        RefreshAutoHuntWindow();
    ShowArrival(icon);
}

void OwnIcons::Replace(const ItemInstance& item)
{
    // The picked item hangs on the old icon, which is about to go. It is let go first and picked
    // up again from the new icon, so the player keeps an item in hand.
    const bool wasPicked = IsPickSource(At(item.slot));
    if (wasPicked)
        CUIItemWndBase::DiscardPickedItem();
    Holder(item.slot).reset();
    Add(item);
    if (wasPicked)
        g_pUIHandler->PickUpItem(At(item.slot));
}

void OwnIcons::Remove(int slot)
{
    // The reference points into the icon itself, so everything that needs `item` has to happen
    // before the holder is reset.
    const ItemInstance& item = At(slot)->item;
    const bool loading = IsBagLoading();
    // A running item that disappears releases its group's cooldown. During a refill it may just be
    // on its way to another slot, so the cooldown is left alone.
    if (!loading && item.state == ItemState::Running)
        ApplyGroupCooldown(item, GroupCooldown::Reset);

    // Both the icon that was picked from and a copy taken for another purpose end the pick, as
    // either would refer to an item that is gone.
    if (IsPickSource(At(slot)) || IsPickedCopyOf(slot))
        CUIItemWndBase::CancelPickedItem();
    Holder(slot).reset();
    if (!loading)
        RefreshAutoHuntWindow();
}

void OwnIcons::Settle(int slot)
{
    CUIItemIcon* icon = At(slot);
    if (!icon)
        return;

    // After the swap the icon still carries its former slot number and parent. Both are corrected
    // before ShowArrival works with the item.
    icon->item.slot = static_cast<uint16_t>(slot);
    icon->SetParent(WindowOf(slot));
    icon->SetEnabled(true);
    // An icon that is still the source of a pick stays disabled in its new slot, while any other
    // is freed.
    icon->SetDisabled(IsPickSource(icon));
    ShowArrival(*icon);
}

void UpdateAppraisalMark(CUIItemIcon& icon)
{
    CJ8UIBase* existing = icon.GetChildByID(kAppraisalMarkId);
    if (GetItemJudgeState(icon.item) != JudgeState::Unappraised)
        return icon.DeleteChild(existing);
    // Repeated calls are harmless, as the mark is found by its id and not created twice.
    if (existing)
        return;

    CJ8UIBase& mark = icon.CreateChild<CJ8UIBase>();
    mark.LoadFromFile(kAppraisalMarkLayout);
    mark.SetID(kAppraisalMarkId);
    mark.SetPos(icon.GetPos());
    // The mark takes the size of the icon's own picture, so it covers large and small icons alike.
    // If either image is missing, it keeps the size from its layout.
    if (const CJ8UIImage* picture = icon.GetFirstImage(); picture && mark.GetFirstImage())
        mark.GetFirstImage()->SetSize(picture->GetWidth(), picture->GetHeight());
}
