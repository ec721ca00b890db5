// A game server's front door: the key words, and the list from which a character is made, deleted or chosen.

#include "sandbox/server/Handlers.h"
#include "sandbox/server/SampleAccount.h"
#include "sandbox/server/Script.h"

#include <algorithm>
#include <cmath>

namespace stand_in
{
namespace
{

// Answers what a client asks before it is in the world: it names its account and receives the key
// words, then lists, makes, deletes or chooses characters. OnCharacter reads the sub-command and
// hands the rest of the fields on. Functions that return a Result get their reply from its lambda,
// while the others send their own. A request that breaks the protocol ends in a Fault, and one
// that merely cannot be granted in a Result. The session remembers the account and the chosen
// character between requests.
enum Sub : uint8_t
{
    kEnterServer = 0x01,
    kList = 0x02,
    kCreate = 0x03,
    kSelect = 0x05,
    kComeOver = 0x07,
    kFaction = 0xA6,
    kDelete = 0xB2,
    kCancelDeletion = 0xB3,
    kWarp = 0xB9,
};

// Ids of the client's message table.
enum Result : uint16_t
{
    kSuccess = 10,
    kBadName = 6011,
    kNameTaken = 6012,
    kListFull = 6013,
    kNoFaction = 6014,
    kNoSuchCharacter = 6015,
};

constexpr int32_t kClientVersion = 100157;
constexpr size_t kLongestName = 20;
constexpr uint16_t kWornSlotCount = 11;
constexpr double kDeletionSeconds = 2 * 60 * 60;

bool IsFaction(uint8_t value)
{
    return value == 1 || value == 2;
}

void CheckVersion(Fields& in)
{
    if (in.I32() != kClientVersion)
        throw Fault("the client's version is wrong");
}

void EnterServer(Session& session, Fields& in)
{
    const std::string account = in.Text();
    if (account != sample::kAccount)
        throw Fault("the account is unknown");
    in.Text();
    CheckVersion(in);

    const KeyWords key = KeyWordsOf(session.GetRole());
    // The account is noted only after both checks, because OnCharacter takes a filled one as leave
    // to go on.
    session.account = account;
    session.Send(Body(kCharacter).U8(kEnterServer).I32(kClientVersion).U32(key.first).U32(key.second));
    // The client learns the key words from the reply, so the session takes them up only after it
    // has been sent.
    session.SetKey(key);
}

// From the other game server, with a character that is in the world already.
void ComeOver(Server& server, Session& session, Fields& in)
{
    session.account = in.Text();
    if (session.account != sample::kAccount || in.Text() != "0")
        throw Fault("the account is unknown");
    session.characterId = in.I32();

    // The visit is made from the session, so the character's id has to be set before this.
    const Visit visit(server, session);
    const KeyWords key = KeyWordsOf(session.GetRole());
    Body reply = Body(kCharacter).U8(kComeOver).U16(kSuccess).U8(visit.character.zone);
    session.Send(PutPlace(reply, visit.character.place).U16(visit.Sid()).U32(key.first).U32(key.second));
    session.SetKey(key);
}

void WriteListed(Body& list, uint8_t slot, const Character& character, double now)
{
    // Without a deletion time value_or yields now, and 0 is sent. Rounding up turns 7199.2 seconds
    // into 7200, and keeps the last fraction of a second from looking like no deletion at all.
    const double secondsLeft = std::ceil(character.deletionTime.value_or(now) - now);
    list.U8(slot).I32(character.id).Text(character.name).U8(character.classCode).U8(character.job);
    list.I32(character.level).U8(character.zone).U8(character.weaponSlot);
    list.I8(character.scaleStep).I32(character.headId).I32(character.faceId);
    list.I32(static_cast<int32_t>(secondsLeft));

    // An empty place is sent as item 0 with count 0, so the block has 11 entries for every
    // character.
    for (uint16_t place = 0; place < kWornSlotCount; ++place)
    {
        const auto worn = character.items.find(place);
        const Item item = worn == character.items.end() ? Item{0, 0} : worn->second;
        list.Put(ListedItem{.id = item.id, .count = item.count, .slot = place});
    }

    constexpr int32_t kHouse = 0, kOtherShape = 0;
    constexpr uint8_t kTaxDue = 0;
    constexpr uint16_t kUnused = 0;
    list.I32(kHouse).U8(kTaxDue).I32(kOtherShape).U16(kUnused);
}

void List(Server& server, Session& session, Fields& in)
{
    in.U8();
    CheckVersion(in);

    Account& account = server.account;
    // Deletion is carried out here, when the list is asked for. It has to come before the count is
    // written, or the count would include characters that are gone.
    std::erase_if(account.characters, [&](const auto& entry) {
        return entry.second.deletionTime && *entry.second.deletionTime <= server.Now();
    });

    Body list = Body(kCharacter).U8(kList).U16(kSuccess);
    list.U8(account.faction != 0).U8(account.faction).U8(account.characters.size());
    for (const auto& [slot, character] : account.characters)
        WriteListed(list, slot, character, server.Now());

    // Whoever is back at the list has no character chosen.
    session.characterId = 0;
    session.Send(list);
    server.Note(session.account + " sees the character list");
}

// Reads the whole form before it judges it, then checks the name's length, whether the name is
// taken, the faction and the room in the list, in that order. The first check that fails decides
// the answer.
Result Create(Account& account, Fields& in)
{
    in.U8();
    const std::string name = in.Text();
    Character character = Newcomer(in.U8());
    character.name = name;
    // The form has a faction only while the account has none. Reading one in the other case would
    // shift the scale and the two ids behind it.
    const uint8_t faction = account.faction != 0 ? account.faction : in.U8();
    character.scaleStep = in.I8();
    character.headId = in.I32();
    character.faceId = in.I32();

    if (character.name.empty() || character.name.size() > kLongestName)
        return kBadName;
    if (account.Find(character.name))
        return kNameTaken;
    if (!IsFaction(faction))
        return kNoFaction;

    if (!account.Add(std::move(character)))
        return kListFull;
    // Set only after Add has succeeded, so a refused character does not bind the account to a
    // faction.
    account.faction = faction;
    return kSuccess;
}

// A character that waits for its deletion cannot be chosen until CancelDeletion clears the time. A
// wrong ticket ends in a Fault before the character is even looked at.
Result Select(Server& server, Session& session, Fields& in)
{
    const Character* character = server.account.Find(in.I32());
    CheckTicket(in);
    if (!character || character->deletionTime)
        return kNoSuchCharacter;

    session.characterId = character->id;
    server.Note(character->name + " has been chosen");
    return kSuccess;
}

void ChooseFaction(Account& account, Session& session, Fields& in)
{
    const uint8_t faction = in.U8();
    if (!IsFaction(faction))
        throw Fault("there is no such faction");
    // The first choice stands: an account of faction 1 that asks for 2 keeps 1, and the reply
    // names the one that holds.
    if (account.faction == 0)
        account.faction = faction;
    session.Send(Body(kCharacter).U8(kFaction).U8(account.faction));
}

Result Delete(Server& server, Fields& in)
{
    const auto entry = server.account.characters.find(in.U8());
    const std::string name = in.Text();
    // Slot and name must agree, so a request made from an outdated list does not mark another
    // character.
    if (entry == server.account.characters.end() || entry->second.name != name)
        return kNoSuchCharacter;
    // This only marks the character; List removes it once the 7200 seconds are over. Asking again
    // starts the time anew.
    entry->second.deletionTime = server.Now() + kDeletionSeconds;
    return kSuccess;
}

Result CancelDeletion(Account& account, Fields& in)
{
    const auto entry = account.characters.find(in.U8());
    if (entry == account.characters.end() || !entry->second.deletionTime)
        return kNoSuchCharacter;
    entry->second.deletionTime.reset();
    return kSuccess;
}

}  // namespace

KeyWords KeyWordsOf(Role role)
{
    return role == Role::Game ? KeyWords{0x1B7E4C29, 0x6A03D5F8} : KeyWords{0x52C9A817, 0x0E64F3B2};
}

void CheckTicket(Fields& in)
{
    in.U32();  // the launcher's server
    in.U16();  // and its flag
    if (in.Text() != sample::kSessionKey)
        throw Fault("the session key is wrong");
}

void OnCharacter(Server& server, Session& session, Fields& in)
{
    const uint8_t sub = in.U8();
    // Only the two sub-commands that name an account themselves may come before one is known.
    if (sub != kEnterServer && sub != kComeOver && session.account.empty())
        throw Fault("it comes before the account's name");

    const auto answer = [&](Result result) { session.Send(Body(kCharacter).U8(sub).U16(result)); };
    switch (sub)
    {
    case kEnterServer: EnterServer(session, in); break;
    case kComeOver: ComeOver(server, session, in); break;
    case kList: List(server, session, in); break;
    case kCreate: answer(Create(server.account, in)); break;
    case kSelect: answer(Select(server, session, in)); break;
    case kFaction: ChooseFaction(server.account, session, in); break;
    case kDelete: answer(Delete(server, in)); break;
    case kCancelDeletion: answer(CancelDeletion(server.account, in)); break;
    case kWarp:
    {
        // The visit needs a block of its own, since C++ forbids the jump to default to pass over
        // its initialisation.
        Visit visit(server, session);
        AllowWarp(visit, in);
        break;
    }
    default: throw Fault("no script knows it");
    }
}

}  // namespace stand_in
