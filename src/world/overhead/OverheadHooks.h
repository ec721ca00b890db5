#pragma once

#include <functional>

class CHouseEntity;

// What a click on a label over a head opens. Without windows nothing happens.
struct OverheadHooks
{
    // While the player is trading or making something, labels take no click, and it is told so.
    std::function<bool()> takesClicks = [] { return true; };
    // Whether the player can leave for whoever the label belongs to. Before that it may have to stand up.
    std::function<bool()> setsOff = [] { return true; };
    std::function<void(int keeperSid)> browseStall = [](int) {};
    std::function<void(const CHouseEntity* house)> showHouse = [](const CHouseEntity*) {};
};
inline OverheadHooks g_OverheadHooks;
