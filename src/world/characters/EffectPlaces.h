#pragma once

#include <cstdint>

// The two places for a weapon's effect.
enum class WeaponFXSlot
{
    Glow = 0,
    Flight = 1,
};

// Where a row of the character status table puts its effect. Players and NPCs differ in the joints they use.
enum class StateAnchor : uint8_t
{
    Top = 1,
    Middle = 2,
    Feet = 3,
    Head = 4,  // only players have it
    FarBelowJoint = 5,
    AboveTop = 6,
    BelowJoint = 7,  // only NPCs have it
};
