#pragma once

#include <cstdint>
#include <map>
#include <string>

class ByteReader;

struct GameServer
{
    static constexpr int kPlayerKillingKind = 5;
    static constexpr int kSpecialKind = 20;  // better premium terms, and no houses
    static constexpr int kUnderMaintenance = 0;

    int16_t id = 0;
    std::string name;
    int users = 0;
    int capacity = 0;
    int kind = 0;
    int open = kUnderMaintenance;

    bool IsPlayerKilling() const { return kind == kPlayerKillingKind; }
};

struct ServerGroup
{
    int16_t id = 0;
    std::string name;
    std::map<int16_t, GameServer> servers;  // by id

    // Such servers are played with a set of game tables of their own.
    bool IsSecondGeneration() const { return name.starts_with("V2"); }
};

// By the group's key.
using ServerGroups = std::map<int16_t, ServerGroup>;

// Of groups with one key, and of a group's servers with one id, the first is kept.
ServerGroups ParseServerList(ByteReader& in);

inline ServerGroups g_ServerGroups;

// What the player chose.
inline uint8_t g_bySelectedGroup = 0;
inline uint8_t g_bySelectedServer = 0;
inline std::string g_strServerName;

// Null until one has been chosen.
const GameServer* GetChosenServer();
bool IsOnSpecialServer();
// On a player-killing server no zone is peaceful. To be called after every load of the zone table.
void ApplyServerRules();
