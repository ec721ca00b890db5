// Whom the current skill's request names. This is only a proposal: the server checks it again.

#include "data/TableMgr.h"
#include "windows/events/UIAuto2.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{

using Characters = std::vector<const CLifeEntity*>;

// Other players are judged one by one, while everyone else is spared whenever the player itself
// has the protection buff.
bool IsSpared(const CMyPlayer& me, const CLifeEntity& other)
{
    if (other.GetKind() == EntityKind::Player)
        return me.IsSparedByProtection(other);
    return me.HasBuff(BuffKind::Protection);
}

// The comparison relies on the order of LifeState: Dying and all that follows it is ruled out.
bool IsAdmitted(const CMyPlayer& me, const CLifeEntity& other)
{
    return other.GetLifeState() < LifeState::Dying && me.IsValidSkillTarget(&other) && me.CanAimAt(other) &&
           !IsSpared(me, other);
}

// Those in the area whom the skill may hit, by rising SID.
Characters FindInArea(const CMyPlayer& me, const SkillArea& area)
{
    Characters found;
    for (const auto& [sid, other] : g_pLifeEntityMgr->All())
    {
        if (TestAreaShape(area, other->GetPosition()) && IsAdmitted(me, *other))
            found.push_back(other);
    }
    return found;
}

}  // namespace

// The third value is the area's centre: the player for skills that work around it, otherwise the
// point of the skill in hand.
SkillArea CMyPlayer::GetSkillArea(bool aroundPlayer) const
{
    return {AreaTypeOf(*m_pSkill), GetPosition(), aroundPlayer ? GetPosition() : m_skillInHand.point,
            GetTechniquePower()};
}

// Adds each target once. The skill's main target goes to the front, so cutting the list for the
// request cannot drop it in favour of others.
void CMyPlayer::AddSkillTarget(int sid)
{
    const auto target = static_cast<uint16_t>(sid);
    if (std::ranges::count(m_hitTargets, target) == 0)
        m_hitTargets.insert(sid == m_skillInHand.targetSid ? m_hitTargets.begin() : m_hitTargets.end(),
                            target);
}

// Adds to m_hitTargets without clearing it; SendSkillOn does that first. When the NPC rule gives
// Allowed, the named target alone is taken, with no area search.
void CMyPlayer::CollectSkillTargets(bool aroundPlayer)
{
    const NpcRuleVerdict rule = CheckSkillNpcType();
    if (rule == NpcRuleVerdict::Allowed)
        return AddSkillTarget(m_skillInHand.targetSid);
    const CLifeEntity* target = FindCombatant(m_skillInHand.targetSid);
    if (rule == NpcRuleVerdict::Refused || !target || !CanAimAt(*target))
        return;

    AddSkillTarget(m_skillInHand.targetSid);
    // In a battle zone, or against another player, the skill names its main target only.
    if (IsCurrentZoneOfType(ZoneType::Battle) || IsPlayerSid(m_skillInHand.targetSid))
        return;

    const SkillArea area = GetSkillArea(aroundPlayer);
    Characters others = FindInArea(*this, area);
    // A chain names its targets by rising distance. The sort is stable, so those whose distances
    // give the same whole number stay in SID order.
    if (area.type == AreaType::Chain)
    {
        std::ranges::stable_sort(others, {}, [&area](const CLifeEntity* other) {
            return ToInt<int>(area.DistanceTo(other->GetPosition()));
        });
    }
    // The main target may turn up here again, but AddSkillTarget ignores the repeat.
    for (const CLifeEntity* other : others)
    {
        if (IsCurrentZoneOfType(ZoneType::Cooperative) && IsPlayerSid(other->GetSID()))
            continue;
        // A charge moves its caster, so it names only those to whom the way is free.
        if (m_pSkill->statCode != skill_code::kCharge || IsWayFree(GetPosition(), other->GetPosition()))
            AddSkillTarget(other->GetSID());
    }
}

void CMyPlayer::CollectFriendlySkillTargets(bool aroundPlayer)
{
    SkillArea area = GetSkillArea(aroundPlayer);
    // The skill's range replaces the area's own radius, and 0 stands in when there is no range.
    area.radius = GetRange(RangeKind::Skill, nullptr).value_or(0);
    if (IsOneOf(area.type, AreaType::ConeAtTarget, AreaType::CircleAtTarget))
        area.lineLength = area.radius;
    else
        area.type = AreaType::ConeAtCaster;  // all within the radius, its edge included

    for (const CLifeEntity* other : FindInArea(*this, area))
    {
        if (GetRelationTo(*other) == Relation::Friendly)
            AddSkillTarget(other->GetSID());
    }
    // During auto hunt, finding nobody to help sends the player walking within the hunting range,
    // so that it may come upon others.
    if (m_hitTargets.empty() && g_AutoHunt.running)
        WalkToward(GetPosition(), g_pUIHandler->GetUIAuto2()->GetHuntingRange().value_or(kWanderSpread));
}

// Both ways of sending fill m_hitTargets anew, so what lasts of this call is the main target: the
// lowest SID found. If nobody is found, the target stays as it was.
void CMyPlayer::CollectPartySkillTargets()
{
    m_hitTargets.clear();
    if (IsCurrentZoneOfType(ZoneType::Battle))
        return;

    const Characters found = FindInArea(*this, GetSkillArea(false));
    if (!found.empty())
        m_skillInHand.targetSid = found.front()->GetSID();
    for (const CLifeEntity* other : found)
        AddSkillTarget(other->GetSID());
}
