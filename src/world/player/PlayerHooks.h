#pragma once

#include <functional>

// What the screen does at the turns of the local player's life. An empty hook is skipped.
struct PlayerHooks
{
    std::function<void()> dying;  // while it still has its target, its mount and its pet
    std::function<void()> died;
    std::function<void()> promotionBegins;
    std::function<void(bool completed)> promotionEnds;
};
inline PlayerHooks g_PlayerHooks;
