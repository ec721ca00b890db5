/*
 * Reads the server list from a message and answers questions about the chosen server. The choice
 * is kept as two keys and looked up anew at each call, so it may also lead nowhere.
 */
#include "world/ServerList.h"

#include "base/ByteReader.h"
#include "base/CodeSet.h"
#include "data/TableMgr.h"

namespace
{

// The reads follow the order of the message, and the skipped two bytes keep kind and open in step.
GameServer ReadServer(ByteReader& in)
{
    GameServer server;
    server.id = in.I16();
    server.name = in.Text8();
    server.users = in.U16();
    server.capacity = in.U16();
    in.Skip(sizeof(uint16_t));
    server.kind = in.U16();
    server.open = in.U16();
    return server;
}

}  // namespace

ServerGroups ParseServerList(ByteReader& in)
{
    ServerGroups groups;
    // Checking Failed as well ends the loop on a message that is cut short, whatever count it
    // announced.
    for (int groupsLeft = in.U16(); groupsLeft > 0 && !in.Failed(); --groupsLeft)
    {
        ServerGroup group;
        group.id = in.I16();
        const int16_t key = in.I16();
        group.name = in.Text8();
        for (int serversLeft = in.U16(); serversLeft > 0 && !in.Failed(); --serversLeft)
        {
            const GameServer server = ReadServer(in);
            group.servers.try_emplace(server.id, server);
        }
        groups.try_emplace(key, std::move(group));
    }
    return groups;
}

const GameServer* GetChosenServer()
{
    const auto group = g_ServerGroups.find(g_bySelectedGroup);
    if (group == g_ServerGroups.end())
        return nullptr;
    const auto server = group->second.servers.find(g_bySelectedServer);
    return server != group->second.servers.end() ? &server->second : nullptr;
}

bool IsOnSpecialServer()
{
    const GameServer* server = GetChosenServer();
    return server && server->kind == GameServer::kSpecialKind;
}

// Writes into the loaded zone table itself: zones 12, 17 and 24 get 2, the others 1. For other
// kinds of server the table stays as loaded.
void ApplyServerRules()
{
    constexpr CodeSet kZonesOfSecondRule{12, 17, 24};
    const GameServer* server = GetChosenServer();
    if (server && server->IsPlayerKilling())
        for (ZoneTableRow& zone : g_pTableMgr->zones)
            zone.fightKind = kZonesOfSecondRule.Holds(zone.id) ? 2 : 1;
}
