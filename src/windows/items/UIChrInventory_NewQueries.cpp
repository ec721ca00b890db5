// What the bag holds.
#include "data/CommonMessages.h"
#include "windows/items/UIChrInventory_New.h"

#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/shell/UIHandler.h"
#include "world/Premium.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

using item_slot::kBag;
using item_slot::kNone;

namespace
{
// The first of the slots whose icon passes the test.
template <class Slots, class Test>
int FindItem(const Slots& slots, Test test)
{
    // Empty slots are skipped before the test runs, so a test may rely on a real icon.
    for (const int slot : slots)
        if (const CUIItemIcon* icon = OwnIconAt(slot); icon && test(*icon))
            return slot;
    return kNone;
}

// The order of the slots decides which free one is returned. kNone means that all are taken.
template <class Slots>
int FindEmpty(const Slots& slots)
{
    for (const int slot : slots)
        if (!OwnIconAt(slot))
            return slot;
    return kNone;
}

// Adds up pieces, not slots: stacks of 20 and 5 give 25. Without a match the sum is 0.
template <class Test>
int SumCounts(std::span<const int> slots, Test test)
{
    int sum = 0;
    for (const int slot : slots)
        if (const CUIItemIcon* icon = OwnIconAt(slot); icon && test(*icon))
            sum += icon->item.count;
    return sum;
}
}  // namespace

std::optional<int> CUIChrInventory_New::RequireEmptySlot() const
{
    // Unlike the other searches here, a failure tells the player that the bag is full.
    if (const int slot = g_pMyPlayer->FindEmptyBagSlot(); slot != kNone)
        return slot;
    Refuse(kMessageBagFull);
    return std::nullopt;
}

int CUIChrInventory_New::CountEmptySlots() const
{
    // OwnIconAt turns each slot into its icon, and the null results are counted. Only slots that
    // are usable now are looked at.
    return static_cast<int>(std::ranges::count(g_pMyPlayer->UsableBagSlots(), nullptr, OwnIconAt));
}

int CUIChrInventory_New::FindEmptyQuickSlot() const
{
    return FindEmpty(item_slot::kQuickStrip);
}

int CUIChrInventory_New::FindSlotOfItem(int32_t itemId, int first, int last) const
{
    return FindItem(SlotRange{first, last},
                    [itemId](const CUIItemIcon& icon) { return icon.item.itemId == itemId; });
}

int CUIChrInventory_New::CountItemById(int32_t itemId, bool evenDisabledTab) const
{
    // By default only usable slots count. With evenDisabledTab the whole bag does, so the result
    // may include items that can't be reached at present.
    return SumCounts(evenDisabledTab ? kBag : g_pMyPlayer->UsableBagSlots(),
                     [itemId](const CUIItemIcon& icon) { return icon.item.itemId == itemId; });
}

int CUIChrInventory_New::CountItemsOfKind(int kind, int subKind) const
{
    return SumCounts(kBag, [=](const CUIItemIcon& icon) {
        // A subKind of 0 stands for any sub kind, so items whose own sub kind is 0 can't be
        // counted separately.
        return icon.GetRow() && icon.GetItemKind() == kind &&
               (subKind == 0 || icon.GetItemSubKind() == subKind);
    });
}

bool CUIChrInventory_New::IsItemKindInBag(int kind) const
{
    const auto isOfKind = [kind](const CUIItemIcon& icon) { return icon.GetItemKind() == kind; };
    // What is worn counts too and is searched first, so true doesn't mean that the item lies in
    // the bag.
    return FindItem(item_slot::kEquipment, isOfKind) != kNone || FindItem(kBag, isOfKind) != kNone;
}

bool CUIChrInventory_New::HasDisabledBagItem() const
{
    return FindItem(kBag, [](const CUIItemIcon& icon) { return icon.IsDisabled(); }) != kNone;
}

const ItemInstance* CUIChrInventory_New::FindBagItemByKind(int kind) const
{
    // Without a match, kNone is handed on to GetInvenItem, which decides the result.
    const int slot = FindItem(kBag, [kind](const CUIItemIcon& icon) { return icon.GetItemKind() == kind; });
    return g_pMyPlayer->GetInvenItem(slot);
}

CUIItemIcon* CUIChrInventory_New::FindOwnIcon(CJ8UIBase* control) const
{
    // A null control or one of another class gives null here, so callers may pass whatever is
    // under the pointer.
    auto* const icon = dynamic_cast<CUIItemIcon*>(control);
    if (!icon || !IsOwnIcon(*icon))
        return nullptr;

    const int slot = icon->item.slot;
    // The slot number is trusted only after IsOwnIcon, since goods of a shop have slots with the
    // same numbers. Items on the quick strip are not in reach.
    const bool inReach =
        item_slot::IsInBag(slot) || item_slot::kEquipment.Holds(slot) || item_slot::kCharms.Holds(slot);
    return inReach && !icon->CheckSpecialUse() ? icon : nullptr;
}

void CUIChrInventory_New::ScanActiveItems()
{
    const auto runs = [](uint8_t kind) {
        return kNone != FindItem(kBag, [kind](const CUIItemIcon& icon) {
                   return icon.item.state == ItemState::Running && icon.GetItemKind() == kind;
               });
    };

    // Written on each scan, so the flag also goes back to false once no charm is running. A
    // running coupon is not stored; it only brings up the draw window.
    g_Premium.hasCharm = runs(item_kind::kPremiumCharm);
    if (runs(item_kind::kPremiumCoupon))
        g_pUIHandler->GetUIPremiumItemDraw()->ShowIfLoaded();
}
