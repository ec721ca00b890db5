/*
 * Turns a character's current motion into an action state and a queued clip, and moves the body
 * where a track, a dash or a leap calls for it. ProcessMotion lets the base class go first and
 * then starts the matching action. The tick methods carry it on: death counts down to a fade and
 * then to leaving, a dash is tested against walls before the mover takes it, and a leap is worked
 * out from its start point and start time.
 */
#include "world/characters/HumanEntity.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Random.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/NoHeight.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kSecondsLyingDead = 3;
// Die stops the slots from this one to the end, so the order of StateSlot matters: a state listed
// before it outlives the character's death.
constexpr StateSlot kFirstSlotEndedByDeath = StateSlot::Silenced;

constexpr float kAnkleHeight = 0.1f;
constexpr float kHighestStep = 0.5f;

constexpr float kLeapDrop = 2;

Vector3 AtMyPlayersHeight(const Vector3& point)
{
    return {point.x, g_pMyPlayer ? g_pMyPlayer->Mover().GetPos(GetElapsedTime()).y : point.y, point.z};
}
}  // namespace

// Facing

bool CHumanEntity::CanTurn() const
{
    // Built NPCs can be turned only until m_bSetUp is set. Create sets it after choosing the first
    // yaw, so they get their facing once and then keep it.
    const bool built =
        IsOneOf(m_iNPCType, NpcType::Fixed, NpcType::Gate, NpcType::SiegeObject, NpcType::SiegeCore);
    return !(built && m_bSetUp);
}

void CHumanEntity::SetYaw(float yaw, bool immediate)
{
    if (!CanTurn())
        return;
    if (IsRiding() && m_pMount)
        m_pMount->SetYaw(yaw, immediate);
    CLifeEntity::SetYaw(yaw, immediate);
}

// Motions

void CHumanEntity::ProcessMotion()
{
    CLifeEntity::ProcessMotion();

    const auto attack = [this](ActionState state, int kind) {
        BeginAction(state);
        StartAttack(false, kind);
    };
    // A skill motion that could not start asks for the next one at once, or the character would
    // wait for a clip that was never queued. A request already made is kept.
    const auto goOnUnless = [this](bool started) { m_bAdvanceNow = m_bAdvanceNow || !started; };
    switch (GetMotion())
    {
    case Motion::MeleeAttack: return attack(ActionState::MeleeAttack, 0);
    case Motion::MultiAttack: return attack(ActionState::MultiAttack, 1);
    case Motion::RangedAttack: return attack(ActionState::RangedAttack, 2);
    case Motion::ReadyAttack: return StartAttack(true, 0);
    case Motion::Hit: return QueueClip({GetHitClip(), true});
    case Motion::Guard: m_bRunPosture = true; return QueueClip({GetGuardClip(), true});
    case Motion::Fall: return QueueClip({GetFallClip(), true});
    case Motion::Die:
        // It has not fallen, or in another body.
        if (GetClip() != GetFallClip())
            QueueClip({kLyingClip, true});
        // The motion can come again for one that is already dead; a second Die would start the
        // countdown afresh.
        if (m_lifeState != LifeState::Dead)
            Die();
        return;
    case Motion::SkillStart: return goOnUnless(StartSkill());
    case Motion::SkillDash: return goOnUnless(StartSkillDash());
    case Motion::SkillCast: return goOnUnless(StartSkillCast());
    default: return;
    }
}

void CHumanEntity::StartMove(bool interrupt)
{
    BeginAction(ActionState::Moving);
    const bool running = m_moveMode == MoveMode::Run || m_moveMode == MoveMode::LightStep;
    if (!running && m_moveMode != MoveMode::Walk)
        return;
    m_bRunPosture = running;
    QueueClip({running ? GetRunClip() : GetWalkClip(), interrupt});
}

void CHumanEntity::StartAttack(bool ready, int /*kind*/)
{
    const CLifeEntity* target = FindCombatant(m_action.targetSid);
    if (!target)
        return;

    LookAt(target, true);
    m_bStrikeDone = false;
    m_bRunPosture = true;
    if (ready)
        QueueClip({GetReadyClip()});
    else
        QueueClip({m_iCriticalAttack != 0 ? GetCriticalAttackClip() : GetAttackClip(), true});
}

void CHumanEntity::TickWaitMotion()
{
    if (GetClip() != GetStandClip())
        return;
    m_actionState = ActionState::Standing;
    m_bAdvanceNow = true;
}

// Dying

void CHumanEntity::Die()
{
    BeginAction(ActionState::Dying);
    m_lifeState = LifeState::Dead;
    SetSelectMark(false, MarkMode::Hover);
    m_fDeathTime = kSecondsLyingDead;
    for (int slot = static_cast<int>(kFirstSlotEndedByDeath); slot < kStateSlotCount; ++slot)
        StopStateFX(static_cast<StateSlot>(slot));
}

void CHumanEntity::TickDeath()
{
    // m_bDying remembers that the countdown has run, so the fade is started once. With frames of
    // 0.5 seconds, six calls use up the 3 seconds and the seventh starts the fade.
    if (m_fDeathTime > 0)
    {
        m_fDeathTime -= g_fFrameTime;
        m_bDying = true;
    }
    else if (std::exchange(m_bDying, false))
    {
        SetFadeState(FadeState::StartFadeOut);
    }

    if (GetFadeState() != FadeState::Faded)
        return;
    m_lifeState = LifeState::Gone;
    SetLeaving(true);
}

// Tracks of the server

void CHumanEntity::MoveUpdate()
{
    StepAlongTrack(OnGround);
}

void CHumanEntity::TickKnockMove()
{
    StepAlongTrack(AtMyPlayersHeight);
}

bool CHumanEntity::MoveRandomly(const Vector3& from, float distance)
{
    if (!g_pPathGrid || !g_pTerrain)
        return false;

    // The goal is measured from the given point but the walk starts at the current position, so a
    // caller that passes a fixed point keeps the character around it. The goal must lie on the
    // terrain and on a walkable tile.
    const Vector3 goal = from + kCompass[Random::Below(static_cast<int>(kCompass.size()))] * distance;
    const Tile* tile = g_pTerrain->IsInside(goal.x, goal.z) ? g_pPathGrid->GetTileAt(goal) : nullptr;
    return tile && tile->Has(tile_flag::kWalkable) &&
           Mover().SetAction({MoveKind::Path, GetPosition(), goal, m_fMoveSpeed}, GetElapsedTime());
}

// The dash of a skill

void CHumanEntity::TickChase()
{
    const CLifeEntity* target = FindCombatant(m_action.targetSid);
    if (!target)
    {
        m_bAdvanceNow = true;
        return;
    }

    // In the cast the dash stops once its end at the target is reached; in other states it goes
    // on.
    if (!(m_pSkill && m_actionState == ActionState::SkillCast && IsDashAtEnd(*target)))
        Dash(GetPosition());
}

void CHumanEntity::Dash(const Vector3& from)
{
    if (m_fSkillMoveSpeed == 0)
        return;

    const Vector3 direction = GetDirection();
    Vector3 to = from + GetDashStep(m_fSkillMoveSpeed);
    const TimePoint now = GetElapsedTime();
    if (CheckMoveBlocked(direction, to))
        return;
    // After the wall test, which may have lifted the destination onto a step.
    to = OnGround(to);
    if (!Mover().SetAction({MoveKind::Path, from, to, m_fMoveSpeed}, now))
        return;
    SetPosition(to);
    // Leaves the mover standing at the end of this step, where the next one can start from.
    Mover().MoveTo(MoveRecord::StandAt(to), now);
}

bool CHumanEntity::CheckMoveBlocked(const Vector3& direction, Vector3& destination) const
{
    if (!g_pShapeMgr)
        return false;

    const float radius = m_chr.GetRadius();
    const float step = m_fMoveSpeed * g_fFrameTime;
    const auto meetsWall = [&](float height, float clearance, Vector3* point = nullptr) {
        return g_pShapeMgr->SweepTest(GetPosition() + Vector3{0, height, 0}, clearance, direction, step,
                                      point);
    };
    Vector3 obstacle;
    if (meetsWall(GetHeight(), radius))
        return true;
    if (!meetsWall(kAnkleHeight, radius, &obstacle))
        return false;

    const bool low = obstacle.y < kHighestStep;
    const float probeHeight = low ? kAnkleHeight + 1 : kAnkleHeight;
    if (low && meetsWall(probeHeight, radius / 2))
        return true;

    const float floor = g_pShapeMgr->GetHeight(destination, destination.y);
    if (floor == kNoHeight)
        return false;
    // The rise counts from the probe, not from the feet. With feet at 10 and a probe of 0.1, a
    // floor at 10.4 rises 0.3 and lifts the destination to 10.4, while a floor at 10.7 rises 0.6
    // and blocks the way.
    const float rise = floor - (GetPosition().y + probeHeight);
    if (rise >= kHighestStep)
        return !low;
    if (!low || rise > 0)
        destination.y = floor;
    return false;
}

// The leap to a point and back

void CHumanEntity::TickLeapOut()
{
    const Vector3 landing = m_action.point - GetDirection() - Vector3{0, kLeapDrop, 0};
    const Vector3 leap = landing - m_vMoveStart;
    // The whole leap takes one second whatever its length. For a leap of 4 along x, half a second
    // leaves 2 to go and the dot product is 8; at one second it is 0 and the way back begins. A
    // leap of no length ends at once.
    const Vector3 position = m_vMoveStart + leap * (GetElapsedTime() - m_fMoveStart);
    if ((landing - position).Dot(leap) > 0)
        return SetPosition(position);

    SetAction({.type = ActionType::LeapBack, .point = m_action.point});
    SetPosition(landing);
}

void CHumanEntity::TickLeapBack()
{
    // The way back takes half the clip: with a clip of 1.2 seconds, 0.3 seconds is half the way.
    // The clamp holds the character at its start for the rest.
    const float share = (GetElapsedTime() - m_fMoveStart) / (m_fClipLength / 2);
    SetPosition(Lerp(m_action.point, m_vMoveStart, std::clamp(share, 0.0f, 1.0f)));
}
