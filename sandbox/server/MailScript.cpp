// Letters. Whoever gets one answers, and sends back what came with it. Only own characters keep it.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Keeps each character's letters and lets them be listed, read, written, emptied and deleted.
// Before a letter is sent, attaching and detaching collect slots in visit.scene.attachedSlots;
// Send then takes the items out of them. A letter to a character of the same account goes to that
// one, and any other comes back as an answer with the same money and items. Ring runs on arrival
// and tells of unread letters. The event's letter is separate and is not stored among them.
enum Sub : uint8_t
{
    kList = 1,
    kRead = 2,
    kSend = 3,
    kDelete = 4,
    kItemsTaken = 5,
    kAttach = 6,
    kDetach = 7,
    kNewLetter = 8,
    kMoneyTaken = 9,
    kReturn = 16,
    kStopWriting = 17,
    kTakeAll = 21,
};

enum EventSub : uint8_t
{
    kEventArrived = 2,
    kEventGone = 3,
};

constexpr int64_t kPostage = 1000;
// In minutes, 10080. List sends it for each letter, whatever its age.
constexpr int32_t kWeek = 7 * 24 * 60;
constexpr int32_t kFeastLetter = 1;

Body Reply(Sub sub, uint16_t result = kDone)
{
    return Body(kMail).U8(sub).U16(result);
}

// The iterator holds until the letters change, so callers read what they need before they erase.
std::vector<Letter>::iterator Find(Visit& visit, int32_t id)
{
    std::vector<Letter>& letters = visit.character.letters;
    const auto letter = std::ranges::find(letters, id, &Letter::id);
    if (letter == letters.end())
        throw Fault("there is no such letter");
    return letter;
}

void List(Visit& visit)
{
    const std::vector<Letter>& letters = visit.character.letters;
    Body body = Reply(kList).U16(static_cast<uint16_t>(letters.size()));
    for (const Letter& letter : letters)
    {
        body.LongText(letter.title).LongText(letter.sender).I32(letter.id);
        body.U8(letter.money != 0 || !letter.items.empty()).I32(kWeek).U8(letter.read).U8(0);
    }
    visit.Send(body);
}

void Read(Visit& visit, Letter& letter)
{
    // Ring looks at this mark to decide whether to announce letters.
    letter.read = true;
    Body body = Reply(kRead);
    body.LongText(letter.title).LongText(letter.text).I64(letter.money).U8(0);
    body.LongText(letter.sender).U16(static_cast<uint16_t>(letter.items.size()));
    int32_t key = 0;
    // The items are numbered from 1 in the order they lie in the letter.
    for (const Item& item : letter.items)
        body.U8(0).I32(item.id).I64(0).U16(item.count).U8(0).Append(item.options).I32(0).I32(++key);
    visit.Send(body);
}

void Send(Visit& visit, Fields& in)
{
    const std::string title = in.LongText();
    const std::string text = in.LongText();
    const int64_t money = in.I64();
    const std::string recipient = in.LongText();
    // A copy, because the scene's list is cleared before the slots are gone through.
    const std::vector<uint16_t> slots = visit.scene.attachedSlots;
    // Each attached item costs one postage, and a letter without any still costs one: 1000 for
    // none, 3000 for three.
    const auto postage = kPostage * static_cast<int64_t>(std::max<size_t>(slots.size(), 1));
    // Pay with a negative sum hands money out, as TakeAll uses it, so this must be caught first.
    if (money < 0)
        throw Fault("less than nothing is sent");
    Pay(visit, money + postage);
    visit.scene.attachedSlots.clear();

    Letter letter{.sender = visit.character.name, .title = title, .text = text, .money = money};
    for (const uint16_t slot : slots)
    {
        // Copied into the letter before Take removes the whole stack from the slot.
        letter.items.push_back(visit.character.items.at(slot));
        Take(visit, slot, letter.items.back().count);
    }
    visit.Send(Reply(kSend));

    Character* reader = visit.server.account.Find(recipient);
    if (!reader)
    {
        // Nobody on the account has that name, so the same letter goes back to its writer with
        // sender, title and text exchanged.
        reader = &visit.character;
        letter.sender = recipient;
        letter.title = "Thank you";
        letter.text = "Your letter \"" + title + "\" made my day.";
    }
    // Letters are appended, so the last one has the highest id: after 1 and 4 comes 5. Once the
    // last is deleted, its id is given out again.
    letter.id = reader->letters.empty() ? 1 : reader->letters.back().id + 1;
    reader->letters.push_back(std::move(letter));
    // Another character is not told now; Ring does it when that one arrives.
    if (reader == &visit.character)
        visit.Send(Reply(kNewLetter));
}

void Delete(Visit& visit, Fields& in)
{
    const uint8_t count = in.U8();
    Body body = Reply(kDelete).U8(count);
    for (int left = count; left > 0; --left)
    {
        const auto letter = Find(visit, in.I32());
        // The id is written before the erase, which ends the iterator's life.
        body.U16(kDone).I32(letter->id);
        visit.character.letters.erase(letter);
    }
    visit.Send(body);
}

void TakeAll(Visit& visit, Fields& in)
{
    const auto letter = Find(visit, in.I32());
    // Skips the client's list of two numbers per item, 24 bytes for three, since everything in the
    // letter is taken anyway.
    in.Take(in.U8() * 2 * sizeof(int32_t));
    // Empties the letter first and then goes through what it held, so asking again gives nothing
    // twice.
    for (const Item& item : std::exchange(letter->items, {}))
        Give(visit, item);
    visit.Send(Reply(kItemsTaken));
    if (letter->money == 0)
        return;
    // Paying a negative sum credits the money. The exchange sets the letter's own to 0 in the same
    // step.
    Pay(visit, -std::exchange(letter->money, 0));
    visit.Send(Reply(kMoneyTaken));
}

void OnMail(Visit& visit, Fields& in)
{
    std::vector<uint16_t>& attached = visit.scene.attachedSlots;
    switch (const uint8_t sub = in.U8(); sub)
    {
    case kList: return List(visit);
    case kRead: return Read(visit, *Find(visit, in.I32()));
    case kSend: return Send(visit, in);
    case kDelete: return Delete(visit, in);
    case kAttach:
    case kDetach:
    {
        const uint16_t slot = in.U16();
        ItemAt(visit, slot, in.I32());
        // Removing the slot first means that attaching twice leaves it in the list once. Send
        // relies on this: a slot listed twice would be charged twice and be empty the second time.
        std::erase(attached, slot);
        if (sub == kAttach)
            attached.push_back(slot);
        return visit.Send(Reply(static_cast<Sub>(sub)));
    }
    case kReturn:
    {
        const auto letter = Find(visit, in.I32());
        visit.Send(Reply(kReturn).I32(letter->id));
        visit.character.letters.erase(letter);
        return;
    }
    // The attached items never left their slots, so forgetting the list is enough; no reply is
    // sent.
    case kStopWriting: attached.clear(); return;
    case kTakeAll: return TakeAll(visit, in);
    default: return Unscripted(visit, in);
    }
}

void OnEventMail(Visit& visit, Fields& in)
{
    // The id is read only if the sub-command fits, as the second test is skipped otherwise.
    if (in.U8() != kEventGone || in.I32() != kFeastLetter)
        throw Fault("there is no such letter from an event");
    Give(visit, {sample_item::kPotion, 5});
    visit.Send(Body(kEventMail).U8(kEventGone).I32(kFeastLetter));
}

void Ring(Visit& visit)
{
    // An empty list counts as all read, so nothing is sent then.
    if (!std::ranges::all_of(visit.character.letters, &Letter::read))
        visit.Send(Reply(kNewLetter));
}

void SendFeastLetter(Visit& visit)
{
    Body body = Body(kEventMail).U8(kEventArrived).I32(kFeastLetter).I32(sample_item::kPotion);
    visit.Send(body.Text("Potions for the feast").U16(2026).U16(12).U16(26).U16(9).U16(5));
}

}  // namespace

Script MailScript()
{
    return {.answers = {{kMail, OnMail}, {kEventMail, OnEventMail}},
            .pushes = {{"letter", SendFeastLetter}},
            .arrive = Ring};
}

}  // namespace stand_in
