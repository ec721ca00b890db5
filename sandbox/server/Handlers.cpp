#include "sandbox/server/Handlers.h"

#include "sandbox/server/Visit.h"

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

template <void (*Script)(Visit&, Fields&)>
void InWorld(Server& server, Session& session, Fields& in)
{
    Visit visit(server, session);
    Script(visit, in);
}

const Table kLoginServer = {
    {kGreeting, OnGreeting},
    {kLogin, OnLogin},
};

const Table kGameServer = {
    {kCharacter, OnCharacter},
    {kKeepAlive, NothingToDo},
    {kPing, NothingToDo},
    {kEnterWorld, InWorld<OnEnterWorld>},
    {kEnterZone, InWorld<OnEnterZone>},
    {kPlaced, InWorld<OnArrived>},
    {kMyPosition, InWorld<OnWalk>},
    {kLeap, InWorld<OnLeap>},
    {kPortal, InWorld<OnPortal>},
    {kLeave, InWorld<OnLeave>},
    {kQuickSlots, InWorld<OnQuickSlots>},
    {kChat, InWorld<OnChat>},
    {kTarget, InWorld<OnTarget>},
    {kAttack, InWorld<OnAttack>},
    {kShot, InWorld<OnShot>},
    {kSweep, InWorld<OnSweep>},
    {kSkill, InWorld<OnSkill>},
    {kCasting, InWorld<OnCasting>},
    {kBlowLanded, InWorld<OnBlowLanded>},
    {kPetAttack, InWorld<OnPetAttack>},
    {kFallen, InWorld<OnRevive>},
    {kItem, InWorld<OnItem>},
    {kCell, Disregard},
    {kPetMove, Disregard},
    {kPetCell, Disregard},
    {kStance, Disregard},
    {kOtherItems, Disregard},
    {kSystem, Disregard},
    {kReport, Disregard},
    {kTechniques, Disregard},
    {kMail, Disregard},
};

}  // namespace

Handler FindHandler(Role role, uint8_t command)
{
    const Table& table = role == Role::Login ? kLoginServer : kGameServer;
    const auto entry = table.find(command);
    return entry == table.end() ? Handler{} : entry->second;
}

}  // namespace stand_in
