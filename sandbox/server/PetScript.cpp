// The character's pet, and the bar from which it takes orders.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kCall = 1,
    kPutAway = 2,
    kOrder = 5,
    kBar = 7,
};

constexpr uint8_t kOneRow = 0;

Body Done(Sub sub)
{
    return Body(kPetButtons).U8(sub).U16(kDone);
}

void PutAway(Visit& visit)
{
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
    visit.Send(Done(kOrder).U8(group).U8(in.U8()));
}

}  // namespace

void ShowPet(Visit& visit)
{
    Character& owner = visit.character;
    const auto entry = owner.items.find(Character::kPetSlot);
    if (entry == owner.items.end())
        return PutAway(visit);

    // A new pet comes healthy, fed and fond of its owner.
    Item& item = entry->second;
    if (item.options == Item{}.options)
    {
        item = {item.id, kTameFox.count, item.state, kTameFox.options, item.look};
        ShowSlot(visit, Character::kPetSlot);
    }
    const Figure pet{Figure::Kind::Pet, item.id, {owner.place.x + 1, owner.place.z}, kPetLevel, owner.name};
    visit.Send(Appearance(visit.PetSid(), pet, owner.zone));
    visit.Send(Done(kCall).U8(0));
    if (item.id == sample_item::kFox)
        visit.Send(Done(kBar).U8(kOneRow));
}

Script PetScript()
{
    return {.answers = {{kPetButtons, OnPetButtons}}};
}

}  // namespace stand_in
