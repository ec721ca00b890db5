#pragma once

#include <functional>

// What the windows have to do with the turns of the local player's life. Without windows nothing happens.
struct PlayerHooks
{
    // A window is in the way of a long walk, or of following somebody.
    std::function<bool()> isHeld = [] { return false; };
    std::function<bool()> isTrading = [] { return false; };
    // Whoever was talked to last is still speaking, or awaits an answer.
    std::function<bool()> isSpokenTo = [] { return false; };
    // It has been told to go somewhere while it is on the light step.
    std::function<void()> lightStepOrdered = [] {};

    std::function<void()> dying = [] {};  // while it still has its target, its mount and its pet
    std::function<void()> died = [] {};
    std::function<void()> promotionBegins = [] {};
    std::function<void()> promotionEnds = [] {};
};
inline PlayerHooks g_PlayerHooks;
