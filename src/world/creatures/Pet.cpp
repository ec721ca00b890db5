/*
 * Picks the animation clip for each action of a pet. The form in m_byForm splits the choice: a pet
 * in a player's body takes its numbers from human_clip, while its own shape and an NPC's share
 * those of npc_clip. The attack and hit getters may also write m_iAttackVariant, so they are not
 * const, and asking twice can give two different clips.
 */
#include "world/creatures/Pet.h"

#include "base/Random.h"

namespace
{
// The clips of a player's body that a pet in that shape plays.
namespace human_clip
{
constexpr int kGesture = 22;
constexpr int kFall = 25;
constexpr int kStand = 51;
constexpr int kWalk = 52;
constexpr int kRun = 53;
constexpr int kFirstFanAttack = 87;
constexpr int kFirstCharmAttack = 91;
constexpr int kGuard = 131;
constexpr int kHit = 132;
constexpr int kFanSkill = 194;
constexpr int kOtherSkill = 195;
}  // namespace human_clip

constexpr int kHitClipCount = 2;
}  // namespace

int CPet::GetStandClip() const
{
    return IsHuman() ? human_clip::kStand : npc_clip::kStand;
}

int CPet::GetGestureClip() const
{
    return IsHuman() ? human_clip::kGesture : npc_clip::kStand;
}

int CPet::GetWalkClip() const
{
    return IsHuman() ? human_clip::kWalk : npc_clip::kWalk;
}

int CPet::GetRunClip() const
{
    return IsHuman() ? human_clip::kRun : npc_clip::kRun;
}

int CPet::GetAttackClip()
{
    if (!IsHuman())
        return npc_clip::kFirstAttack + Random::Below(kAttackClipCount);

    // Attacks in a player's body take turns: a fan gives 87, 88 and 89, then the stored 3 fails
    // the test and 87 comes again.
    const int turn = m_iAttackVariant < kAttackClipCount ? m_iAttackVariant : 0;
    m_iAttackVariant = turn + 1;
    switch (m_attackKind)
    {
    case AttackKind::Fan: return human_clip::kFirstFanAttack + turn;
    case AttackKind::Charm: return human_clip::kFirstCharmAttack + turn;
    default: return kNoClip;
    }
}

int CPet::GetHitClip()
{
    if (IsHuman())
        return human_clip::kHit;
    // This stores a whole clip number, not a turn, in the field that the human attack cycle reads;
    // the test there makes turn 0 of 3 or more.
    m_iAttackVariant = npc_clip::kHit + Random::Below(kHitClipCount);
    return m_iAttackVariant;
}

int CPet::GetGuardClip() const
{
    return IsHuman() ? human_clip::kGuard : npc_clip::kGuard;
}

int CPet::GetFallClip() const
{
    return IsHuman() ? human_clip::kFall : npc_clip::kFall;
}

int CPet::GetCriticalAttackClip() const
{
    return IsHuman() ? kNoClip : npc_clip::kSpecialAttack;
}

int CPet::GetSkillClip() const
{
    if (!IsHuman())
        return npc_clip::kSpecialAttack;
    return m_attackKind == AttackKind::Fan ? human_clip::kFanSkill : human_clip::kOtherSkill;
}
