#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"

#include <memory>
#include <set>

class CLifeEntity;
struct SkillTableRow;

// One skill of a fighter pet: when it may be used, and whom it would reach.
class CPetSkill
{
public:
    // Null for a skill that is aimed in a way that pets do not know.
    static std::unique_ptr<CPetSkill> Create(const SkillTableRow& row);

    explicit CPetSkill(const SkillTableRow& row) : m_row(row) {}
    CPetSkill(const CPetSkill&) = delete;
    CPetSkill& operator=(const CPetSkill&) = delete;
    virtual ~CPetSkill() = default;

    const SkillTableRow& GetRow() const { return m_row; }
    bool IsFriendly() const;
    // Starts the cool-down and gives everyone within reach, friend or foe. Nobody when it cannot be used now.
    std::set<int> TryUse(const CLifeEntity& pet, int enemySid);

protected:
    virtual std::set<int> Collect(const CLifeEntity& pet, const CLifeEntity& target) const = 0;

    // Otherwise it is centred on its target, which must be in range.
    bool IsCentredOnPet() const;
    // Whether it reaches beyond its target here.
    bool HasArea() const;

private:
    bool InRange(const Vector3& from, const Vector3& to) const;

    const SkillTableRow& m_row;
    TimePoint m_nextUse;
};
