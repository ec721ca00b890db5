#pragma once

#include "world/PlayerData.h"

#include <cstdint>
#include <string>
#include <vector>

struct PremiumCharm
{
    static constexpr uint8_t kDiscount = 1;

    uint8_t kind = 0;
    std::string until;
};

// The premium services that the local player has.
struct Premium
{
    // Shops then give a discount.
    bool HasDiscount() const { return activeCharm == PremiumCharm::kDiscount; }

    uint8_t abilityRow = 0;  // of the premium ability table
    uint8_t activeCharm = 0;
    std::vector<PremiumCharm> charms;  // all that the player owns
    uint16_t secondEntitlement = 0;    // 0 for none
    std::string secondTabUntil;        // the bag's second tab stays open, in words
    bool teleports = false;            // a warp scroll is being used
};
inline Premium g_Premium = PlayerFact(&g_Premium);
