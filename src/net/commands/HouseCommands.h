#pragma once

#include <cstdint>

// The second byte of Command::House.

enum class HouseSub : uint8_t
{
    Build = 2,
    Motion = 7,
    Harvest = 9,
    Function = 12,
};
