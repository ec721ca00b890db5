#pragma once

#include <cstdint>
#include <string>

// The local player's guild, as the server has told it.
struct OwnGuild
{
    std::string name;
    uint32_t power = 0;
};
inline OwnGuild g_OwnGuild;
