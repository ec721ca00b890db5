#pragma once

#include "world/characters/EntityTypes.h"
#include "world/items/ItemSlots.h"

#include <array>

struct ItemTableRow;

// The values of a character against which items and skills are judged.
struct CharacterSheet
{
    // A blank one while there is no player.
    static CharacterSheet OfMyPlayer();

    int level = 0;
    int petLevel = 0;
    int group = 0;
    int classCode = 0;
    int pkState = 0;
    std::array<int32_t, 6> stats{};  // with their bonuses
    int attackMin = 0;
    int attackMax = 0;
    AttackKind weaponKind = AttackKind::Unarmed;
    int weaponSlot = item_slot::kWeapon;  // of the hand that is in use

    // The one that strengthens skills.
    int MainStat() const { return stats[0]; }
    bool SuitsClass(const ItemTableRow& item) const;
    // Of whoever is to wear the item.
    int WearersLevel(const ItemTableRow& item) const;
    // By level, group, class, rank and attributes.
    bool Meets(const ItemTableRow& item) const;
};
