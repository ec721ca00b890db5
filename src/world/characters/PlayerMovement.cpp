/*
 * Moves a player's body over the ground, through falls and through light steps. For the local
 * player MoveUpdate follows the path in the mover, corrects it and reports it to the server; the
 * others are left to the base class. The light step has its own update, TickKnockMove, which flies
 * until the mover stops and then lands, perhaps to start the next step of a chain. Heights come
 * from floors of buildings first and from the terrain where there is no floor.
 */
#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "engine/sound/J8SoundMgr.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/movement/MoveController.h"
#include "world/movement/WorldHeight.h"
#include "world/player/LightStep.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
constexpr int kRunStepSound = 109;
constexpr int kWalkStepSound = 110;
constexpr int kMsgNoSwimmingMounted = 10023;

// A mover that is farther off than this along both axes has lost the body.
constexpr float kMaxDrift = 4;

constexpr float kFallSpeed = 10;
// A drop of up to this height is walked down; a deeper one may start a fall.
constexpr float kStepDown = 1;

constexpr float kLandingDistance = 12;
constexpr float kTouchDownDistance = 1;
constexpr float kFlightSnap = 2;
constexpr float kLandingSnap = 5;

float FloorHeight(const Vector3& point)
{
    // Without a shape manager there are no floors, and GroundHeight falls back to the terrain.
    return g_pShapeMgr ? g_pShapeMgr->GetHeight(point, point.y) : kNoHeight;
}

// The floor of a building or bridge, else the terrain.
float GroundHeight(const Vector3& point)
{
    const float floor = FloorHeight(point);
    return floor != kNoHeight ? floor : TerrainHeight(point);
}

// Samples four points around the body, not its centre. Taking the highest keeps a body up while
// one of its sides still has ground.
float HighestGroundAround(const Vector3& point, float radius)
{
    return std::max({GroundHeight(point + Vector3{radius, 0, 0}), GroundHeight(point - Vector3{radius, 0, 0}),
                     GroundHeight(point + Vector3{0, 0, radius}),
                     GroundHeight(point - Vector3{0, 0, radius})});
}

// Replaces the path by one straight line that starts now, with the mode and purpose of the old
// one.
void RestartMove(CMyPlayer& me, const Vector3& from, const Vector3& to, float speed)
{
    me.SetMove({.start = from,
                .end = to,
                .speed = speed,
                .startTime = GetElapsedTime(),
                .mode = me.m_moveMode,
                .purpose = static_cast<uint8_t>(me.m_move.purpose)});
}

// The server hears at once of a point that it does not know yet. The next regular report is due a whole
// second later.
void TellOf(CMyPlayer& me, const Vector3& point)
{
    // Heights are left out, so a point that differs only in y is not reported again.
    if (point.Flat() == me.m_move.reported.Flat())
        return;

    me.ReportMove();
    me.m_move.reportTime = GetElapsedTime();
}

void ChainLightStep(CMyPlayer& me, const Vector3& from)
{
    const Vector3 next = me.m_move.lightStep;
    RestartMove(me, from, next, me.m_fBaseRunSpeed);
    // Set before the report, so that it goes out with the new destination in place.
    me.m_move.destination = next;
    me.ReportMove();

    me.ClearMotionQueue();
    me.m_action = {.type = ActionType::Move, .point = next};
    me.QueueMotion(Motion::Move);
    me.UpdateMotion();
}
}  // namespace

// ---- Walking and running

void CPlayer::MoveUpdate()
{
    // The local player's fall takes the place of following the path until it ends.
    if (!IsMyPlayer())
        CHumanEntity::MoveUpdate();
    else if (Vector3 position; m_bFalling)
        UpdateFall(position);
    else
        FollowOwnMove(*g_pMyPlayer);

    TickFootsteps();
}

void CPlayer::FollowOwnMove(CMyPlayer& me)
{
    const TimePoint now = GetElapsedTime();
    const Vector3 due = OnGround(Mover().GetPos(now));
    const Vector3 drift = due - GetPosition();
    // Both axes must be off: 5 and 5 is lost, 10 and 3 is not, and the body is then put where the
    // mover says.
    const bool isLost = std::abs(drift.x) > kMaxDrift && std::abs(drift.z) > kMaxDrift;
    if (isLost)
    {
        // When lost, the body stays put and a new path leads from it to the same destination, at
        // walking speed only if the run level is not low.
        const bool walks = m_moveMode == MoveMode::Walk && m_runLevel != RunLevel::Low;
        RestartMove(me, GetPosition(), me.m_move.destination, walks ? m_fBaseWalkSpeed : m_fBaseRunSpeed);
    }
    else
        SetPosition(due);

    const Vector3 heading = isLost ? me.m_move.destination : Mover().GetSegmentAt(now);
    if (!Mover().IsMoving(now))
    {
        TellOf(me, heading);  // a step that took less than a frame
        return Arrive();
    }

    LookAtPos(heading, true);
    TellOf(me, heading);
    // Running costs mana; when it runs out the player goes on at a walk.
    if (!isLost && m_runLevel != RunLevel::None && !HasTechniqueMana(false))
        SlowToWalk(me, heading);
}

void CPlayer::SlowToWalk(CMyPlayer& me, const Vector3& heading)
{
    // The run has to be switched off first, since the restarted move copies the mode from the
    // player.
    me.ToggleRun(true);
    StopStateFX(StateSlot::MoveTrail);
    RestartMove(me, GetPosition(), me.m_move.destination, m_fBaseWalkSpeed);
    me.ReportMove();
    g_pLifeEntityMgr->SetActionOf(m_iSID, {.type = ActionType::Move, .point = heading});
}

void CPlayer::Arrive()
{
    m_bAdvanceNow = true;
    m_bArrived = true;
}

void CPlayer::TickFootsteps()
{
    const AnimState& playing = m_chr.Primary();
    // Event frames of 0 or less are ignored.
    const auto isDue = [&](float frame) { return frame > 0 && playing.HasReached(frame); };
    if (!playing.clip || std::ranges::none_of(playing.clip->motionEventFrames, isDue))
        return;

    if (IsMyPlayer() && g_pSoundMgr && (m_moveMode == MoveMode::Walk || m_moveMode == MoveMode::Run))
        g_pSoundMgr->PlaySoundByID(m_moveMode == MoveMode::Run ? kRunStepSound : kWalkStepSound,
                                   &GetPosition());

    // TickMoveTrail does work of its own and stands first so that the other conditions cannot skip
    // it. Its result decides whether the footstep effect is still wanted.
    if (TickMoveTrail() || m_runLevel != RunLevel::None || HasBuff(BuffKind::Stealth) ||
        m_byGMMode == GMMode::Invisible)
        return;

    PaceEffect(StartGroundEffect());
}

// Goes one frame's distance towards the action's point. The result is true if a rider is stopped
// at the water; the body has then not been moved, though position has changed.
bool CPlayer::FollowGround(Vector3& position)
{
    const Vector3 direction = (m_action.point - GetPosition()).Flat().Normalized();
    position = GetPosition() + direction * (m_fMoveSpeed * g_fFrameTime);
    CheckMoveBlocked(direction, position);

    // Lifted a little, so that a floor level with the feet does not count as being above them.
    const Vector3 probe = position + Vector3{0, 0.01f, 0};
    const float terrain = TerrainHeight(position);
    float ground = FloorHeight(probe);
    // A floor under the terrain or over the feet is not one to stand on. Only then is water looked
    // for, so crossing a bridge doesn't start a swim.
    if (ground <= terrain || ground > probe.y)
    {
        Vector3 surface = position;
        const bool inWater = g_pTerrain && g_pTerrain->PlaceOnTerrainTile(surface) && surface.y > position.y;
        if (!SetSwimming(inWater))
            return true;
        if (std::abs(terrain - position.y) <= std::abs(ground - position.y))
            ground = terrain;
    }

    // Also true for ground above the feet, which lifts the body. From 5 down to 4.2 it steps; from
    // 5 down to 3 it falls, unless one of the points around it still has support.
    if (position.y - ground <= kStepDown)
        position.y = ground;
    else if (ground != kNoHeight && IsAboveGround(position, position.y))
        m_bFalling = true;
    SetPosition(position);
    return false;
}

bool CPlayer::SetSwimming(bool swimming)
{
    if (swimming == m_bSwimming)
        return true;
    // Refused before the flag changes, so the rider still counts as being on land.
    if (swimming && IsRiding())
    {
        g_pMsgMgr->ShowMessage(kMsgNoSwimmingMounted);
        return false;
    }

    m_bSwimming = swimming;
    // The clip that is playing belongs to the old way of moving and is interrupted.
    StartMove(true);
    return true;
}

// ---- Falling

bool CPlayer::UpdateFall(Vector3& position)
{
    // At 10 units a second, a frame of 0.05 seconds lowers the body by 0.5.
    const Vector3 lower = GetPosition() - Vector3{0, kFallSpeed * g_fFrameTime, 0};
    const float ground = HighestGroundAround(lower, m_chr.GetExtents().horizontalRadius);
    // Having no ground at all ends the fall as well, or the body would sink without end. The last
    // step is not taken, so the body stays at its height from the frame before.
    if (ground == kNoHeight || lower.y <= ground)
    {
        m_bFalling = false;
        return true;
    }

    position = lower;
    SetPosition(lower);
    return false;
}

bool CPlayer::IsAboveGround(const Vector3& position, float height) const
{
    const Vector3 probe{position.x, height + 0.05f, position.z};
    return probe.y - HighestGroundAround(probe, m_chr.GetExtents().horizontalRadius) > kStepDown;
}

// ---- The light step

void CPlayer::TickKnockMove()
{
    const TimePoint now = GetElapsedTime();
    // The local player's target is in its own move data, that of the others in m_vJumpTarget.
    if (Mover().IsMoving(now))
        FlyLightStep(Mover().GetPos(now), IsMyPlayer() ? g_pMyPlayer->m_move.destination : m_vJumpTarget);
    else
        EndLightStep(Mover().GetPos(now));
    TickMoveTrail();
}

void CPlayer::FlyLightStep(Vector3 position, const Vector3& target)
{
    const float distance = position.Distance(target);
    // Close to the target the heights are no longer corrected, and the flight ends where the mover
    // leads.
    if (distance > kTouchDownDistance)
    {
        const float ground = GroundHeight(position);
        // Only a floor at most 2 above lifts the body, so passing under a high bridge doesn't pull
        // it up. The terrain lifts it from any depth.
        if (position.y < ground && ground - position.y <= kFlightSnap)
            position.y = ground;
        position.y = std::max(position.y, TerrainHeight(position));
    }
    SetPosition(position);
    LookAtPos(Mover().GetSegmentAt(GetElapsedTime()), true);

    const bool landing = distance <= kLandingDistance;
    // The exchange stores the new state and compares it with the old, so the clip changes just
    // when the distance crosses 12 and is not restarted every frame.
    if (std::exchange(m_bLanding, landing) != landing)
        m_chr.SetAnimation(
            OwnOrNpcClip(landing ? light_step_clip::kLand : light_step_clip::kFly, npc_clip::kRun));
}

void CPlayer::EndLightStep(Vector3 position)
{
    Arrive();
    m_bLanding = false;

    const float ground = GroundHeight(position);
    // With ground 5 or more away the body keeps the height of the flight.
    if (std::abs(ground - position.y) < kLandingSnap)
        position.y = ground;
    SetPosition(position);

    if (!IsMyPlayer() || g_pMyPlayer->m_move.purpose != MovePurpose::ChainedLightStep)
        return;
    // The heights may differ even at the end of the chain, since the body has just been put on the ground.
    if (!g_pMyPlayer->m_move.lightStep.Flat().IsNear(position.Flat()))
        ChainLightStep(*g_pMyPlayer, position);
    // Comes after ChainLightStep, whose new move still copies the chained purpose. Reset here, the
    // next landing doesn't chain again by itself.
    g_pMyPlayer->m_move.purpose = MovePurpose::Plain;
}
