#pragma once

#include <cstdint>

// The second byte of Command::Technique and Command::TechniqueEquip.

enum class TechniqueSub : uint8_t
{
    Learned = 1,
    RaiseSkill = 2,
    LowerSkill = 3,
    Removed = 4,
    SpendPoint = 5,
    Remove = 6,
    Lock = 7,
};

enum class TechniqueEquipSub : uint8_t
{
    Added = 1,
    Raise = 2,
    Lower = 3,
    Remove = 4,
    Stance = 5,
};
