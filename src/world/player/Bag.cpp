/*
 * Answers what the local player carries and wears by going through its inventory slots in order.
 * The templates take a list of slots and a test, and the public functions join them with a test by
 * id or by kind. Nothing is cached, so an answer holds only until the inventory changes. The slots
 * are read through g_pMyPlayer, which must be set by then.
 */
#include "world/player/Bag.h"

#include "data/rows/ItemRows.h"
#include "world/player/MyPlayer.h"

using namespace item_slot;

namespace
{
const ItemInstance* ItemAt(int slot)
{
    return g_pMyPlayer->GetInvenItem(slot);
}

// The first of the slots whose item passes the test.
template <class Slots, class Test>
int FindItem(const Slots& slots, Test test)
{
    for (const int slot : slots)
        if (const ItemInstance* item = ItemAt(slot); item && test(*item))
            return slot;
    return kNone;
}

template <class Slots>
int FindEmpty(const Slots& slots)
{
    for (const int slot : slots)
        if (!ItemAt(slot))
            return slot;
    return kNone;
}

template <class Test>
int SumCounts(std::span<const int> slots, Test test)
{
    // Adds up the stacks, not the slots: stacks of 20 and 5 give 25.
    int sum = 0;
    for (const int slot : slots)
        if (const ItemInstance* item = ItemAt(slot); item && test(*item))
            sum += item->count;
    return sum;
}

auto HasId(int32_t itemId)
{
    return [itemId](const ItemInstance& item) { return item.itemId == itemId; };
}

auto IsOfKind(uint8_t kind)
{
    return [kind](const ItemInstance& item) {
        // An item without a table row is of no kind. CountItemsOfKind relies on this when it reads
        // the row's sub-kind after the test.
        const ItemTableRow* row = ItemTable::Find(item.itemId);
        return row && row->kind == kind;
    };
}
}  // namespace

std::span<const int> UsableBagSlots()
{
    const std::span<const int> all = kBag;
    // This needs the first tab's slots to stand at the front of kBag.
    return g_pMyPlayer->m_bSecondTabOpen ? all : all.first(kFirstTab.Count());
}

bool IsOnClosedTab(int slot)
{
    return kSecondTab.Holds(slot) && !g_pMyPlayer->m_bSecondTabOpen;
}

int FindEmptyBagSlot()
{
    return FindEmpty(UsableBagSlots());
}

int CountEmptyBagSlots()
{
    // ItemAt is the projection here, so each slot's item is compared with null.
    return static_cast<int>(std::ranges::count(UsableBagSlots(), nullptr, ItemAt));
}

int FindSlotOfItem(int32_t itemId, SlotRange slots)
{
    return FindItem(slots, HasId(itemId));
}

int FindInBag(int32_t itemId)
{
    return FindItem(UsableBagSlots(), HasId(itemId));
}

int CountItemById(int32_t itemId, bool evenOnClosedTab)
{
    return SumCounts(evenOnClosedTab ? kBag : UsableBagSlots(), HasId(itemId));
}

int CountItemsOfKind(uint8_t kind, uint8_t subKind)
{
    return SumCounts(kBag, [=](const ItemInstance& item) {
        return IsOfKind(kind)(item) && (subKind == 0 || ItemTable::Find(item.itemId)->subKind == subKind);
    });
}

const ItemInstance* FindBagItemByKind(uint8_t kind)
{
    // Without a match kNone goes on to GetInvenItem, which has to answer it with null.
    return ItemAt(FindItem(kBag, IsOfKind(kind)));
}

bool IsItemKindInBag(uint8_t kind)
{
    return FindItem(kEquipment, IsOfKind(kind)) != kNone || FindBagItemByKind(kind);
}

bool IsItemKindRunning(uint8_t kind, int except)
{
    return kNone != FindItem(kBag, [=](const ItemInstance& item) {
               return item.slot != except && item.state == ItemState::Running && IsOfKind(kind)(item);
           });
}

int GetWearingSlot(int position)
{
    // Either weapon position gives the hand in use: kWeapon becomes kSecondWeapon while that one
    // is active. Other positions come back unchanged.
    if (!kWeapons.Holds(position))
        return position;
    return g_pMyPlayer->m_iActiveWeaponSlot == kSecondWeapon ? kSecondWeapon : kWeapon;
}

int GetSpareWeaponSlot()
{
    return GetWearingSlot(kWeapon) == kSecondWeapon ? kWeapon : kSecondWeapon;
}
