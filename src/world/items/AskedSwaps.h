#pragma once

#include "world/PlayerData.h"

#include <algorithm>
#include <utility>
#include <vector>

// The exchanges that the server has been asked for. Its answer may come twice, and would then undo an
// exchange whose two items it does not tell apart.
class AskedSwaps
{
public:
    void Add(int one, int other) { m_swaps.push_back(std::minmax({one, other})); }

    // False when this has had its answer.
    bool TakeAnswer(int one, int other)
    {
        const auto asked = std::ranges::find(m_swaps, Slots(std::minmax({one, other})));
        if (asked == m_swaps.end())
            return false;
        m_swaps.erase(asked);
        return true;
    }

private:
    using Slots = std::pair<int, int>;

    std::vector<Slots> m_swaps;
};
inline AskedSwaps g_AskedSwaps = PlayerFact(&g_AskedSwaps);  // of the player's own items
