// Exchanges between players. Sora gives potions for whatever she gets, and nothing for nothing.

#include "sandbox/server/Records.h"
#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Plays both sides of an exchange with Sora. Open empties the old offer and shows her gift; Offer,
// TakeBack and OfferMoney then only note in the scene what the character puts up, while the bag
// and the purse stay as they are. Lock leads to the last question, and Complete is where goods and
// money change hands. Value 2 is an answer from the client and an opening from the server.
enum Sub : uint8_t
{
    kInvite = 1,
    kAnswer = 2,
    kOpen = 2,
    kCancel = 3,
    kOffer = 4,
    kMoney = 6,
    kTakeBack = 8,
    kLock = 9,
    kComplete = 16,
    kConfirm = 19,
};

constexpr Item kGift{sample_item::kPotion, 3};

Body Reply(Sub sub, uint16_t result = kDone)
{
    return Body(kExchange).U8(sub).U16(result);
}

void Open(Visit& visit)
{
    visit.scene.offeredSlots.clear();
    visit.scene.offeredMoney = 0;
    visit.Send(Reply(kOpen));
    Body offer = Reply(kOffer).U16(Scene::kSora).U8(0);
    visit.Send(PutItem(offer, 0, kGift));
}

void Offer(Visit& visit, Fields& in)
{
    const uint16_t slot = in.U16();
    in.U16();  // the count: it is always all of them
    const auto cell = static_cast<uint8_t>(in.U16());
    const Item& item = ItemIn(visit, slot);
    // Kept by cell, so a second offer in the same cell replaces the first, and TakeBack needs
    // nothing but the cell.
    visit.scene.offeredSlots[cell] = slot;
    Body reply = Reply(kOffer).U16(visit.Sid()).U8(cell);
    visit.Send(PutItem(reply, slot, item));
}

void TakeBack(Visit& visit, Fields& in)
{
    in.Take(2 + 2);  // the slot and the count
    const auto cell = static_cast<uint8_t>(in.U16());
    visit.scene.offeredSlots.erase(cell);
    visit.Send(Reply(kTakeBack).U16(visit.Sid()).U8(cell));
}

void OfferMoney(Visit& visit, int64_t amount)
{
    // All the money may be offered, but not more. A refused amount is answered with 0 and leaves
    // the earlier offer in the scene.
    if (amount < 0 || amount > visit.character.money)
        return visit.Send(Reply(kMoney, kTooDear).U16(visit.Sid()).I64(0));
    visit.scene.offeredMoney = amount;
    visit.Send(Reply(kMoney).U16(visit.Sid()).I64(amount));
}

// Sora does as the character does, and then both are asked once more.
void Lock(Visit& visit, uint8_t locked)
{
    // An empty offer ends the exchange here, before any question is asked. Unlocking passes by
    // this check and is shown for both sides, without a question.
    if (locked && visit.scene.offeredSlots.empty() && visit.scene.offeredMoney == 0)
        return visit.Send(Reply(kCancel));
    for (const uint16_t sid : {visit.Sid(), Scene::kSora})
        visit.Send(Reply(kLock).U16(sid).U8(locked));
    if (locked)
        visit.Send(Reply(kConfirm).U16(0).I64(0).U8(0));
}

void Complete(Visit& visit)
{
    Character& me = visit.character;
    for (const auto& [cell, slot] : visit.scene.offeredSlots)
        me.items.erase(slot);
    visit.scene.offeredSlots.clear();
    // Set to zero as it is paid, so that the same offer is not paid twice.
    me.money -= std::exchange(visit.scene.offeredMoney, 0);

    // Searched for after the offered items are gone, so that even a full bag has room for the gift
    // in a slot just given away. If only money was offered and the bag is full, the reply carries
    // a 0 and no item.
    const std::optional<uint16_t> slot = FindFreeSlot(me);
    Body reply = Reply(kComplete).I64(me.money).U8(slot.has_value());
    if (slot)
        PutItem(reply, *slot, me.items[*slot] = kGift);
    visit.Send(reply);
}

void OnExchange(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kInvite: return in.U16() == Scene::kSora ? Open(visit) : visit.Send(Reply(kOpen, kBusy));
    case kAnswer:
    {
        const bool accepted = in.U8() != 0;
        in.U16();  // who has asked
        return accepted ? Open(visit) : void();
    }
    case kCancel:
        in.TakeRest();  // whose question has run out, if that is why
        return visit.Send(Reply(kCancel));
    case kOffer: return Offer(visit, in);
    case kMoney: return OfferMoney(visit, in.I64());
    case kTakeBack: return TakeBack(visit, in);
    case kLock: return Lock(visit, in.U8());
    case kConfirm: return Complete(visit);
    default: return Unscripted(visit, in);
    }
}

void Invite(Visit& visit)
{
    visit.Send(Reply(kInvite).U16(Scene::kSora));
}

// Whoever is looked at wears the same.
void OnOtherItems(Visit& visit, Fields& in)
{
    constexpr uint8_t kView = 1;
    constexpr uint16_t kClothesSlot = 2;

    // The rest is dropped unread, since the reply is the same whoever is looked at. Other requests
    // of this kind get no reply.
    const bool views = in.U8() == kView;
    in.TakeRest();
    if (!views)
        return;
    Body body = Body(kOtherItems).U8(kView).U16(kDone).U8(2);
    PutItem(body, kClothesSlot, {sample_item::kJerkin});
    PutItem(body, Character::kWeaponSlot, {sample_item::kSword});
    visit.Send(body);
}

}  // namespace

Script ExchangeScript()
{
    return {.answers = {{kExchange, OnExchange}, {kOtherItems, OnOtherItems}},
            .invitations = {{"trade", Invite}}};
}

}  // namespace stand_in
