// Items on the ground and in the bag. Anything may go into any slot.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cstring>

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kPickUp = 1,
    kMoveItem = 3,
    kUse = 4,
    kSwitchWeapon = 5,
    kSwap = 7,
    kPlayDice = 21,
    kSavePlace = 36,
    kReturn = 37,
    kFillBottle = 39,
    kThrowAway = 48,
    kLook = 17,
};

enum GroundSub : uint8_t
{
    kDropped = 2,
    kGone = 4,
};

enum GroundKind : uint8_t
{
    kAnItem = 1,
    kMoney = 2,
};

constexpr int32_t kPotionStrength = 80;
constexpr int32_t kHourglass = 14001;
constexpr int32_t kCalmingTea = 14002;
constexpr uint32_t kHourglassSeconds = 3600;

Body Done(Sub sub)
{
    return Body(kItem).U8(sub).U16(kDone);
}

Item& ItemAt(Visit& visit, uint16_t slot, int32_t id)
{
    const auto entry = visit.character.items.find(slot);
    if (entry == visit.character.items.end() || entry->second.id != id)
        throw Fault("that item is not in that slot");
    return entry->second;
}

void OnSlotsChanged(Visit& visit, uint16_t first, uint16_t second)
{
    if (std::min(first, second) >= Character::kFirstBagSlot)
        return;
    visit.Send(Equipment(visit.Sid(), visit.character));
    visit.Send(OwnStatus(visit.character));
    if (first == Character::kPetSlot || second == Character::kPetSlot)
        ShowPet(visit);
}

bool PickUp(Visit& visit, Fields& in)
{
    in.U8();  // its kind
    const uint16_t groundId = in.U16();
    Character& character = visit.character;
    const std::optional<uint16_t> slot = FindFreeSlot(character);
    if (!slot || !visit.scene.groundItems.contains(groundId))
        return false;

    const GroundItem ground = visit.scene.groundItems.extract(groundId).mapped();
    Body reply = Done(kPickUp);
    if (ground.money > 0)
        reply.U8(kMoney).I64(character.money += ground.money);
    else
        PutItem(reply.U8(kAnItem), *slot, character.items[*slot] = ground.item).U16(groundId);
    visit.Send(reply);
    visit.Send(Body(kGroundItems).U8(kGone).U16(groundId));
    return true;
}

bool Move(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t from = in.U16();
    const uint16_t to = in.U16();
    if (!visit.character.items.emplace(to, ItemAt(visit, from, id)).second)
        return false;

    visit.character.items.erase(from);
    visit.Send(Done(kMoveItem).I32(id).U16(from).U16(to));
    OnSlotsChanged(visit, from, to);
    return true;
}

bool Swap(Visit& visit, Fields& in)
{
    const ByteSpan fields = in.TakeRest();
    Fields swap(fields);
    swap.U8();  // its kind
    const auto readSide = [&] {
        const int32_t id = swap.I32();
        const uint16_t from = swap.U16();
        swap.U16();  // the other's slot
        return std::pair{from, &ItemAt(visit, from, id)};
    };
    const auto first = readSide();
    const auto second = readSide();

    std::swap(*first.second, *second.second);
    visit.Send(Done(kSwap).Append(fields));
    OnSlotsChanged(visit, first.first, second.first);
    return true;
}

// The kinds of items that are used through a window of their own.
enum Kind : uint8_t
{
    kGearChange = 46,
    kTravelBook = 66,
    kCoupon = 92,
    kExchangeSlip = 172,
    kEventLetter = 173,
    kRecipe = 189,
};

const SampleTable& Items()
{
    static const SampleTable items("tb_ItemTable_Normal");
    return items;
}

bool OpensWindow(int32_t kind)
{
    return kind == kGearChange || kind == kTravelBook || kind == kCoupon || kind == kExchangeSlip ||
           kind == kEventLetter || kind == kRecipe;
}

// Only a shop's deals name the time that is left for hunting. This one changes nothing else.
void TellHuntingTime(Visit& visit, uint16_t slot, const Item& item)
{
    constexpr uint8_t kBought = 1;
    constexpr uint8_t kSold = 2;

    Body deal = Body(kNpcShop).U8(item.count > 0 ? kBought : kSold).U16(kDone);
    if (item.count > 0)
        PutItem(deal, slot, item);
    else
        deal.I32(item.id).U16(slot);
    visit.Send(deal.I64(visit.character.money).U32(visit.character.huntingSeconds));
}

bool Use(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    in.U8();  // whether it is being switched off
    Item& item = ItemAt(visit, slot, id);
    if (OpensWindow(Items().Number(id, "kind")))
    {
        visit.scene.openedSlot = slot;
        visit.Send(Done(kUse).I32(id).U16(slot).U16(item.count));
        return true;
    }
    Character& character = visit.character;
    if (visit.IsDead())
        return false;
    if (id == sample_item::kPotion)
        character.hpLost = std::max(character.hpLost - kPotionStrength, 0);
    else if (id == sample_item::kManaPotion)
        character.mpLost = std::max(character.mpLost - kPotionStrength, 0);
    else if (id == kCalmingTea)
        character.potency = 0;
    else if (id == kHourglass)
        character.huntingSeconds += kHourglassSeconds;
    else
        return false;

    visit.Send(Done(kUse).I32(id).U16(slot).U16(--item.count));
    if (id == kHourglass)
        TellHuntingTime(visit, slot, item);
    if (item.count == 0)
        visit.character.items.erase(slot);
    SendVitals(visit);
    return true;
}

// The bottle's first option bytes hold the sum.
bool FillBottle(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    int32_t added = 0;
    for (int count = in.U8(); count > 0; --count)
    {
        const uint16_t filler = in.U16();
        const auto held = visit.character.items.find(filler);
        if (held == visit.character.items.end())
            throw Fault("the bag does not hold what is to be filled in");
        const auto [id, units] = std::pair(held->second.id, held->second.count);
        const int32_t health = Items().Number(id, "stats.opt66");
        added += units * (health > 0 ? health : Items().Number(id, "stats.opt67"));
        Take(visit, filler, units);
    }

    Item& bottle = visit.character.items.at(slot);
    int32_t stored = 0;
    std::memcpy(&stored, bottle.options.data(), sizeof(stored));
    stored = std::min(stored + added, Items().Number(bottle.id, "baseValue"));
    std::memcpy(bottle.options.data(), &stored, sizeof(stored));
    ShowSlot(visit, slot);
    visit.Send(Done(kFillBottle));
    return true;
}

bool ThrowAway(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    in.U16();  // the count: it is always all of them
    ItemAt(visit, slot, id);
    ThrowIntoBasket(visit, slot);
    visit.Send(Done(kThrowAway));
    return true;
}

bool SwitchWeapon(Visit& visit, Fields& in)
{
    visit.character.weaponSlot = in.U8();
    visit.Send(Equipment(visit.Sid(), visit.character));
    visit.Send(OwnStatus(visit.character));
    return true;
}

bool ChangeLook(Visit& visit, Fields& in)
{
    visit.Send(Done(kLook).Append(in.Take(2)));  // which, and how
    return true;
}

// A place is a zone and two coordinates.
bool GoByItem(Visit& visit, Sub sub, Fields& in)
{
    const size_t first = size_t{in.U8()} * 5;
    const uint16_t slot = in.U16();
    const auto entry = visit.character.items.find(slot);
    if (entry == visit.character.items.end() || first + 5 > entry->second.options.size())
        return false;

    uint8_t* const saved = entry->second.options.data() + first;
    std::array<uint16_t, 2> place{static_cast<uint16_t>(visit.character.place.x),
                                  static_cast<uint16_t>(visit.character.place.z)};
    if (sub == kSavePlace)
    {
        *saved = visit.character.zone;
        std::memcpy(saved + 1, place.data(), sizeof(place));
        ShowSlot(visit, slot);
        visit.Send(Done(sub));
        return true;
    }
    std::memcpy(place.data(), saved + 1, sizeof(place));
    visit.Send(Done(sub));
    if (*saved == visit.character.zone)
        SendTo(visit, {static_cast<float>(place[0]), static_cast<float>(place[1])});
    else
        GoToZone(visit, *saved);
    return true;
}

bool Act(Visit& visit, uint8_t sub, Fields& in)
{
    switch (sub)
    {
    case kPickUp: return PickUp(visit, in);
    case kMoveItem: return Move(visit, in);
    case kSwap: return Swap(visit, in);
    case kUse: return Use(visit, in);
    case kFillBottle: return FillBottle(visit, in);
    case kThrowAway: return ThrowAway(visit, in);
    case kSwitchWeapon: return SwitchWeapon(visit, in);
    case kLook: return ChangeLook(visit, in);
    case kPlayDice:
        in.TakeRest();
        visit.Send(Done(kPlayDice));
        return true;
    case kSavePlace:
    case kReturn: return GoByItem(visit, static_cast<Sub>(sub), in);
    default: in.TakeRest(); return false;
    }
}

}  // namespace

void Drop(Visit& visit, Place place, const GroundItem& ground)
{
    const uint16_t groundId = ++visit.scene.lastGroundId;
    visit.scene.groundItems[groundId] = ground;

    Body body = Body(kGroundItems).U8(kDropped).U16(groundId).U8(ground.money > 0 ? kMoney : kAnItem).U8(0);
    // Here the height is in the middle.
    body.F32(place.x).F32(0).F32(place.z);
    if (ground.money > 0)
        body.I64(ground.money);
    else
        PutItem(body, 0, ground.item);
    visit.Send(body.I32(visit.Sid()));
}

void OnItem(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (!Act(visit, sub, in))
        visit.Send(Body(kItem).U8(sub).U16(kRefused));
}

}  // namespace stand_in
