/*
 * Decides whether a pet's skill may be used now and which ids it reaches. Create picks the
 * subclass from the row's area type, and TryUse runs the shared checks before handing over to that
 * subclass's Collect. The row is held by reference, so it must outlive the skill.
 */
#include "world/creatures/PetSkill.h"

#include "base/Clock.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/creatures/PetSkillAround.h"
#include "world/creatures/PetSkillCone.h"
#include "world/creatures/PetSkillSingle.h"
#include "world/player/Relations.h"

namespace
{
constexpr float kRangeAllowance = 1;
constexpr int kTenthsInSecond = 10;
}  // namespace

std::unique_ptr<CPetSkill> CPetSkill::Create(const SkillTableRow& row)
{
    switch (AreaTypeOf(row))
    {
    case AreaType::OneTarget: return std::make_unique<CPetSkillSingle>(row);
    case AreaType::ConeAtTarget:
    case AreaType::ConeAtCaster: return std::make_unique<CPetSkillCone>(row);
    case AreaType::CircleAtTarget:
    case AreaType::CircleAtCaster: return std::make_unique<CPetSkillAround>(row);
    default: return nullptr;
    }
}

bool CPetSkill::IsFriendly() const
{
    return static_cast<TargetType>(m_row.targetType) == TargetType::Friend;
}

std::set<int> CPetSkill::TryUse(const CLifeEntity& pet, int enemySid)
{
    const TimePoint now = GetElapsedTime();
    // A friendly or self skill takes the pet as its target, so enemySid is then ignored and may
    // name nobody.
    const bool onItself = IsFriendly() || static_cast<TargetType>(m_row.targetType) == TargetType::Self;
    const CLifeEntity* target = onItself ? &pet : FindEntity(enemySid);
    if (now < m_nextUse || !target)
        return {};
    if (!IsCentredOnPet() && !InRange(pet.GetPosition(), target->GetPosition()))
        return {};

    // Integer division drops the tenths: a reuseBase of 25 gives a cool-down of 2 seconds.
    const int wholeSeconds = m_row.reuseBase / kTenthsInSecond;
    m_nextUse = now + static_cast<float>(wholeSeconds);
    // The cool-down is already running here, so it is spent even when Collect finds nobody.
    return Collect(pet, *target);
}

bool CPetSkill::IsCentredOnPet() const
{
    return IsAroundCaster(AreaTypeOf(m_row));
}

bool CPetSkill::HasArea() const
{
    return m_row.areaRadius > 0 && GetCurrentZone() && !IsCurrentZoneOfType(ZoneType::Battle);
}

bool CPetSkill::InRange(const Vector3& from, const Vector3& to) const
{
    return from.Distance(to) <= m_row.range.base + kRangeAllowance;
}
