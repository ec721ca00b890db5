#pragma once

#include "world/PlayerData.h"

#include <string>

inline constexpr int kLongestStallTitle = 40;  // bytes

// The stall of another player that the local player looks at, or has asked to see.
struct VisitedStall
{
    int keeperSid = -1;
    std::string title;
};
inline VisitedStall g_VisitedStall = PlayerFact(&g_VisitedStall);
