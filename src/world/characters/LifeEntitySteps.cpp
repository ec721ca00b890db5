/*
 * Moves entities along tracks and in dashes, and works out the details of their blows and shots.
 * TakeTrack stores where, when and how fast a walk began; StepAlongTrack derives the present place
 * from these and not from the last frame, so a slow frame loses no ground. BeginAction keeps a
 * copy of the order being carried out, from which GetDashStep takes its target even if m_action
 * has changed since.
 */
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Random.h"
#include "data/ClassCode.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "settings/OptionMgr.h"
#include "world/characters/Appearance.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/movement/PathGrid.h"

#include <algorithm>

namespace
{
constexpr float kDashFactor = 2;
constexpr float kDashStopSpan = 6;  // a casting dash stops half of this short of its target
constexpr int kShootingClass = 52;
constexpr int kDegreesInTurn = 360;

// The terrain is a square from 0 to its extent on x and z, edges included; height is not checked.
// Without a terrain no point passes, and TakeTrack refuses every track.
bool IsOnTerrain(const Vector3& point)
{
    if (!g_pTerrain || !point.IsFinite())
        return false;
    const float side = g_pTerrain->GetExtent();
    return point.x >= 0 && point.z >= 0 && point.x <= side && point.z <= side;
}
}  // namespace

// Takes whole degrees, so 90 becomes a quarter turn; kAnyFacing picks a random direction at each
// call.
float CLifeEntity::YawOf(int facing)
{
    return ToRadians(static_cast<float>(facing == kAnyFacing ? Random::Below(kDegreesInTurn) : facing));
}

void CLifeEntity::BeginAction(ActionState state)
{
    m_actionState = state;
    m_actionInProgress = m_action;
}

// All checks come before the first assignment, so a refused track leaves the current one whole. If
// start and end differ only in height, the facing stays.
bool CLifeEntity::TakeTrack(const TrackRecord& track)
{
    if (!IsOnTerrain(track.start) || !IsOnTerrain(track.end) || !std::isfinite(track.speed))
        return false;

    m_vMoveStart = track.start;
    m_fMoveStart = track.startTime;
    m_fMoveSpeed = track.speed;
    m_moveMode = track.mode;
    if (track.start.Flat() != track.end.Flat())
        LookAtPos(track.end, true);
    return true;
}

// With 10 to go at a speed of 2, the body is 6 along after 3 seconds and arrives after 5. Lengths
// are compared without height, and settle adjusts each point before the body is put there.
void CLifeEntity::StepAlongTrack(Vector3 (*settle)(const Vector3&))
{
    const Vector3 end = m_action.point;
    const Vector3 track = end - m_vMoveStart;
    const Vector3 travelled = track.Normalized() * ((GetElapsedTime() - m_fMoveStart) * m_fMoveSpeed);
    LookAtPos(end, true);
    if (travelled.Flat().MagnitudeSquared() < track.Flat().MagnitudeSquared())
    {
        const Vector3 due = m_vMoveStart + travelled;
        return SetPosition(settle(g_pPathGrid ? g_pPathGrid->OnWalk(m_vMoveStart, end, due) : due));
    }

    // Reached on arrival, and also when the end is not finite, since the comparison then fails.
    // The walk ends either way, but the body is moved only to a finite end.
    m_actionState = ActionState::Standing;
    m_bAdvanceNow = true;
    if (end.IsFinite())
        SetPosition(settle(end));
}

// A speed of 5 in a frame of 0.1 seconds gives a step of 1. While casting, 3 units are kept free:
// with the target 3.4 ahead, the step shrinks to 0.4. Only the distance along the facing counts,
// not any offset to the side.
Vector3 CLifeEntity::GetDashStep(float speed) const
{
    float step = speed * kDashFactor * g_fFrameTime;
    // However long the frame was, it leads no further than to the target.
    if (const CLifeEntity* target = FindCombatant(m_actionInProgress.targetSid); target && target != this)
    {
        const float room = m_actionState == ActionState::SkillCast ? kDashStopSpan / 2 : 0;
        const float way = (target->GetPosition() - GetPosition()).Dot(GetDirection()) - room;
        step = way >= 0 ? std::min(step, way) : step;
    }
    return GetDirection() * step;
}

// True once the target is nearer than the point 6 units before it. Coming straight on, that flips
// halfway, at 3: from 4 away the point is 2 off and the dash goes on, from 2 away it is 4 off and
// the dash is over.
bool CLifeEntity::IsDashAtEnd(const CLifeEntity& target) const
{
    const Vector3& goal = target.GetPosition();
    return GetPosition().Distance(goal) < GetPosition().Distance(goal - GetDirection() * kDashStopSpan);
}

float CLifeEntity::GetAttackSpeed() const
{
    return m_wAttackSpeed / static_cast<float>(kNormalAttackSpeed);
}

// The player's own effects ignore the option, and without an option manager they are on for
// everybody.
bool CLifeEntity::AreEffectsOn() const
{
    return IsMyPlayer() || !g_pOptionMgr || g_pOptionMgr->effects;
}

void CLifeEntity::ShowHitOn(const CLifeEntity& target, const CLifeEntity& material) const
{
    // Any nonzero result that the target holds for this attacker shows the blocked effect;
    // otherwise the material decides. An effect of 0 or less shows nothing.
    const int effect = target.GetHitResult(m_iSID) != 0
                           ? kEffectBlockedHit
                           : material.GetHitEffect(m_attackKind, target.GetHitStyle());
    if (effect > 0 && AreEffectsOn())
        StartEffect(effect, target.GetMidPos(), target.GetDirection());
}

void CLifeEntity::SwayObjectsNear(const Vector3& position) const
{
    if (g_pShapeMgr)
        g_pShapeMgr->ActivateNear(position, m_chr.GetRadius() + m_fReach, true);
}

bool CLifeEntity::LaunchesProjectile() const
{
    // A pet goes on shooting in an NPC's shape.
    if (m_iTransformNpcId != 0 && !IsCreature())
        return false;
    return IsOneOf(m_attackKind, AttackKind::Fan, AttackKind::Charm) ||
           GetUnpromotedClass(m_iClass) == kShootingClass;
}

Vector3 CLifeEntity::GetShotPoint()
{
    // The muzzle's matrix is relative to the body, so the character's matrix takes the point into
    // the world. A model without one shoots from the head.
    const CJ8ThrowWeapon* muzzle = m_chr.FindThrowWeapon("Shot");
    return muzzle ? muzzle->GetCarriedMatrix().GetPos() * m_chr.GetMatrix() : GetHeadPos();
}
