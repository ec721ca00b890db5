/*
 * Gathers the SIDs that the current skill will hit into m_hitTargets and works out how far it
 * spreads. The collectors take those in the area who pass IsAdmitted and enter them through
 * AddSkillTarget. The player's m_pSkill must be set before an area is built. Only
 * CollectPartySkillTargets clears the list and picks the main target itself; the others add to
 * what is there.
 */
#include "world/player/SkillTargets.h"

#include "data/TableMgr.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"

#include <algorithm>

namespace
{

using Characters = std::vector<const CLifeEntity*>;

bool IsSpared(const CMyPlayer& me, const CLifeEntity& other)
{
    // Protection keeps off only skills aimed at enemies; one that helps still reaches a protected
    // player.
    const bool helps = static_cast<TargetType>(me.m_pSkill->targetType) != TargetType::Enemy;
    return !helps && IsSparedByAreaAttack(other);
}

bool IsAdmitted(const CMyPlayer& me, const CLifeEntity& other)
{
    return other.GetLifeState() < LifeState::Dying && IsValidSkillTarget(&other) && CanAimAt(other) &&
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

SkillArea GetSkillArea(bool aroundPlayer)
{
    const CMyPlayer& me = *g_pMyPlayer;
    return {AreaTypeOf(*me.m_pSkill), me.GetPosition(),
            aroundPlayer ? me.GetPosition() : me.m_skillInHand.point, GetTechniquePower()};
}

void AddSkillTarget(int sid)
{
    CMyPlayer& me = *g_pMyPlayer;
    const auto target = static_cast<uint16_t>(sid);
    // The main target goes to the front, the rest behind in the order they come; nobody enters
    // twice.
    if (std::ranges::count(me.m_hitTargets, target) == 0)
        me.m_hitTargets.insert(
            sid == me.m_skillInHand.targetSid ? me.m_hitTargets.begin() : me.m_hitTargets.end(), target);
}
}  // namespace

void CollectSkillTargets(bool aroundPlayer)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const NpcRuleVerdict rule = CheckSkillNpcType();
    // A rule that allows the target makes it the only one, whatever the area.
    if (rule == NpcRuleVerdict::Allowed)
        return AddSkillTarget(me.m_skillInHand.targetSid);
    const CLifeEntity* target = FindCombatant(me.m_skillInHand.targetSid);
    if (rule == NpcRuleVerdict::Refused || !target || !CanAimAt(*target))
        return;

    AddSkillTarget(me.m_skillInHand.targetSid);
    // In a battle zone, or with a player as main target, nobody else is added.
    if (IsCurrentZoneOfType(ZoneType::Battle) || IsPlayerSid(me.m_skillInHand.targetSid))
        return;

    const SkillArea area = GetSkillArea(aroundPlayer);
    Characters others = FindInArea(me, area);
    if (area.type == AreaType::Chain)
    {
        // Nearest first, compared as whole numbers; equal ones keep the rising SID order because
        // the sort is stable.
        std::ranges::stable_sort(others, {}, [&area](const CLifeEntity* other) {
            return ToInt<int>(area.DistanceTo(other->GetPosition()));
        });
    }
    for (const CLifeEntity* other : others)
    {
        // A charge also needs a free way to each extra target; the main one was added without this
        // test.
        if (me.m_pSkill->statCode != skill_code::kCharge || IsWayFree(me.GetPosition(), other->GetPosition()))
            AddSkillTarget(other->GetSID());
    }
}

void CollectFriendlySkillTargets(bool aroundPlayer)
{
    CMyPlayer& me = *g_pMyPlayer;
    SkillArea area = GetSkillArea(aroundPlayer);
    area.radius = CMyPlayer::SkillRange(me.m_pSkill, me.m_buffs, g_SkillBook.GetSkillLevel(me.m_pSkill->id));
    if (IsOneOf(area.type, AreaType::ConeAtTarget, AreaType::CircleAtTarget))
        area.lineLength = area.radius;
    else
        area.type = AreaType::ConeAtCaster;  // all within the radius, its edge included

    for (const CLifeEntity* other : FindInArea(me, area))
    {
        // FindInArea goes by the skill's target type and, for Anybody, lets hostile players
        // through.
        if (GetRelationTo(*other) == Relation::Friendly)
            AddSkillTarget(other->GetSID());
    }
    if (me.m_hitTargets.empty() && g_AutoHunt.running)
        me.WalkToward(me.GetPosition(), g_AutoHunt.Range().value_or(AutoHunt::kWanderSpread));
}

void CollectPartySkillTargets()
{
    CMyPlayer& me = *g_pMyPlayer;
    me.m_hitTargets.clear();
    const Characters found = FindInArea(me, GetSkillArea(false));
    // Players come first, and a skill that falls on one of them hits nobody else.
    const auto monster = std::ranges::find_if(found, &CLifeEntity::IsNpc);
    // Must be set before the loop, as AddSkillTarget puts this SID in front.
    if (!found.empty())
        me.m_skillInHand.targetSid = (monster != found.end() ? *monster : found.front())->GetSID();
    for (const CLifeEntity* other : found)
        AddSkillTarget(other->GetSID());
}

float GetAreaRadius(const SkillTableRow& skill)
{
    const LearnedSkill* learned = g_SkillBook.Find(skill);
    if (!learned)
        return -1;

    // Level 5, 0.2 per level and pointC 9 give 5 * 0.2 * 2 = 2, to which base and bonus are added.
    // The -1 above marks a skill that is not learned.
    const float pointFactor = static_cast<float>(learned->points.pointC + 11) / 10;
    return static_cast<float>(learned->level) * skill.groundRadius.perLevel * pointFactor +
           skill.groundRadius.base + g_pMyPlayer->m_fSkillAreaBonus;
}

float GetTechniquePower()
{
    const SkillTableRow* skill = g_pMyPlayer->m_pSkill;
    return skill ? GetAreaRadius(*skill) : -1;
}
