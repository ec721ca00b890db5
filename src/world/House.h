#pragma once

#include <array>
#include <cstdint>

// The local player's house, as the server has told it.
struct OwnHouse
{
    int32_t id = 0;
    int32_t tax = 0;
    int32_t taxDue = 0;
    std::array<int32_t, 2> rest{};  // the value and its maximum

    int32_t clickedId = 0;  // of the house that was clicked last, anybody's
};
inline OwnHouse g_OwnHouse;
