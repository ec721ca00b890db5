#pragma once

#include <cstdint>

// The premium services that the local player has.
struct Premium
{
    // Shops then give a discount.
    bool HasDiscount() const { return discountFlag == 1; }

    uint8_t abilityRow = 0;  // of the premium ability table
    uint8_t discountFlag = 0;
    uint16_t secondEntitlement = 0;  // 0 for none

    // What runs at present.
    bool hasCharm = false;
    bool hasBonusCoupon = false;  // of either kind
    bool teleports = false;       // a warp scroll is being used
};
inline Premium g_Premium;
