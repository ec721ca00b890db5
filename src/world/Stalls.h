#pragma once

#include "engine/fx/FXRef.h"

#include <cstdint>
#include <vector>

// The effects that stand around a player's stall or game board.
struct StallRecord
{
    uint16_t key = 0;  // the m_wMarkId of its players
    std::vector<FXRef> effects{};
};
inline std::vector<StallRecord> g_Stalls;
