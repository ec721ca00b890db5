/*
 * Tracks how much of each item on the bar the bag holds. An entry lists the bag slots of one item
 * and their total; Register creates it, and UpdateItem, AddInvenSlot, RemoveInvenSlot and
 * OnItemMoved keep its slots up to date. UpdateEntryTotal and RecountEntry then either hand the
 * entry to ShowTotal, which refreshes the icons, or to Unregister, which drops it and clears the
 * item's icons. Each icon also has a bag slot of its own, which must move along with the entry's
 * list.
 */
#include "windows/shell/UIQuickSlot.h"

#include "data/TableMgr.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int64_t kMaxCount = 9'999;
constexpr int64_t kMaxCharge = 9'999'999;
constexpr int64_t kNoCap = std::numeric_limits<int32_t>::max();

// Premium kinds are measured by the charge kept in their options, all others by the size of the
// stack.
int64_t AmountOf(const ItemInstance& item, int kind)
{
    return CUIQuickSlot::IsPremiumKind(kind) ? item.OptionU32(0) : item.count;
}

// The cap is applied while the amount is still 64 bits wide, so a large sum of charges cannot wrap
// when it is narrowed.
int32_t Capped(int64_t amount, int64_t cap)
{
    return static_cast<int32_t>(std::min(amount, cap));
}

// A premium item with a period gives nothing until that has been started.
bool IsDormant(const CUIItemIcon& icon)
{
    return CUIQuickSlot::IsPremiumKind(icon.GetItemKind()) && icon.item.state == ItemState::Plain &&
           icon.GetRow()->periodType != item_period::kPermanent;
}

const CUIItemIcon* StackAt(int slot, int32_t itemId)
{
    const CUIItemIcon* icon = OwnIconAt(slot);
    return icon && icon->item.itemId == itemId ? icon : nullptr;
}

// Listed slots that no longer hold the item add nothing. With a started stack of 300 charges and a
// dormant one of 500, the sum is 800 with evenDormant and 300 without.
int64_t SumOf(const QuickSlotEntry& entry, bool evenDormant)
{
    int64_t sum = 0;
    for (const int slot : entry.bagSlots)
        if (const CUIItemIcon* stack = StackAt(slot, entry.itemId);
            stack && (evenDormant || !IsDormant(*stack)))
            sum += AmountOf(stack->item, entry.itemKind);
    return sum;
}

int32_t CappedTotalOf(const QuickSlotEntry& entry)
{
    return Capped(SumOf(entry, false), CUIQuickSlot::IsPremiumKind(entry.itemKind) ? kMaxCharge : kMaxCount);
}

bool Lists(const QuickSlotEntry& entry, int bagSlot)
{
    return std::ranges::count(entry.bagSlots, bagSlot) != 0;
}

void ReportPremiumUse(int kind)
{
    if (CUIQuickSlot::IsPremiumKind(kind) || kind == item_kind::kWarpScroll ||
        kind == item_kind::kSavePointScroll)
        g_pUIHandler->GetUIPremiumItemState()->OnItemKind(kind);
}
}  // namespace

bool CUIQuickSlot::IsPremiumKind(int kind)
{
    return item_kind::kBottles.Holds(kind) || item_kind::kCharged.Holds(kind);
}

// The pointer leads into m_vEntries and is void once an entry is added or erased. Register
// therefore looks its entry up again after NewEntry.
QuickSlotEntry* CUIQuickSlot::FindEntry(int32_t itemId)
{
    const auto found = std::ranges::find(m_vEntries, itemId, &QuickSlotEntry::itemId);
    return found == m_vEntries.end() ? nullptr : &*found;
}

uint16_t CUIQuickSlot::GetFirstInvenSlot(int32_t itemId)
{
    if (const QuickSlotEntry* entry = FindEntry(itemId); entry && !entry->bagSlots.empty())
        return entry->bagSlots.front();
    // Asking for an item with no slot to offer also takes it off the bar, and the 0 returned then
    // means that there is none.
    Unregister(itemId);
    return 0;
}

void CUIQuickSlot::Register(const CUIItemIcon& icon)
{
    // An entry that exists already is shown with the total it has and not counted again. An icon
    // with a count of zero gets no new entry.
    if (!FindEntry(icon.item.itemId) && icon.item.count != 0)
        NewEntry(icon);
    if (const QuickSlotEntry* entry = FindEntry(icon.item.itemId))
        ShowTotal(*entry);
}

void CUIQuickSlot::NewEntry(const CUIItemIcon& icon)
{
    QuickSlotEntry entry{.itemId = icon.item.itemId, .itemKind = icon.GetItemKind()};
    for (const int slot : g_pMyPlayer->UsableBagSlots())
    {
        const CUIItemIcon* stack = StackAt(slot, entry.itemId);
        // Dormant stacks in the first tab are not listed; UpdateItem adds one that runs from its
        // first use once it has been started. In the other usable slots they are listed and
        // counted at once.
        if (stack && !(item_slot::kFirstTab.Holds(slot) && IsDormant(*stack)))
            entry.bagSlots.push_back(static_cast<uint16_t>(slot));
    }
    entry.total = Capped(SumOf(entry, true), IsPremiumKind(entry.itemKind) ? kMaxCharge : kMaxCount);
    m_vEntries.push_back(std::move(entry));
}

void CUIQuickSlot::Unregister(int32_t itemId)
{
    const QuickSlotEntry* entry = FindEntry(itemId);
    if (!entry)
        return;

    // The kind has to be read before the erase, since entry points into the vector. The id is a
    // copy, so the loop below can still use it when the caller passed the entry's own.
    ReportPremiumUse(entry->itemKind);
    m_vEntries.erase(m_vEntries.begin() + (entry - m_vEntries.data()));
    for (UIPtr<CUIItemIcon>& icon : m_pSlot)
        if (icon && icon->GetIconKind() == IconKind::Item && icon->item.itemId == itemId)
            icon.reset();
    RefreshPage();
}

// A slot whose stack is gone moves on to the first that is left.
void CUIQuickSlot::ShowTotal(const QuickSlotEntry& entry)
{
    for (CUIItemIcon* icon : IconsOf(IconKind::Item, entry.itemId))
    {
        // With stacks in slots 5 and 9, an icon pointing to 12 moves to 5, while one pointing to 9
        // stays.
        if (!entry.bagSlots.empty() && !Lists(entry, icon->item.slot))
            icon->item.slot = entry.bagSlots.front();
        // A premium icon shows the count of its own stack; other icons show the total of all
        // stacks, cut to what 16 bits can hold.
        if (IsPremiumKind(entry.itemKind))
            icon->SetCount(icon->item.count, true);
        else
            icon->SetCount(Capped(entry.total, std::numeric_limits<uint16_t>::max()));
    }
    ReportPremiumUse(entry.itemKind);
    RefreshPage();
}

// The entry may be erased in here, so callers must not touch it afterwards.
void CUIQuickSlot::UpdateEntryTotal(QuickSlotEntry& entry, const ItemInstance& item)
{
    if (entry.bagSlots.empty())
        return Unregister(entry.itemId);

    const bool premium = IsPremiumKind(entry.itemKind);
    entry.total = Capped(SumOf(entry, true), premium ? kNoCap : kMaxCount);
    // Only a premium icon that stands for this very stack takes over its new state.
    for (CUIItemIcon* icon : IconsOf(IconKind::Item, entry.itemId))
        if (premium && icon->item.slot == item.slot)
            icon->SetItemInstance(item);
    ShowTotal(entry);
}

// A total above zero is taken as it is. Zero is counted afresh without dormant stacks, and if
// nothing comes of that the item leaves the bar, the entry with it.
void CUIQuickSlot::RecountEntry(QuickSlotEntry& entry)
{
    if (entry.total == 0)
        entry.total = CappedTotalOf(entry);
    if (entry.total == 0)
        Unregister(entry.itemId);
    else
        ShowTotal(entry);
}

void CUIQuickSlot::UpdateItem(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    QuickSlotEntry* entry = FindEntry(item.itemId);
    if (!row || !entry)
        return;

    const bool started = row->periodType == item_period::kFromFirstUse && item.state == ItemState::Started;
    // A used-up stack leaves the list, and if it was the last one UpdateEntryTotal unregisters the
    // item.
    if (AmountOf(item, row->kind) == 0)
        std::erase(entry->bagSlots, item.slot);
    else if (started && !Lists(*entry, item.slot))
        entry->bagSlots.push_back(item.slot);
    UpdateEntryTotal(*entry, item);
}

void CUIQuickSlot::AddInvenSlot(const CUIItemIcon& icon)
{
    QuickSlotEntry* entry = FindEntry(icon.item.itemId);
    // A slot listed already must not be added again, or its stack would count twice in the total
    // below.
    if (!entry || Lists(*entry, icon.item.slot) || item_slot::kSecondInventory.Holds(icon.item.slot))
        return;

    entry->bagSlots.push_back(icon.item.slot);
    entry->total = Capped(entry->total + AmountOf(icon.item, entry->itemKind), kNoCap);
    RecountEntry(*entry);
}

void CUIQuickSlot::RemoveInvenSlot(const ItemInstance& item)
{
    QuickSlotEntry* entry = FindEntry(item.itemId);
    if (!entry || std::erase(entry->bagSlots, item.slot) == 0)
        return;

    // A premium item's slot stands for that one stack.
    if (IsPremiumKind(entry->itemKind))
    {
        for (UIPtr<CUIItemIcon>& icon : m_pSlot)
            if (icon && icon->GetIconKind() == IconKind::Item && icon->item.itemId == item.itemId &&
                icon->item.slot == item.slot)
                icon.reset();
    }
    UpdateEntryTotal(*entry, item);
}

void CUIQuickSlot::OnItemMoved(const ItemInstance& moved, const ItemInstance& other)
{
    using namespace item_slot;
    if (moved.toSlot == 0)
        return;

    // Exchanging two stacks of one item changes only its total.
    const auto exchange = [this](const ItemInstance& leaving, int bagSlot) {
        // The bag must already show the result of the move, because it is asked here what has
        // arrived in the slot.
        const CUIItemIcon* arrived = OwnIconAt(bagSlot);
        if (arrived && arrived->item.itemId == leaving.itemId)
            return UpdateItem(arrived->item);
        RemoveInvenSlot(leaving);
        if (arrived)
            AddInvenSlot(*arrived);
    };
    // The second inventory does not count for the bar, so crossing its border is a removal, an
    // addition or both. If A leaves slot 7 and B arrives there, A loses slot 7 from its list and B
    // gains it, provided B has an entry. Other moves only change slot numbers.
    if (IsInBag(moved.slot) && kSecondInventory.Holds(moved.toSlot))
        exchange(moved, moved.slot);
    else if (kSecondInventory.Holds(moved.slot) && IsInBag(moved.toSlot))
        exchange(other, moved.toSlot);
    else
        Relabel(moved, other);
}

void CUIQuickSlot::Relabel(const ItemInstance& moved, const ItemInstance& other)
{
    // Each number is checked once against both moves. If two stacks of one item swap slots 5 and
    // 9, 5 becomes 9 and 9 becomes 5; two separate passes would turn the 5 into 9 and back again.
    const auto follow = [&](int32_t itemId, uint16_t& slot) {
        if (itemId == moved.itemId && slot == moved.slot)
            slot = moved.toSlot;
        else if (itemId == other.itemId && slot == other.slot)
            slot = other.toSlot;
    };
    for (QuickSlotEntry& entry : m_vEntries)
    {
        for (uint16_t& slot : entry.bagSlots)
            follow(entry.itemId, slot);
        for (CUIItemIcon* icon : IconsOf(IconKind::Item, entry.itemId))
            follow(entry.itemId, icon->item.slot);
    }
    RefreshPage();
}

// Closing the tab takes an item off the bar if its only listed stacks lay there. Opening the tab
// does not bring it back, since AddInvenSlot needs an entry to add to.
void CUIQuickSlot::OnSecondTab(bool enabled)
{
    for (const int slot : item_slot::kSecondTab)
    {
        const CUIItemIcon* icon = OwnIconAt(slot);
        if (icon && enabled)
            AddInvenSlot(*icon);
        else if (icon)
            RemoveInvenSlot(icon->item);
    }
}

void CUIQuickSlot::RecountAll()
{
    for (QuickSlotEntry& entry : m_vEntries)
    {
        entry.bagSlots.clear();
        entry.total = 0;
        for (const int slot : item_slot::kBag)
        {
            if (const CUIItemIcon* stack = StackAt(slot, entry.itemId))
            {
                entry.bagSlots.push_back(static_cast<uint16_t>(slot));
                entry.total += stack->item.count;
            }
        }
        // An item that is gone from the bag keeps its entry, with a total of 0, and its icons stay
        // as they were. Unregistering it here would erase from the vector this loop is walking.
        if (entry.bagSlots.empty())
            continue;

        for (CUIItemIcon* icon : IconsOf(IconKind::Item, entry.itemId))
        {
            icon->item.slot = entry.bagSlots.front();
            icon->SetCount(Capped(entry.total, std::numeric_limits<uint16_t>::max()),
                           IsPremiumKind(entry.itemKind));
        }
    }
    RefreshPage();
}
