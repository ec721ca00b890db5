#pragma once

#include <functional>

class CHouseEntity;

// What a click on a label over a head opens. Without windows nothing happens.
struct OverheadHooks
{
    // While the player is trading or making something, signboards take no click.
    std::function<bool()> isBusyWithItems = [] { return false; };
    std::function<void(int keeperSid)> browseStall = [](int) {};
    std::function<void(const CHouseEntity* house)> showHouse = [](const CHouseEntity*) {};
};
inline OverheadHooks g_OverheadHooks;
