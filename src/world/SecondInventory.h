#pragma once

#include "world/PlayerData.h"

#include <cstdint>
#include <string>

// The local player's second inventory, as the server has told it. Its items are the player's.
struct SecondInventory
{
    int64_t money = 0;
    bool extended = false;      // the last two pages can be used
    std::string extendedUntil;  // in words
    std::string lockCode;       // which the player is reminded of; empty for none
};
inline SecondInventory g_SecondInventory = PlayerFact(&g_SecondInventory);
