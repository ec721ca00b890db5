// What scripts do to the character's bag and purse.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kItemChanged = 10,
    kMoneyChanged = 11,
};

}  // namespace

std::optional<uint16_t> FindFreeSlot(const Character& character)
{
    for (uint16_t slot = Character::kFirstBagSlot; slot <= Character::kLastBagSlot; ++slot)
        if (!character.items.contains(slot))
            return slot;
    return std::nullopt;
}

void ShowSlot(Visit& visit, uint16_t slot, int32_t formerId)
{
    const auto entry = visit.character.items.find(slot);
    const Item item = entry == visit.character.items.end() ? Item{formerId, 0} : entry->second;
    Body body = Body(kNpc).U8(kItemChanged);
    visit.Send(PutItem(body, slot, item));
}

bool Give(Visit& visit, const Item& item)
{
    const std::optional<uint16_t> slot = FindFreeSlot(visit.character);
    if (!slot)
        return false;
    visit.character.items[*slot] = item;
    ShowSlot(visit, *slot);
    return true;
}

bool Take(Visit& visit, uint16_t slot, uint16_t count)
{
    const auto entry = visit.character.items.find(slot);
    if (entry == visit.character.items.end() || entry->second.count < count)
        return false;
    const int32_t id = entry->second.id;
    entry->second.count -= count;
    if (entry->second.count == 0)
        visit.character.items.erase(entry);
    ShowSlot(visit, slot, id);
    return true;
}

bool Carry(Visit& visit, uint16_t from, uint16_t to)
{
    auto& items = visit.character.items;
    if (!items.contains(from) || items.contains(to))
        return false;
    const Item item = items.extract(from).mapped();
    items[to] = item;
    ShowSlot(visit, from, item.id);
    ShowSlot(visit, to);
    return true;
}

bool Pay(Visit& visit, int64_t amount)
{
    if (amount > visit.character.money)
        return false;
    visit.character.money -= amount;
    visit.Send(Body(kNpc).U8(kMoneyChanged).I64(visit.character.money));
    return true;
}

}  // namespace stand_in
