// The friend list. Whoever is on it is at home.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Keeps the character's friend list and passes talk requests to the messenger. List sends the
// whole list on arrival, and OnFriends then changes single entries, which Find looks up by id. The
// pushes that talk, ask for friendship or hang up go through IsInMessenger first, as they need a
// client connected there.
enum Sub : uint8_t
{
    kAll = 1,
    kState = 2,
    kAdd = 3,
    kRemove = 4,
    kMemo = 5,
};

constexpr uint8_t kOnline = 1;

std::vector<Acquaintance>::iterator Find(Character& me, int32_t id)
{
    const auto entry = std::ranges::find(me.acquaintances, id, &Acquaintance::id);
    if (entry == me.acquaintances.end())
        throw Fault("nobody of that id is on the friend list");
    // Never the end, so callers may use the entry at once.
    return entry;
}

void List(Visit& visit)
{
    const auto& acquaintances = visit.character.acquaintances;
    Body body = Body(kFriends).U8(kAll).U8(static_cast<uint8_t>(acquaintances.size()));
    for (const Acquaintance& entry : acquaintances)
        body.I32(entry.id).Text(entry.name).U8(entry.blocked).Text(entry.memo);
    visit.Send(body);
    // The states follow in messages of their own, after the list that introduces the ids.
    for (const Acquaintance& entry : acquaintances)
        visit.Send(Body(kFriends).U8(kState).I32(entry.id).U8(kOnline).U8(visit.Channel()));
}

void Add(Visit& visit, Fields& in)
{
    auto& acquaintances = visit.character.acquaintances;
    // One more than the last id, so ids rise along the list and stay unique: after 1 and 3 comes
    // 4. If the last entry is removed, its id is given again.
    Acquaintance entry{.id = acquaintances.empty() ? 1 : acquaintances.back().id + 1, .name = in.Text()};
    entry.blocked = in.U8() != 0;
    acquaintances.push_back(entry);
    Body body = Body(kFriends).U8(kAdd).U16(kDone).I32(entry.id).Text(entry.name).U8(entry.blocked);
    visit.Send(body.U8(kOnline).U8(visit.Channel()));
}

void OnFriends(Visit& visit, Fields& in)
{
    Character& me = visit.character;
    switch (in.U8())
    {
    case kAdd: return Add(visit, in);
    case kRemove: me.acquaintances.erase(Find(me, in.I32())); return;
    case kMemo:
    {
        const auto entry = Find(me, in.I32());
        // A text read this way has at most 255 bytes, so List can always write it back with a
        // length byte.
        entry->memo = in.Text();
        return;
    }
    default: return Unscripted(visit, in);
    }
}

// The game's server is only told that the messenger's has a new room.
void OnTalkBegun(Visit&, Fields& in)
{
    in.U8();
}

bool IsInMessenger(Visit& visit)
{
    // More than a question: the player is told what to do when the answer is no, so callers just
    // stop.
    if (!visit.server.messenger.HasClient())
        Tell(visit, "Press \"Talk\" in the window of allies first.");
    return visit.server.messenger.HasClient();
}

void BeginTalk(Visit& visit)
{
    if (IsInMessenger(visit))
        visit.server.messenger.InviteToTalk("Daon");
}

void AskForFriendship(Visit& visit)
{
    if (IsInMessenger(visit))
        visit.server.messenger.AskForFriendship("Mirae");
}

void EndMessenger(Visit& visit)
{
    if (IsInMessenger(visit))
        visit.server.messenger.HangUp();
}

// Of the portal, in the game.
void OpenPage(Visit& visit)
{
    constexpr uint8_t kPage = 2;
    visit.Send(Body(kMessenger).U8(kPage).U8(1).Text("feast"));
}

}  // namespace

Script FriendsScript()
{
    return {.answers = {{kFriends, OnFriends}, {kRefresh, OnTalkBegun}},
            .pushes = {{"talk", BeginTalk},
                       {"friend", AskForFriendship},
                       {"page", OpenPage},
                       {"hang-up", EndMessenger}},
            .arrive = List};
}

}  // namespace stand_in
