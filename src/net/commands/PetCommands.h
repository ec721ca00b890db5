#pragma once

#include <cstdint>

// The second byte of Command::PetButtons.

enum class PetSub : uint8_t
{
    Call = 1,
    PutAway = 2,
    Order = 5,
    Looting = 6,
    Bar = 7,
    Figures = 8,
};
