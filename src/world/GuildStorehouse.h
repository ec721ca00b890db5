#pragma once

#include "world/PlayerData.h"
#include "world/items/AskedSwaps.h"

#include <cstdint>
#include <string>

// The storehouse of the player's guild, as the server has told it. Its items lie with the player's own.
struct GuildStorehouse
{
    bool isOpen = false;  // the server has to be told when the player is done with it
    int64_t money = 0;
    std::string tooltip;    // of its pages
    AskedSwaps askedSwaps;  // within it
};
inline GuildStorehouse g_GuildStorehouse = PlayerFact(&g_GuildStorehouse);
