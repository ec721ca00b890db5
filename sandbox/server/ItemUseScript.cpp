// What becomes of an item that is used.

#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cstring>

namespace stand_in
{
namespace
{

// Carries out what using an item does, along with jars, chests, bottles, appraisal and saved
// places. UseItem checks the item and the character, Use picks the effect by the item's kind, and
// SendVitals follows. Most effects end in UseUp, which takes one piece off and replies; things
// that are kept end in Reply instead. The helpers fetch the item with items.at(slot), so they rely
// on UseItem having checked the slot. Effects that run for a time leave a timer behind, which
// looks at the slot again before it acts.
enum State : uint8_t
{
    kPlain = 0,
    kRunning = 3,
};

enum Expansion : uint8_t
{
    kStorehouseSpace = 1,
    kSecondTab = 2,
};

constexpr int32_t kPearl = 10003;
constexpr int32_t kRiceWine = 12003;
constexpr uint32_t kHourglassSeconds = 3600;
constexpr size_t kTextSize = 20;

// Both are bytes of a pet's count.
constexpr int kFullCare = 100;
constexpr int kMeal = 40;

// Written out by hand, because the effects below get no Fields from which ReplyTo could make a
// reply. kUse must equal the value in ItemScript.cpp.
void Reply(Visit& visit, uint16_t slot, const Item& item)
{
    constexpr uint8_t kUse = 4;
    visit.Send(Body(kItem).U8(kUse).U16(kDone).I32(item.id).U16(slot).U16(item.count));
}

// The count must be at least 1, or it would wrap round to 65535. The reply goes out before the
// erase, so the client hears of a count of 0. After the last piece, references to the slot's item
// are dead.
void UseUp(Visit& visit, uint16_t slot)
{
    Item& item = visit.character.items.at(slot);
    --item.count;
    Reply(visit, slot, item);
    if (item.count == 0)
        visit.character.items.erase(slot);
}

void Restore(Character& character, int32_t health, int32_t mana)
{
    // Refuses when neither part would help. A potion with 50 health and no mana is refused at full
    // health, however much mana is lost.
    if (std::min(health, character.hpLost) <= 0 && std::min(mana, character.mpLost) <= 0)
        throw Refusal(kNotNeeded);
    // The character keeps what is lost, not what is left: 30 lost and 50 restored gives 0, not a
    // negative loss.
    character.hpLost = std::max(character.hpLost - health, 0);
    character.mpLost = std::max(character.mpLost - mana, 0);
}

// Fills up with what is left in the gourd or bottle. An empty gourd is gone, and an empty bottle is filled
// again.
void Draw(Visit& visit, uint16_t slot, bool health, bool mana)
{
    Character& me = visit.character;
    Item& vessel = me.items.at(slot);
    const int32_t left = ChargeOf(vessel);
    if (left == 0)
        throw Refusal(kEmpty);

    const int32_t healthDrawn = health ? std::min(left, me.hpLost) : 0;
    // Health comes first and mana gets the remainder. With 100 left, 70 health and 50 mana lost,
    // 70 and 30 are drawn and the vessel is empty.
    const int32_t manaDrawn = mana ? std::min(left - healthDrawn, me.mpLost) : 0;
    // Throws when nothing would be drawn, and so has to run before the charge is lowered.
    Restore(me, healthDrawn, manaDrawn);
    SetCharge(vessel, left - healthDrawn - manaDrawn);

    const ItemKind kind = KindOf(vessel.id);
    if (ChargeOf(vessel) == 0 && kind != kHealthBottle && kind != kManaBottle)
        return UseUp(visit, slot);
    Reply(visit, slot, vessel);
    ShowSlot(visit, slot);
}

void FeedPet(Visit& visit, uint16_t slot, int meal)
{
    const auto pet = visit.character.items.find(Character::kPetSlot);
    if (pet == visit.character.items.end())
        throw Refusal(kNoPet);
    // The low byte of the pet's count is its food; the other byte has to survive the feeding.
    const int food = pet->second.count & 0xFF;
    if (food == kFullCare)
        throw Refusal(kPetIsFull);
    // Exchanges the low byte alone. A count of 0x3250 holds 80 food; 80 + 40 is capped at 100,
    // which gives 0x3264 with the upper byte unchanged.
    pet->second.count = static_cast<uint16_t>(pet->second.count - food + std::min(food + meal, kFullCare));
    ShowSlot(visit, Character::kPetSlot);
    Tell(visit, "Your pet has eaten.");
    Item& used = visit.character.items.at(slot);
    if (KindOf(used.id) != kPetGourd)
        return UseUp(visit, slot);

    // A gourd loses a full meal even if the pet needed less. A charge of 30 drops to 0, and the
    // gourd is then used up like ordinary food.
    SetCharge(used, std::max(ChargeOf(used) - meal, 0));
    if (ChargeOf(used) == 0)
        return UseUp(visit, slot);
    Reply(visit, slot, used);
    ShowSlot(visit, slot);
}

// Its count is the minutes that are left.
void Switch(Visit& visit, uint16_t slot, bool off)
{
    constexpr double kMinute = 60;

    Item& item = visit.character.items.at(slot);
    item.state = off ? kPlain : kRunning;
    Reply(visit, slot, item);
    ShowSlot(visit, slot);
    if (off)
        return;
    // Switching off cancels no timer, so the timer checks for itself that the same sort of item is
    // still in the slot and running. An item that was moved or switched off is left alone. The id
    // is copied, since the reference may not last that long.
    visit.AfterWherever(kMinute * item.count, [slot, id = item.id](Visit& later) {
        const auto entry = later.character.items.find(slot);
        if (entry != later.character.items.end() && entry->second.id == id && entry->second.state == kRunning)
            Take(later, slot, entry->second.count);
    });
}

// A tonic's strength returns after its period; until then its count is the minutes.
void DrinkTonic(Visit& visit, uint16_t slot)
{
    constexpr double kMinute = 60;

    Item& tonic = visit.character.items.at(slot);
    const int32_t minutes = Items().Number(tonic.id, "duration");
    tonic.state = kRunning;
    // The table's minutes have to fit into 16 bits.
    tonic.count = static_cast<uint16_t>(minutes);
    // Asks for exactly what is lost, which brings both losses to 0.
    Restore(visit.character, visit.character.hpLost, visit.character.mpLost);
    Reply(visit, slot, tonic);
    ShowSlot(visit, slot);
    visit.AfterWherever(kMinute * minutes, [slot, id = tonic.id](Visit& later) {
        const auto entry = later.character.items.find(slot);
        if (entry == later.character.items.end() || entry->second.id != id)
            return;
        // A fresh item with the same id, so the running state and the minutes are gone. Unlike in
        // Switch, the item stays with its owner.
        entry->second = {id};
        ShowSlot(later, slot);
    });
}

void Extend(Visit& visit, uint16_t slot, bool& extended)
{
    // Sets the flag and tests its old value in one step. A second use is refused with the flag
    // still set and the item unspent.
    if (std::exchange(extended, true))
        throw Refusal(kAlreadyOwned);
    UseUp(visit, slot);
    ShowExtensions(visit);
}

void CarryCharm(Visit& visit, uint16_t slot)
{
    constexpr uint8_t kTortoise = 1;
    std::vector<uint8_t>& charms = visit.character.charms;
    if (std::ranges::count(charms, kTortoise) > 0)
        throw Refusal(kAlreadyOwned);
    UseUp(visit, slot);
    charms.push_back(kTortoise);
    visit.character.charm = kTortoise;
    ShowCharms(visit);
    visit.Send(OwnStatus(visit.character));
}

// Only a shop's deals name the time that is left for hunting. This one changes nothing else.
void TellHuntingTime(Visit& visit, uint16_t slot, const Item& item)
{
    constexpr uint8_t kBought = 1;
    constexpr uint8_t kSold = 2;

    // Poses as a deal: a purchase showing the remaining stack, or a sale naming just id and slot
    // once the last piece is gone.
    Body deal = Body(kNpcShop).U8(item.count > 0 ? kBought : kSold).U16(kDone);
    if (item.count > 0)
        PutItem(deal, slot, item);
    else
        deal.I32(item.id).U16(slot);
    visit.Send(deal.I64(visit.character.money).U32(visit.character.huntingSeconds));
}

void TurnHourglass(Visit& visit, uint16_t slot)
{
    visit.character.huntingSeconds += kHourglassSeconds;
    // A copy, as UseUp may erase the item. Its count is lowered here to match what UseUp leaves
    // behind.
    Item after = visit.character.items.at(slot);
    --after.count;
    UseUp(visit, slot);
    TellHuntingTime(visit, slot, after);
}

// A travel book keeps a zone and two coordinates of each place.
uint8_t* SavedPlace(Item& book, uint8_t number)
{
    // One byte for the zone and two for each coordinate.
    constexpr size_t kSize = 5;
    // Place 0 takes bytes 0 to 4 and place 3 takes 15 to 19, so place 3 needs at least 20 bytes of
    // options.
    if (kSize * (number + 1U) > book.options.size())
        throw Fault("the item keeps no such place");
    return book.options.data() + kSize * number;
}

void Use(Visit& visit, uint16_t slot, const Item& item, bool off)
{
    Character& me = visit.character;
    switch (const ItemKind kind = KindOf(item.id))
    {
    case kGearChange:
    case kTravelBook:
    case kCoupon:
    case kExchangeSlip:
    case kEventLetter:
    // These are not used up. The slot is kept in the scene, and the reply repeats the item with
    // its count unchanged.
    case kRecipe: visit.scene.openedSlot = slot; return Reply(visit, slot, item);

    case kPotion:
    case kFood:
        // Comes before UseUp, so that a potion which would not help is refused and kept.
        Restore(me, Items().Number(item.id, "stats.opt66"), Items().Number(item.id, "stats.opt67"));
        return UseUp(visit, slot);
    case kHealthBottle:
    case kHealthGourd: return Draw(visit, slot, true, false);
    case kManaBottle:
    case kManaGourd: return Draw(visit, slot, false, true);
    case kTwinGourd: return Draw(visit, slot, true, true);
    case kPetGourd:
    case kPetFood: return FeedPet(visit, slot, kMeal);
    case kCalmingTea: me.CoolDown(); return UseUp(visit, slot);
    case kHuntingTime: return TurnHourglass(visit, slot);
    case kTonic: return DrinkTonic(visit, slot);
    case kTimedCharm:
    case kFortuneCharm:
    case kBonusCoupon:
    case kLuckyCoupon:
    case kSetCharm: return Switch(visit, slot, off);

    case kReturnScroll: UseUp(visit, slot); return SendHome(visit);
    case kStorehouseKey: Reply(visit, slot, item); return OpenSecondBag(visit, slot);
    case kStorehouseTicket: return Extend(visit, slot, me.storehouseExtended);
    case kBagExtension: return Extend(visit, slot, me.secondTabOpen);
    case kTechniqueBook:
    // If learning throws, the book has not been spent yet.
    case kArtScroll: Learn(visit, item.id); return UseUp(visit, slot);
    case kCharm: return CarryCharm(visit, slot);
    case kMasterToken: UseUp(visit, slot); return GrantDisciple(visit);
    case kFeather: throw Refusal(kOnlyForFallen);
    default: throw Refusal(kNoUseAlone);
    }
}

}  // namespace

void UseItem(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    const bool off = in.U8() != 0;
    // A copy on purpose: Use passes it on while UseUp may erase the original.
    const Item item = ItemAt(visit, slot, id);
    if (visit.IsDead())
        throw Refusal(kNotWhileDead);
    Use(visit, slot, item, off);
    SendVitals(visit);
}

// Every jar holds a bottle of wine and a little experience.
void OpenJar(Visit& visit, Fields& in)
{
    constexpr int64_t kPrice = 500;
    constexpr int64_t kExperience = 40;

    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    in.U8();
    ItemAt(visit, slot, id);
    // Chosen while the jar still lies in its slot, so the place it may leave does not count as
    // free. OpenChest keeps the same order.
    const uint16_t free = FreeSlotOf(visit.character);
    Pay(visit, kPrice);
    Take(visit, slot);
    const Item prize = visit.character.items[free] = {kRiceWine};
    Body reply = ReplyTo(in);
    // The experience is told of by itself.
    PutItem(reply, free, prize).U32(0).I64(0).I64(visit.character.money);
    visit.Send(reply.I32(0).I32(0));
    GainExperience(visit, kExperience);
}

void OpenChest(Visit& visit, Fields& in)
{
    const int32_t id = in.I32();
    const uint16_t slot = in.U16();
    ItemAt(visit, slot, id);
    const uint16_t place = FreeSlotOf(visit.character);
    Take(visit, slot);
    Body reply = ReplyTo(in);
    visit.Send(PutItem(reply, place, visit.character.items[place] = {kPearl}));
}

void FillBottle(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    int32_t added = 0;
    for (int count = in.U8(); count > 0; --count)
    {
        const uint16_t filler = in.U16();
        // Copied, because the whole stack is taken below while its id and count are still needed.
        const Item held = ItemIn(visit, filler);
        const int32_t health = Items().Number(held.id, "stats.opt66");
        // Health counts if there is any, otherwise mana. Five potions of 30 health add 150.
        added += held.count * (health > 0 ? health : Items().Number(held.id, "stats.opt67"));
        Take(visit, filler, held.count);
    }

    // Looked up after the fillers are gone, so that no reference is held while Take changes the
    // items.
    Item& bottle = ItemIn(visit, slot);
    // What exceeds the bottle's size is lost: 900 and 300 more in a bottle of 1000 leave 1000.
    SetCharge(bottle, std::min(ChargeOf(bottle) + added, Items().Number(bottle.id, "baseValue")));
    ShowSlot(visit, slot);
    visit.Send(ReplyTo(in));
}

// The fee is the one that the client names. Everything turns out to be flawless.
void Appraise(Visit& visit, Fields& in)
{
    constexpr int64_t kFeePerLevel = 5000;
    constexpr size_t kStateByte = 25;
    constexpr uint8_t kAppraised = 2;
    constexpr uint8_t kFlawless = 1;

    const uint16_t slot = in.U16();
    Item& item = ItemIn(visit, slot);
    // An item of level 20 costs 100000. Paid before the item is marked, so whoever cannot pay gets
    // no appraisal.
    Pay(visit, kFeePerLevel * Items().Number(item.id, "levelReq"));
    // This and the next byte are written by fixed position, so the options need at least 27 bytes.
    item.options[kStateByte] = kAppraised;
    item.options[kStateByte + 1] = kFlawless;
    ShowSlot(visit, slot);
    Tell(visit, "It is flawless. Rest the pointer on it to see what it is worth.");
}

void SavePlace(Visit& visit, Fields& in)
{
    const uint8_t number = in.U8();
    const uint16_t slot = in.U16();
    const Character& me = visit.character;
    // Fractions are cut off, 117.8 becoming 117, so the way back leads to a whole coordinate.
    // Values must lie between 0 and 65535.
    const std::array<uint16_t, 2> point{static_cast<uint16_t>(me.place.x), static_cast<uint16_t>(me.place.z)};
    uint8_t* const saved = SavedPlace(ItemIn(visit, slot), number);
    *saved = me.zone;
    // Copied bytewise, because the coordinates start at an odd offset behind the zone.
    // ReturnToPlace reads them the same way.
    std::memcpy(saved + 1, point.data(), sizeof(point));
    ShowSlot(visit, slot);
    visit.Send(ReplyTo(in));
}

void ReturnToPlace(Visit& visit, Fields& in)
{
    const uint8_t number = in.U8();
    const uint8_t* const saved = SavedPlace(ItemIn(visit, in.U16()), number);
    const uint8_t zone = *saved;
    // Zone 0 marks a place that has not been filled.
    if (zone == 0)
        throw Fault("no place has been saved there");
    std::array<uint16_t, 2> point{};
    std::memcpy(point.data(), saved + 1, sizeof(point));
    const Place place{static_cast<float>(point[0]), static_cast<float>(point[1])};
    visit.Send(ReplyTo(in));
    GoTo(visit, zone, place);
}

// Tells of both expansions each time, so it serves after either has changed. A closed one goes out
// with an empty text.
void ShowExtensions(Visit& visit)
{
    constexpr std::string_view kUntil = "30 days";
    const auto show = [&](Expansion kind, bool open) {
        visit.Send(Body(kExpansion).U8(kind).U8(open).FixedText(open ? kUntil : "", kTextSize));
    };
    show(kStorehouseSpace, visit.character.storehouseExtended);
    show(kSecondTab, visit.character.secondTabOpen);
}

}  // namespace stand_in
