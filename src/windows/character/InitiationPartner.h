#pragma once

#include "windows/character/CharacterValues.h"
#include "world/items/ItemInstance.h"
#include "world/player/SkillBook.h"

#include <vector>

// The other side of an initiation, as the server has described it.
struct InitiationPartner
{
    CharacterValues values;
    std::vector<ItemInstance> items;
    SkillBook skills;
    uint8_t weaponSlot = 3;
    std::array<int32_t, 2> lookItems{};  // hair and face
};
