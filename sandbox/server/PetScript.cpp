// The character's pet, and the bar from which it takes orders.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Shows the character's pet, puts it away, confirms its orders and makes it hungry over time. The
// pet is the item in Character::kPetSlot: its count holds the food, and its options hold the mana
// and the name. ShowPet turns that item into a figure for the client, and petIsAway records
// whether it is out. Arrive starts a timer that GetHungry then keeps going by itself.
enum Sub : uint8_t
{
    kCall = 1,
    kPutAway = 2,
    kOrder = 5,
    kBar = 7,
    kFigures = 8,
};

constexpr uint8_t kOneRow = 0;
constexpr double kSecondsOfBite = 60;
constexpr uint32_t kDefence = 12;
constexpr uint32_t kSkillDefence = 6;

Body Done(Sub sub)
{
    return Body(kPetButtons).U8(sub).U16(kDone);
}

// Mana grows in a straight line from the pet's base level. A pet that starts 10 levels below
// kPetLevel with 100 mana and 5 per level has 100 + 10 * 5 = 150.
int32_t MaxMana(int32_t petId)
{
    static const SampleTable pets("tb_PetTable");
    const int32_t levelsGrown = kPetLevel - pets.Number(petId, "petBaseLevel");
    return pets.Number(petId, "gauges1.base") + levelsGrown * pets.Number(petId, "gauges1.perLevel");
}

void PutAway(Visit& visit)
{
    visit.character.petIsAway = true;
    visit.Send(Disappearance(visit.PetSid()));
    visit.Send(Done(kPutAway));
}

void OnPetButtons(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub == kCall)
        return ShowPet(visit);
    if (sub == kPutAway)
        return PutAway(visit);
    if (sub != kOrder)
        throw Fault("no script knows it");

    const uint8_t group = in.U8();
    // An order is merely confirmed with its group and number; nothing about the pet changes here.
    visit.Send(Done(kOrder).U8(group).U8(in.U8()));
}

// Nothing, unless its owner has named it.
std::string PetNameIn(const Item& pet)
{
    // The options must reach at least to kFirstPetNameByte. The name ends at the first zero byte,
    // or with the options if there is none.
    const std::string name(pet.options.begin() + kFirstPetNameByte, pet.options.end());
    return name.substr(0, name.find('\0'));
}

// The first byte of a pet's count is its food.
void GetHungry(Visit& visit)
{
    constexpr uint16_t kBite = 2;
    const auto pet = visit.character.items.find(Character::kPetSlot);
    // Less than a whole bite is left alone, as the subtraction would borrow from the upper byte:
    // 0x0301 - 2 is 0x02FF, which reads as 255 food.
    if (pet != visit.character.items.end() && (pet->second.count & 0xFF) >= kBite)
    {
        pet->second.count -= kBite;
        ShowSlot(visit, Character::kPetSlot);
    }
    // Set again even when there was no pet or no food, so a pet that is put in the slot later gets
    // hungry too.
    visit.After(kSecondsOfBite, GetHungry);
}

void Arrive(Visit& visit)
{
    visit.After(kSecondsOfBite, GetHungry);
}

}  // namespace

void ShowPet(Visit& visit)
{
    Character& owner = visit.character;
    const auto entry = owner.items.find(Character::kPetSlot);
    // An empty slot is answered like a request to put the pet away, so the client drops a figure
    // it may still show.
    if (entry == owner.items.end())
        return PutAway(visit);

    const Item& item = entry->second;
    // Owner and pet share one text with a bar between them; the part after the bar is empty for a
    // pet without a name.
    const std::string names = owner.name + "|" + PetNameIn(item);
    Figure pet{Figure::Kind::Pet, item.id, {owner.place.x + 1, owner.place.z}, kPetLevel, names};
    pet.maxMp = MaxMana(item.id);
    // The stored mana is capped, so the gauge cannot show more than its maximum.
    pet.mp = std::min<int32_t>(item.options[2], pet.maxMp);
    owner.petIsAway = false;
    visit.Send(Appearance(visit.PetSid(), pet, owner.zone));
    visit.Send(Done(kCall).U8(0));
    visit.Send(Done(kFigures)
                   .U16(static_cast<uint16_t>(pet.MaxHp()))
                   .U16(kPetDamage)
                   .U16(kPetDamage)
                   .U32(kDefence)
                   .U32(kSkillDefence));
    if (item.id == sample_item::kFox)
        visit.Send(Done(kBar).U8(kOneRow));
}

Script PetScript()
{
    return {.answers = {{kPetButtons, OnPetButtons}}, .arrive = Arrive};
}

}  // namespace stand_in
