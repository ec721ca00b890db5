#pragma once

#include "world/characters/EntityTypes.h"

#include <array>

struct ItemTableRow;
struct SkillBook;

// The values of a character against which items and skills are judged.
struct CharacterSheet
{
    // The character whom the information hub shows, when that is asked for and there is one; else the
    // local player.
    static CharacterSheet Of(bool otherCharacter);

    int level = 0;
    int group = 0;
    int classCode = 0;
    int standing = 0;
    std::array<int32_t, 6> stats{};  // with their bonuses
    int attackMin = 0;
    int attackMax = 0;
    AttackKind weaponKind = AttackKind::Unarmed;

    // The one that strengthens skills.
    int MainStat() const { return stats[0]; }
    // By level, group, class and standing.
    bool Qualifies(const ItemTableRow& item) const;
    bool HasStatsFor(const ItemTableRow& item) const;
};

// What the hub's character or the local player has learned; null while the hub shows nobody.
const SkillBook* GetSkillBookOf(bool otherCharacter);
