// What changes an item into another, its look, or a name.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Alters an item's kind, look or appraisal, or a name, and tells the client of the result. Items
// are changed in place through the reference that ItemIn gives, and what is used up goes through
// Take. OnLookChange and OnCharmOfChange are not in the table of answers but can be called from
// outside.
constexpr int32_t kSabre = 1002;

// Swords become sabres and back, and everything else stays what it is.
void ChangeInto(Visit& visit, Command command, Fields& in)
{
    constexpr uint8_t kChanged = 2;

    in.U8();  // there is only one sub-command
    const uint16_t slot = in.U16();
    Item& item = ItemIn(visit, slot);
    // The sum of both ids less the present one is the other id: 1002 gives kSword, and kSword
    // gives 1002.
    if (item.id == sample_item::kSword || item.id == kSabre)
        item.id = sample_item::kSword + kSabre - item.id;
    // The exchange clears openedSlot as it reads it, so one slip is taken for one change at most.
    // Without a slip the change goes on all the same.
    if (const auto slip = std::exchange(visit.scene.openedSlot, std::nullopt))
        Take(visit, *slip);
    Body reply = Body(command).U8(kChanged).U16(kDone);
    visit.Send(PutItem(reply, slot, item));
}

// A handler in the table gets no command, so the template argument carries it to the reply.
template <Command Sent>
void OnChange(Visit& visit, Fields& in)
{
    ChangeInto(visit, Sent, in);
}

void OnRename(Visit& visit, Fields& in)
{
    enum Sub : uint8_t
    {
        kCharacterName = 1,
        kGuildName = 2,
    };

    const uint8_t sub = in.U8();
    const std::string name = in.Text();
    const int32_t scroll = in.I32();
    Body reply = ReplyTo(in);
    if (sub != kCharacterName && sub != kGuildName)
        return visit.Send(reply);

    Character& me = visit.character;
    const auto used =
        std::ranges::find_if(me.items, [=](const auto& entry) { return entry.second.id == scroll; });
    // This also makes sure that me.guild holds a guild before it is read below.
    if (used == me.items.end() || (sub == kGuildName && !me.guild))
        throw Fault("there is nothing to rename, or nothing to do it with");
    Take(visit, used->first);
    std::string& old = sub == kGuildName ? me.guild->name : me.name;
    // The reply is built first because old refers to the stored name; assigned earlier, the new
    // name would be sent twice.
    visit.Send(reply.I32(sub == kGuildName ? me.guild->id : me.id).Text(old).Text(name));
    old = name;
}

// The name stands in the pet's own item.
void OnPetRename(Visit& visit, Fields& in)
{
    in.U8();  // there is only one sub-command
    in.I32();
    const uint16_t tag = in.U16();
    std::string name = in.Text();
    Item& pet = ItemIn(visit, Character::kPetSlot);
    // The name fills the options up to their end. A shorter one is padded with zero bytes, which
    // wipe what the former name left, and a longer one is cut so that the copy stays inside.
    name.resize(pet.options.size() - kFirstPetNameByte);
    std::ranges::copy(name, pet.options.begin() + kFirstPetNameByte);
    ShowSlot(visit, Character::kPetSlot);
    if (!visit.character.petIsAway)
        ShowPet(visit);
    Take(visit, tag);
    visit.Send(ReplyTo(in));
}

}  // namespace

void OnLookChange(Visit& visit, uint8_t sub, Fields& in)
{
    constexpr uint8_t kTakeLook = 34;
    constexpr int64_t kRestoringCost = 5'000'000;

    const uint16_t slot = in.U16();
    Item& item = ItemIn(visit, slot);
    if (sub == kTakeLook)
    {
        const uint16_t other = in.U16();
        item.look = ItemIn(visit, other).id;
        Take(visit, other);
        Take(visit, in.U16());
    }
    else
    {
        // The client only says that the item keeps its look, not why.
        if (visit.character.money < kRestoringCost)
            Tell(visit, "You cannot pay for that.");
        Pay(visit, kRestoringCost);
        item.look = 0;
    }
    ShowSlot(visit, slot);
    visit.Send(ReplyTo(in));
}

// The appraisal is made anew.
void OnCharmOfChange(Visit& visit, Fields& in)
{
    constexpr size_t kAppraisal = 26;

    const uint16_t slot = in.U16();
    const uint16_t charm = in.U16();
    uint8_t& appraisal = ItemIn(visit, slot).options[kAppraisal];
    // Swaps 1 and 2: 3 - 1 = 2, and 3 - 2 = 1.
    appraisal = static_cast<uint8_t>(3 - appraisal);
    ShowSlot(visit, slot);
    Take(visit, charm);
}

Script ChangeScript()
{
    return {.answers = {{kItemChange, OnChange<kItemChange>},
                        {kSecondItemChange, OnChange<kSecondItemChange>},
                        {kRename, OnRename},
                        {kPetRename, OnPetRename}}};
}

}  // namespace stand_in
