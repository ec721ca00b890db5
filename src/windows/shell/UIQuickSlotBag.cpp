// What the bar shows of the bag. It keeps no counts: whenever the bag changes, it looks there again.

#include "windows/shell/UIQuickSlot.h"

#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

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
    const bool usable =
        item && item->itemId == itemId && !IsSpent(*item) && std::ranges::count(UsableBagSlots(), slot) > 0;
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

// Where the charge lies now. Of several that hold as much, one that no other slot has.
const ItemInstance* FindSameCharge(const ItemInstance& item, const std::vector<const ItemInstance*>& taken)
{
    for (const int slot : UsableBagSlots())
        if (const ItemInstance* stack = StackAt(slot, item.itemId);
            stack && stack->options == item.options && std::ranges::count(taken, stack) == 0)
            return stack;
    return nullptr;
}

// The icon's own stack, or the first when that is gone. One charge does not stand in for another.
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
        if (const ItemInstance* stack = StackAt(slot, itemId))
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
    std::vector<const ItemInstance*> taken;
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
    {
        if (!IsItem(icon))
            continue;
        const ItemInstance* charge = IsCharged(*icon) ? FindSameCharge(icon->item, taken) : nullptr;
        taken.push_back(charge);
        if (const ItemInstance* stack = charge ? charge : FindFirstStack(icon->item.itemId))
            icon->item.slot = stack->slot;
    }
    FollowBag();
}
