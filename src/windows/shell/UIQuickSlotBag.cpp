// What the bar shows of the bag. It keeps no counts: whenever the bag changes, it looks there again.

#include "windows/shell/UIQuickSlot.h"

#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <map>

namespace
{
constexpr int kMaxCount = 9'999;

bool HasCharge(const ItemTableRow& row)
{
    return KindOf(row.kind).Is(item_trait::kBottle | item_trait::kCharged);
}

// A charge gives nothing once it is used up, nor before its period has been started.
bool IsSpent(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    return row && HasCharge(*row) &&
           (item.OptionU32(0) == 0 ||
            (item.state == ItemState::Plain && row->periodType != item_period::kPermanent));
}

// Null where no such item can be used from.
const ItemInstance* StackAt(int slot, int32_t itemId)
{
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
    const bool usable = item && item->itemId == itemId && std::ranges::count(UsableBagSlots(), slot) > 0;
    return usable ? item : nullptr;
}

bool IsItem(const UIPtr<CUIItemIcon>& icon)
{
    return icon && icon->GetIconKind() == IconKind::Item;
}

int SumOfStacks(int32_t itemId)
{
    int sum = 0;
    for (const int slot : UsableBagSlots())
        if (const ItemInstance* stack = StackAt(slot, itemId))
            sum += stack->count;
    return std::min(sum, kMaxCount);
}

// By the slots in which they lay before a sort.
using Charges = std::map<int, const ItemInstance*>;

// Where the charge lies now. Of several that hold as much, one that has not been found for another.
const ItemInstance* FindSameCharge(const ItemInstance& item, const Charges& found)
{
    for (const int slot : UsableBagSlots())
        if (const ItemInstance* stack = StackAt(slot, item.itemId);
            stack && IsSameItem(item, *stack) &&
            std::ranges::none_of(found, [stack](const auto& entry) { return entry.second == stack; }))
            return stack;
    return nullptr;
}

// The icon's own stack, or the first when that is gone. One charge does not stand in for another, and one
// that is used up can be filled again.
const ItemInstance* StackOf(const CUIItemIcon& icon)
{
    const ItemInstance* own = StackAt(icon.item.slot, icon.item.itemId);
    return own || CUIQuickSlot::IsCharged(icon) ? own : CUIQuickSlot::FindFirstStack(icon.item.itemId);
}
}  // namespace

bool CUIQuickSlot::IsCharged(const CUIItemIcon& icon)
{
    return icon.GetRow() && HasCharge(*icon.GetRow());
}

const ItemInstance* CUIQuickSlot::FindFirstStack(int32_t itemId)
{
    for (const int slot : UsableBagSlots())
        if (const ItemInstance* stack = StackAt(slot, itemId); stack && !IsSpent(*stack))
            return stack;
    return nullptr;
}

void CUIQuickSlot::FollowBag()
{
    for (UIPtr<CUIItemIcon>& icon : m_pSlot)
    {
        if (!IsItem(icon))
            continue;
        const ItemInstance* stack = StackOf(*icon);
        if (!stack)
        {
            icon.reset();
            continue;
        }

        ItemInstance shown = *stack;
        if (!IsCharged(*icon))
            shown.count = static_cast<uint16_t>(SumOfStacks(stack->itemId));
        // Only a change, as a running cool-down would begin anew.
        if (shown != icon->item)
            icon->SetItemInstance(shown);
        icon->SetCount(shown.count, IsCharged(*icon));
        // Its whole group waits, whichever was used.
        const CUIItemIcon* own =
            icon->GetItemKind() == item_kind::kCooldown ? OwnIconAt(stack->slot) : nullptr;
        if (own)
            icon->delay.SetState(own->delay.GetState());
    }
    RefreshPage();
}

void CUIQuickSlot::OnItemsMoved(int from, int to)
{
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
        if (IsItem(icon) && IsOneOf(icon->item.slot, from, to))
            icon->item.slot = static_cast<uint16_t>(icon->item.slot == from ? to : from);
    FollowBag();
}

void CUIQuickSlot::OnBagSorted()
{
    Charges charges;
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
    {
        if (!IsItem(icon))
            continue;
        const ItemInstance* stack = nullptr;
        // Several slots may show the same one.
        if (const int slot = icon->item.slot; IsCharged(*icon))
            stack = charges.contains(slot) ? charges[slot]
                                           : (charges[slot] = FindSameCharge(icon->item, charges));
        if (!stack)
            stack = FindFirstStack(icon->item.itemId);
        if (stack)
            icon->item.slot = stack->slot;
    }
    FollowBag();
}
