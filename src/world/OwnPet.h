#pragma once

#include <array>
#include <cstdint>

// What the local player's pet adds and may do. Its body is in g_pPetMgr.
struct OwnPet
{
    bool IsLooting() const { return firstSwitch || secondSwitch; }

    bool isOut = false;
    int level = 0;
    std::array<int32_t, 6> equipBonus{};  // the last two add to its health and mana
    std::array<bool, 7> slotFlags{};

    // Of the pet state buttons.
    bool firstSwitch = false;
    bool secondSwitch = false;
};
inline OwnPet g_OwnPet;
