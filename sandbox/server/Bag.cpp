// What scripts do to the character's bag and purse.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Both go out under kNpc, and tell the client what has changed in the bag or the purse.
enum Sub : uint8_t
{
    kItemChanged = 10,
    kMoneyChanged = 11,
};

// The second tab is behind everything else that the character owns.
std::vector<std::pair<uint16_t, uint16_t>> TabsOf(const Character& character)
{
    // The first tab comes first, so FindFreeSlot fills it before the second.
    std::vector<std::pair<uint16_t, uint16_t>> tabs{{Character::kFirstBagSlot, Character::kLastBagSlot}};
    if (character.secondTabOpen)
        tabs.emplace_back(Character::kFirstSecondTabSlot, Character::kLastSecondTabSlot);
    return tabs;
}

bool Stacks(const Item& item)
{
    constexpr int32_t kStack = 11;  // of the column equipPos
    return Items().Number(item.id, "equipPos") == kStack;
}

// The counts may differ, since Stow adds them up.
bool IsSame(const Item& one, const Item& other)
{
    return one.id == other.id && one.state == other.state && one.options == other.options;
}

}  // namespace

std::optional<uint16_t> FindFreeSlot(const Character& character)
{
    for (const auto& [first, last] : TabsOf(character))
        for (uint16_t slot = first; slot <= last; ++slot)
            if (!character.items.contains(slot))
                return slot;
    return std::nullopt;
}

// For callers that must know there is room before they take something in return; the refusal ends
// their work.
uint16_t FreeSlotOf(const Character& character)
{
    if (const std::optional<uint16_t> slot = FindFreeSlot(character))
        return *slot;
    throw Refusal(kBagFull);
}

// Fills up a stack in the first tab if the whole count fits on it, and otherwise takes a free
// slot; a count is never split. An empty result means that nothing was stored.
std::optional<uint16_t> Stow(Character& character, const Item& item)
{
    if (Stacks(item))
        for (auto& [slot, held] : character.items)
            if (slot >= Character::kFirstBagSlot && slot <= Character::kLastBagSlot && IsSame(held, item) &&
                held.count + item.count <= kLargestStack)
            {
                held.count += item.count;
                return slot;
            }
    const std::optional<uint16_t> slot = FindFreeSlot(character);
    if (slot)
        character.items[*slot] = item;
    return slot;
}

// The reference holds only until the slot is emptied, so callers that go on to Take need a copy.
Item& ItemIn(Visit& visit, uint16_t slot)
{
    const auto entry = visit.character.items.find(slot);
    if (entry == visit.character.items.end())
        throw Fault("there is nothing in that slot");
    return entry->second;
}

Item& ItemAt(Visit& visit, uint16_t slot, int32_t id)
{
    Item& item = ItemIn(visit, slot);
    if (item.id != id)
        throw Fault("that item is not in that slot");
    return item;
}

void ShowSlot(Visit& visit, uint16_t slot, int32_t formerId)
{
    // The client keeps a pet's icon even without a count.
    const int32_t goneId = formerId != 0 && KindOf(formerId) == kPet ? 0 : formerId;
    const auto entry = visit.character.items.find(slot);
    const Item item = entry == visit.character.items.end() ? Item{goneId, 0} : entry->second;
    Body body = Body(kNpc).U8(kItemChanged);
    visit.Send(PutItem(body, slot, item));
}

// What does not fit is dropped where the character stands, so callers need not handle a full bag
// themselves.
void Give(Visit& visit, const Item& item)
{
    if (const std::optional<uint16_t> slot = Stow(visit.character, item))
        return ShowSlot(visit, *slot);
    Drop(visit, visit.character.place, {.item = item});
    Tell(visit, "Your bag is full: what you got lies at your feet.");
}

void Take(Visit& visit, uint16_t slot, uint16_t count)
{
    Item& item = ItemIn(visit, slot);
    // The counts are unsigned: without this check, taking too many would wrap round to a huge
    // count.
    if (item.count < count)
        throw Fault("that slot does not hold as many");
    // Erasing the entry ends the item's life, so the id is copied first for ShowSlot.
    const int32_t id = item.id;
    item.count -= count;
    // No entry may stay behind with a count of 0, because FindFreeSlot takes every entry for an
    // occupied slot.
    if (item.count == 0)
        visit.character.items.erase(slot);
    ShowSlot(visit, slot, id);
}

uint16_t CountInBag(const Character& character, int32_t itemId)
{
    uint16_t count = 0;
    for (const auto& [slot, item] : character.items)
        if (slot >= Character::kFirstBagSlot && slot <= Character::kLastBagSlot && item.id == itemId)
            count += item.count;
    return count;
}

bool TakeAnywhere(Visit& visit, int32_t itemId, uint16_t count)
{
    // All or nothing: the count is checked before the first piece goes. It also assures that the
    // loop below, which has no upper bound, ends within the bag.
    if (CountInBag(visit.character, itemId) < count)
        return false;
    for (uint16_t slot = Character::kFirstBagSlot; count > 0; ++slot)
    {
        const auto entry = visit.character.items.find(slot);
        if (entry == visit.character.items.end() || entry->second.id != itemId)
            continue;
        // With stacks of 5 and 4 and 7 wanted, the first is used up and the second gives 2.
        const uint16_t taken = std::min(count, entry->second.count);
        Take(visit, slot, taken);
        count -= taken;
    }
    return true;
}

bool Carry(Visit& visit, uint16_t from, uint16_t to)
{
    auto& items = visit.character.items;
    // An occupied target is refused, without swapping or stacking. Carrying a slot onto itself
    // fails for the same reason.
    if (!items.contains(from) || items.contains(to))
        return false;
    const Item item = items.extract(from).mapped();
    items[to] = item;
    ShowSlot(visit, from, item.id);
    ShowSlot(visit, to);
    return true;
}

void Pay(Visit& visit, int64_t amount)
{
    // Too high a price is refused before anything changes. A negative amount passes and adds to
    // the purse, which is how Collect pays out.
    if (amount > visit.character.money)
        throw Refusal(kTooDear);
    visit.character.money -= amount;
    visit.Send(Body(kNpc).U8(kMoneyChanged).I64(visit.character.money));
}

}  // namespace stand_in
