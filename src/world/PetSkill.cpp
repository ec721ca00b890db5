/*
 * Decides whether a pet's skill can be used now and gathers the ids it reaches. Of turns the
 * table's skill type into a shape and a centre, which TryUse and CollectArea then follow. TryUse
 * also keeps the time of the next use, so one object has to live on between uses for the cool-down
 * to hold.
 */
#include "world/PetSkill.h"

#include "base/Clock.h"
#include "world/CurrentZone.h"
#include "world/LifeEntity.h"
#include "world/LifeEntityMgr.h"
#include "world/PetMgr.h"

namespace
{
constexpr uint8_t kAimedAtSelf = 0;
constexpr uint8_t kAimedAtFriend = 2;
constexpr float kRangeAllowance = 1;
constexpr int kTenthsInSecond = 10;
}  // namespace

// The last argument tells whether the skill is centred on the target, which must then be in range,
// or on the pet.
std::optional<CPetSkill> CPetSkill::Of(const SkillTableRow& row)
{
    switch (row.skillType)
    {
    case 0: return CPetSkill(row, Shape::Single, true);
    case 1: return CPetSkill(row, Shape::Cone, true);
    case 2: return CPetSkill(row, Shape::Around, true);
    case 3: return CPetSkill(row, Shape::Cone, false);
    case 4: return CPetSkill(row, Shape::Around, false);
    default: return std::nullopt;
    }
}

bool CPetSkill::IsFriendly() const
{
    return m_pRow->targetType == kAimedAtFriend;
}

std::optional<std::set<int>> CPetSkill::TryUse(const CLifeEntity& pet, int enemySid)
{
    const float now = GetElapsedTime();
    // Friendly and self-aimed skills take the pet as target, so enemySid is not looked up for
    // them.
    const CLifeEntity* target =
        IsFriendly() || m_pRow->targetType == kAimedAtSelf ? &pet : FindEntity(enemySid);
    if (now < m_nextUse || !target)
        return std::nullopt;
    // With a base range of 5, a target up to 6 away still passes.
    if (m_atTarget &&
        pet.GetPosition().Distance(target->GetPosition()) > m_pRow->range.base + kRangeAllowance)
        return std::nullopt;

    std::set<int> sids{target->GetSID()};
    if (m_shape != Shape::Single)
        CollectArea(pet, *target, sids);
    if (m_shape == Shape::Cone)
        sids.erase(target->GetSID());

    // The division drops the tenths: an spBase of 25 gives 2 seconds. The cool-down starts only
    // here, so a refused attempt costs nothing.
    const int wholeSeconds = m_pRow->spBase / kTenthsInSecond;
    m_nextUse = now + static_cast<float>(wholeSeconds);
    return sids;
}

void CPetSkill::CollectArea(const CLifeEntity& pet, const CLifeEntity& target, std::set<int>& sids) const
{
    const float radius = m_pRow->areaRadius;
    // The set then stays as the caller filled it.
    if (radius <= 0 || !GetCurrentZone() || IsCurrentZoneOfType(ZoneType::Battle))
        return;

    const Vector3& centre = (m_atTarget ? target : pet).GetPosition();
    if (m_shape == Shape::Around)
    {
        g_pLifeEntityMgr->CollectInRange(centre, radius, sids);
        g_pPetMgr->CollectInRange(centre, radius, sids);
        return;
    }

    // A cone at the target continues the line from the pet to the target; otherwise it opens where
    // the pet is facing.
    const Vector3 direction = m_atTarget ? (centre - pet.GetPosition()).Normalized() : pet.GetDirection();
    g_pLifeEntityMgr->CollectInCone(direction, centre, radius, sids);
    g_pPetMgr->CollectInCone(direction, centre, radius, sids);
}
