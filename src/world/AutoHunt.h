#pragma once

#include "base/Math.h"

#include <cstdint>

// The local player hunts by itself.
struct AutoHunt
{
    // How far the player strays without a range of its own.
    static constexpr int kWanderSpread = 10;

    bool running = false;
    Vector3 home;
    uint32_t secondsLeft = 0;
};
inline AutoHunt g_AutoHunt;
