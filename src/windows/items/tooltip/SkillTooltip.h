#pragma once

#include "windows/items/tooltip/LevelValue.h"
#include "windows/items/tooltip/TooltipWriter.h"
#include "world/ViewedCharacter.h"
#include "world/player/SkillBook.h"

class CUIItemIcon;
struct SkillDamageFactors;

// Writes what a skill does for a character at one level.
class SkillTooltip
{
public:
    // At the learned level, and then in red at the next.
    static void BuildSkillTooltip(TooltipWriter& out, const CUIItemIcon& icon);

private:
    SkillTooltip(TooltipWriter& out, const SkillTableRow& row, const LearnedSkill& learned,
                 const CharacterSheet& character, bool next);

    void Write();
    void AddHead();
    void AddWeaponLine();
    void AddPrerequisite();
    void AddUnlockedSkills();
    void AddRangeLines();
    void AddPowerLines();
    void AddDamageLine();
    int DamageOf(LevelValue damage, int attack, int32_t added, const SkillDamageFactors& factors) const;
    // False when the tooltip has to end here.
    bool AddValueLines();
    void AddAttackBonusLine();
    void AddRecoveryLine();
    void AddStatEffectLine();
    void AddSkillStatLine();
    void AddRateLines();

    void AddNumber(int32_t label, double value, const char* format = line_format::kWhole);
    void AddRange(int32_t label, double low, double high);
    // A value with a base; for the next level only one that grows.
    bool IsShown(LevelValue value) const { return value.base != 0 && (!m_next || value.perLevel > 0); }
    bool IsFury() const { return IsFurySkill(m_row); }
    bool IsInTechniques(int firstCode, int lastCode) const;

    TooltipWriter& m_out;
    const SkillTableRow& m_row;
    const UkungTableRow* const m_technique;
    const LearnedSkill& m_learned;
    const CharacterSheet& m_character;
    const bool m_next;
    const int m_level;  // that the values are for
    const Color m_colour;
    const bool m_topTier;
};
