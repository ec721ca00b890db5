#pragma once

#include "world/PlayerData.h"

#include <cstdint>
#include <optional>
#include <string>

// Where the game server says that the player is.
struct WorldChannel
{
    uint8_t worldIndex = 0;
    std::string worldName{};
    std::optional<uint8_t> channel{};
};

inline WorldChannel g_WorldChannel;

// Which of the zone's channels, from 0, where it has several and the player chose one.
inline std::optional<int> g_ZoneChannel = PlayerFact(&g_ZoneChannel);

// The zone's name, and its channel.
std::string GetZoneTitle();
