#pragma once

#include "world/PlayerData.h"

#include <cstdint>

// How the local player's pet fights, as the server has worked it out.
struct PetFigures
{
    uint16_t maxHealth = 0;
    uint16_t attackMin = 0;
    uint16_t attackMax = 0;
    uint32_t defence = 0;
    uint32_t skillDefence = 0;

    bool operator==(const PetFigures&) const = default;
};
inline PetFigures g_PetFigures = PlayerFact(&g_PetFigures);
