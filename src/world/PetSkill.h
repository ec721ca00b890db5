#pragma once

#include "base/Math.h"

#include <optional>
#include <set>

class CLifeEntity;
struct SkillTableRow;

// One skill of a fighter pet: when it may be used, and whom it would reach.
class CPetSkill
{
public:
    // Nothing for a skill that is aimed in a way that pets do not know.
    static std::optional<CPetSkill> Of(const SkillTableRow& row);

    const SkillTableRow& GetRow() const { return *m_pRow; }
    bool IsFriendly() const;
    // Starts the cool-down and gives everyone within reach, friend or foe. Nothing when it cannot be used
    // now.
    std::optional<std::set<int>> TryUse(const CLifeEntity& pet, int enemySid);

private:
    enum class Shape
    {
        Single,
        Cone,
        Around,
    };

    CPetSkill(const SkillTableRow& row, Shape shape, bool atTarget)
        : m_pRow(&row), m_shape(shape), m_atTarget(atTarget)
    {}

    void CollectArea(const CLifeEntity& pet, const CLifeEntity& target, std::set<int>& sids) const;

    const SkillTableRow* m_pRow;
    Shape m_shape;
    bool m_atTarget;  // which must then be in range; otherwise it is centred on the pet
    float m_nextUse = 0;
};
