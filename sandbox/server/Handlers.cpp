#include "sandbox/server/Handlers.h"

namespace stand_in
{
namespace
{

using Table = std::map<uint8_t, Handler>;

void NothingToDo(Server&, Session&, Fields&) {}

const Table kLoginServer = {
    {kGreeting, OnGreeting},
    {kLogin, OnLogin},
};

const Table kGameServer = {
    {kCharacter, OnCharacter},
    {kKeepAlive, NothingToDo},
};

}  // namespace

Handler FindHandler(Role role, uint8_t command)
{
    const Table& table = role == Role::Login ? kLoginServer : kGameServer;
    const auto entry = table.find(command);
    return entry == table.end() ? Handler{} : entry->second;
}

}  // namespace stand_in
