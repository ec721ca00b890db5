#pragma once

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
