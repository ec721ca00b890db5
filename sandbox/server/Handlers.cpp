/*
 * Leads each command to the function that answers it, with one table for the login server and one
 * for the game server. The game server's table starts from a fixed list, to which the answers of
 * all scripts are added once, on the first lookup. InWorld turns an answer that works on a Visit
 * into a plain Handler and makes a reply out of a Refusal. The same list of scripts serves the
 * words that open or invite to something, and the arrival of a character.
 */
#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

using Table = std::map<uint8_t, Handler>;

void NothingToDo(Server&, Session&, Fields&) {}

// For what only informs a server of things that the stand-in does not keep.
void Disregard(Server&, Session&, Fields& in)
{
    in.TakeRest();
}

// Each request gets a Visit of its own. Only a Refusal is caught here; a Fault or any other
// exception goes on to the caller.
Handler InWorld(void (*answer)(Visit&, Fields&))
{
    return [answer](Server& server, Session& session, Fields& in) {
        Visit visit(server, session);
        try
        {
            visit.Do([&](Visit&) { answer(visit, in); });
        }
        catch (const Refusal& refusal)
        {
            // An answer may refuse halfway through its fields, so the rest is taken before the
            // reply goes out.
            in.TakeRest();
            visit.Send(ReplyTo(in, refusal.reason));
        }
    };
}

const std::vector<Script>& Scripts()
{
    static const std::vector<Script> kScripts = {
        AuctionScript(),  BountyScript(),   CalendarScript(),      ChangeScript(),      CharmScript(),
        CraftingScript(), DuelScript(),     DungeonScript(),       ExchangeScript(),    FriendsScript(),
        GamesScript(),    GuildScript(),    HouseScript(),         MailScript(),        MapScript(),
        MerchantScript(), NpcScript(),      OwnStorehouseScript(), PartyScript(),       PetScript(),
        QuestScript(),    QuestionScript(), RealmScript(),         SafekeepingScript(), SheetScript(),
        StallScript(),    StateScript(),    TrainingScript(),      WarScript(),
    };
    return kScripts;
}

// The member pointer chooses between pushes and invitations. The first script that has the word
// acts and ends the search, so a later one with the same word is never reached.
bool ActOnWord(std::vector<Script::Word> Script::*list, Visit& visit, std::string_view word)
{
    for (const Script& script : Scripts())
    {
        const std::vector<Script::Word>& words = script.*list;
        const auto entry = std::ranges::find(words, word, &Script::Word::word);
        if (entry == words.end())
            continue;
        entry->action(visit);
        return true;
    }
    return false;
}

const Table kLoginServer = {
    {kGreeting, OnGreeting},
    {kLogin, OnLogin},
};

const Table kGameServer = {
    {kCharacter, OnCharacter},
    {kKeepAlive, NothingToDo},
    {kPing, NothingToDo},
    {kEnterWorld, InWorld(OnEnterWorld)},
    {kEnterZone, InWorld(OnEnterZone)},
    {kPlaced, InWorld(OnArrived)},
    {kMyPosition, InWorld(OnWalk)},
    {kLeap, InWorld(OnLeap)},
    {kPortal, InWorld(OnPortal)},
    {kLeave, InWorld(OnLeave)},
    {kQuickSlots, InWorld(OnQuickSlots)},
    {kChat, InWorld(OnChat)},
    {kTarget, InWorld(OnTarget)},
    {kAttack, InWorld(OnAttack)},
    {kShot, InWorld(OnShot)},
    {kSweep, InWorld(OnSweep)},
    {kSkill, InWorld(OnSkill)},
    {kCasting, InWorld(OnCasting)},
    {kBlowLanded, InWorld(OnBlowLanded)},
    {kPetAttack, InWorld(OnPetAttack)},
    {kFallen, InWorld(OnRevive)},
    {kItem, InWorld(OnItem)},
    {kCell, Disregard},
    {kPetMove, Disregard},
    {kPetCell, Disregard},
    {kStance, Disregard},
    {kReport, Disregard},
};

Table GameServer()
{
    Table table = kGameServer;
    for (const Script& script : Scripts())
        for (const Script::Answer& entry : script.answers)
            table[entry.command] = InWorld(entry.answer);
    return table;
}

}  // namespace

Handler FindHandler(Role role, uint8_t command)
{
    static const Table kWholeGameServer = GameServer();
    const Table& table = role == Role::Login ? kLoginServer : kWholeGameServer;
    const auto entry = table.find(command);
    // An unknown command gives an empty Handler, which the caller must test before calling it.
    return entry == table.end() ? Handler{} : entry->second;
}

// Can stand in a script's answers like any other function, as it does for kEventProgress: the
// request is used up and noted, and no reply is sent.
void Unscripted(Visit& visit, Fields& in)
{
    in.TakeRest();
    visit.server.Note(in.Name() + " has no script yet");
}

bool OpenByWord(Visit& visit, std::string_view word)
{
    return ActOnWord(&Script::pushes, visit, word);
}

bool InviteByWord(Visit& visit, std::string_view word)
{
    return ActOnWord(&Script::invitations, visit, word);
}

void TellArrived(Visit& visit)
{
    for (const Script& script : Scripts())
        if (script.arrive)
            script.arrive(visit);
}

}  // namespace stand_in
