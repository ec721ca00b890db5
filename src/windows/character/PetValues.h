#pragma once

#include "world/OwnPet.h"
#include "world/PetFigures.h"

#include <optional>

class StatGroups;
struct CharacterTitles;
struct PetTableRow;

// What the character window's second page shows of the local player's pet.
struct PetValues
{
    // Without a row when there is no pet.
    static PetValues OfMyPet();

    int Level() const;
    // How much of itself a pet keeps that is far above its owner; nothing for any other.
    std::optional<float> Reduction() const;
    bool operator==(const PetValues&) const = default;

    const PetTableRow* row = nullptr;
    ItemInstance item;
    int ownerLevel = 0;
    PetGauge health;
    PetGauge mana;
    std::array<int32_t, 6> equipBonus{};
    PetFigures figures;
    bool levelGapExempt = false;
    bool hasChanceCharm = false;
};

void ShowPet(const PetValues& pet, const CharacterTitles& titles, const StatGroups& groups);
