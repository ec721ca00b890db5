/*
 * Reads the list of server groups from a packet and answers questions about the chosen server. The
 * choice is kept in g_bySelectedGroup and g_bySelectedServer and looked up in g_ServerGroups on
 * each call, so it may match nothing, and the callers here check for null.
 */
#include "procedures/login/ServerList.h"

#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"

namespace
{

GameServer ReadServer(ByteReader& in)
{
    GameServer server;
    server.id = in.I16();
    server.name = PacketGetString(in);
    server.users = PacketGetShort(in);
    server.capacity = PacketGetShort(in);
    in.Skip(sizeof(uint16_t));
    server.kind = PacketGetShort(in);
    server.open = PacketGetShort(in);
    return server;
}

}  // namespace

// A packet that breaks off ends both loops through Failed(). What was read until then is still
// returned, so the caller has to ask the reader whether the list is whole.
ServerGroups ParseServerList(ByteReader& in)
{
    ServerGroups groups;
    for (int groupsLeft = PacketGetShort(in); groupsLeft > 0 && !in.Failed(); --groupsLeft)
    {
        ServerGroup group;
        group.id = in.I16();
        const int16_t key = in.I16();
        group.name = PacketGetString(in);
        for (int serversLeft = PacketGetShort(in); serversLeft > 0 && !in.Failed(); --serversLeft)
        {
            const GameServer server = ReadServer(in);
            // If an id comes twice, the first server keeps its place. The same holds for the key
            // of a group.
            group.servers.try_emplace(server.id, server);
        }
        // Groups are found by this key and not by their id.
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

// On a player-killing server, zone 17 gets rule 2 and zone 5 gets rule 1. Otherwise the table is
// left as it is.
void ApplyServerRules()
{
    constexpr CodeSet kZonesOfSecondRule{12, 17, 24};
    const GameServer* server = GetChosenServer();
    if (server && server->IsPlayerKilling())
        for (ZoneTableRow& zone : g_pTableMgr->zones)
            zone.byServerRule = kZonesOfSecondRule.Holds(zone.id) ? 2 : 1;
}
