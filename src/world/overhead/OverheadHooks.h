#pragma once

#include <functional>

class CHouseEntity;

// What a click on a label over a head opens. An empty hook is skipped.
struct OverheadHooks
{
    // While the player is trading or making something, signboards take no click.
    std::function<bool()> isBusyWithItems;
    std::function<void(int keeperSid)> browseStall;
    std::function<void(const CHouseEntity* house)> showHouse;
};
inline OverheadHooks g_OverheadHooks;
