// The local player goes where it is told to, on foot or, over water and the like, by the light step.

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/world/J8Terrain.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/player/LightStep.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/PlayerHooks.h"

namespace
{
using tile_flag::kArcPassable;
using tile_flag::kWalkable;

constexpr float kShortestLightStep = 15;
constexpr float kSameHeadingCosine = 0.5f;

constexpr int32_t kMessageTooNearToLeap = 10093;
constexpr int32_t kMessageNoManaToLeap = 10094;
constexpr int32_t kMessageCannotRun = 50025;
}  // namespace

bool CMyPlayer::CanMoveTo(const Vector3& point) const
{
    // One entry for each run level from 0 to 3; a level beyond these passes without a look at the
    // tile.
    constexpr uint8_t kByRunLevel[] = {kWalkable, kWalkable | kArcPassable, kArcPassable, kArcPassable};
    const auto level = static_cast<size_t>(m_runLevel);
    if (level >= std::size(kByRunLevel) || HasTileFlags(GridCell::Of(point), kByRunLevel[level]))
        return true;
    g_pMsgMgr->ShowWarning(kMessageCannotGoThere);
    return false;
}

bool CMyPlayer::MoveToPoint(const Vector3& point)
{
    // A route may turn where a runner could not be sent by a click.
    if (!g_pTerrain || point.IsNear(Mover().GetPos(GetElapsedTime())) ||
        !g_pTerrain->IsInside(point.x, point.z))
        return false;
    // The result only says that the order was passed on: SetOff may leave it for later, and WalkTo
    // may still drop it.
    SetOff(point);
    return true;
}

void CMyPlayer::SetOff(const Vector3& point)
{
    // Ahead of the lock check, so that an order which has to wait ends the repeated attack too.
    m_attack.repeats = false;
    if (IsMotionLocked())
    {
        // WalkTo, which otherwise ends the following, is not reached on this path.
        m_iFollowSid = kNoSid;
        return SetClickCommand(ClickCommand::Walk, point);
    }
    // Set before WalkTo, because WalkStraightTo builds its track from the purpose and TryLightStep
    // may turn it into a run-up.
    m_move.purpose = MovePurpose::Plain;
    WalkTo(point);
}

void CMyPlayer::WalkTo(Vector3 point)
{
    // Called before the refusals below, so the hook hears of orders that come to nothing as well.
    if (m_moveMode == MoveMode::LightStep)
        g_PlayerHooks.lightStepOrdered();
    if (IsDyingOrDead() || HasBuffFlag() || IsMovementHeld())
        return;
    if (m_moveMode != MoveMode::Walk && IsCarrying())
        return g_pMsgMgr->ShowWarning(kMessageCannotRun);

    // Without mana for the light step the player runs, or stays on the leap.
    m_iFollowSid = kNoSid;
    const bool leaps = m_moveMode == MoveMode::LightStep && m_runLevel >= RunLevel::Middle;
    const bool lacksMana = m_runLevel != RunLevel::None && !HasTechniqueMana(leaps);
    if (lacksMana && leaps && IsBusy())
        return g_pMsgMgr->ShowWarning(kMessageNoManaToLeap);
    if (lacksMana)
    {
        ToggleRun(true);
        StopStateFX(StateSlot::MoveTrail);
    }

    if (HasBuff(BuffKind::Confused))
        FaceRandomly(point);
    // Compared after confusion has had its say, and at the present speed; a repeated order then
    // causes no new track and no new report.
    if (IsBusy() && !IsInSpecialAction() &&
        Mover().IsSameTarget(RecordTo(MoveKind::Path, point, m_fMoveSpeed)))
        return;
    // False from TryLightStep means either that the way is to be walked, or that point is now the
    // take-off point of a run-up. A change of mode for want of mana is passed on so that the move
    // is reported in any case.
    if (lacksMana || m_runLevel < RunLevel::Middle || !TryLightStep(point))
        WalkStraightTo(point, lacksMana);
}

void CMyPlayer::WalkStraightTo(const Vector3& point, bool inNewMode)
{
    const TrackRecord track = TrackTo(point, m_move.purpose);
    // Taken from the old destination, so it must come before m_move.destination is overwritten. A
    // turn of 45 degrees gives a cosine of about 0.71 and may wait for the regular report; one of
    // 90 degrees gives 0 and is reported at once.
    const Vector3 heading = (m_move.destination - GetPosition()).Flat().Normalized();
    if (track.start.Flat() == point.Flat() || !SetMove(track))
    {
        // No walk begins, so a purpose such as RunUp must not stay behind.
        m_move.purpose = MovePurpose::Plain;
        return;
    }
    m_move.destination = point;
    m_bArrived = false;

    // Within sixty degrees of the present heading, the next regular report will do for a plain walk.
    if (IsBusy() && !inNewMode && m_move.purpose == MovePurpose::Plain &&
        (point - track.start).Flat().Normalized().Dot(heading) >= kSameHeadingCosine)
        return SetActionState(ActionState::Moving);
    ReportMove();
    g_pLifeEntityMgr->SetActionOf(GetSID(),
                                  {ActionType::Move, kNoSid, -1, Mover().GetSegmentAt(GetElapsedTime())});
}

void CMyPlayer::SetSpeeds(float walk, float run)
{
    // Read before the base speeds change, to tell below whether the present mode is affected at
    // all.
    const float before = GetModeSpeed();
    const bool walks = IsBusy() && m_moveMode != MoveMode::LightStep && Mover().IsMoving(GetElapsedTime());
    const bool isHeld = (m_moveMode == MoveMode::Walk ? walk : run) <= 0;
    if (walks && isHeld)
        BreakOffMove();  // while it has a speed: others ignore a stop without one

    m_fBaseWalkSpeed = walk;
    m_fBaseRunSpeed = run;
    // The same target is tracked again at the new speed, and the flag forces a report even though
    // the heading is unchanged.
    if (walks && !isHeld && GetModeSpeed() != before)
        WalkStraightTo(Mover().GetTarget(), true);
}

MoveRecord CMyPlayer::RecordTo(MoveKind kind, const Vector3& point, float speed) const
{
    return {kind, Mover().GetPos(GetElapsedTime()), point, speed};
}

// ---- The light step

bool CMyPlayer::TryLightStep(Vector3& point)
{
    // True means that the order is dealt with, be it by a leap or by a warning; false leaves the
    // walking to WalkTo.
    MoveRecord record = RecordTo(MoveKind::Arc, point, m_fBaseRunSpeed);
    const GridCell from = GridCell::Of(record.start);
    const GridCell to = GridCell::Of(point);
    // Both ends must be passable by arc, and at least one must not be walkable; between two
    // walkable tiles the player stays on foot.
    if (!HasTileFlags(from, kArcPassable) || !HasTileFlags(to, kArcPassable) ||
        (HasTileFlags(from, kWalkable) && HasTileFlags(to, kWalkable)))
        return false;

    if (m_moveMode == MoveMode::LightStep && record.start.Distance(point) < kShortestLightStep)
        g_pMsgMgr->ShowWarning(kMessageTooNearToLeap);
    else if (IsWithinTechniqueRange(point))
        Leap(record, MovePurpose::Plain, kMessageCannotGoThere);
    else
    {
        // Kept for the later leap, since the move that begins now ends short of it or is only one
        // leg.
        m_move.lightStep = point;
        if (HasTileFlags(from, kWalkable))
        {
            // Out of range but on walkable ground: the player first walks to the end of the
            // clamped move, which replaces point for the caller.
            ClampTechniqueMove(record);
            m_move.purpose = MovePurpose::RunUp;
            point = record.end;
            return false;
        }
        Leap(record, MovePurpose::ChainedLightStep, kMessageTooFarToLeap);
    }
    return true;
}

void CMyPlayer::Leap(MoveRecord record, MovePurpose purpose, int32_t refusal)
{
    // Destination and purpose are written only once the move is accepted, so a refusal leaves both
    // as they were.
    if (!(m_moveMode == MoveMode::LightStep ? MoveWithSlide(record) : SetMoveTarget(record)))
        return g_pMsgMgr->ShowWarning(refusal);

    m_move.destination = record.end;
    // Must precede SendRunMove, as the move request carries the purpose.
    m_move.purpose = purpose;
    SendRunMove();
    Mover().MoveTo(record, GetElapsedTime());
    g_pLifeEntityMgr->SetActionOf(GetSID(), {ActionType::LightStep, kNoSid, -1, record.end});
    m_bArrived = false;
}
