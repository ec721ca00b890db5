#pragma once

#include <array>
#include <cstdint>

// What the server has worked out from the local player's attributes, equipment and buffs.
struct MyStatus
{
    float walkSpeed = 0;
    float runSpeed = 0;
    uint16_t attackSpeed = 0;  // thousandths
    float reach = 0;
    int32_t maxHp = 0;
    int32_t maxMp = 0;

    // The character window shows these.
    uint16_t attackMin = 0;
    uint16_t attackMax = 0;
    std::array<uint32_t, 6> combatValues{};
    std::array<uint16_t, 9> combatWords{};
    std::array<uint8_t, 3> combatBytes{};
    std::array<uint32_t, 4> combatTotals{};
};

// What the server adds to the damage of the local player's skills, and multiplies it by.
struct SkillDamageFactors
{
    int32_t skillAddMin = 0;
    int32_t skillAddMax = 0;
    int32_t skillRate = 0;  // in ten-thousandths
    float damageScale1 = 0;
    float damageScale2 = 0;
};
