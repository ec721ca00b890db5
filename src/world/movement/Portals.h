#pragma once

#include <cstdint>

// Whether tiles of that area take whoever steps on them to another place.
constexpr bool IsPortal(uint16_t area)
{
    constexpr uint16_t kFirst = 1000;
    constexpr uint16_t kLast = 5999;
    return area >= kFirst && area <= kLast;
}
