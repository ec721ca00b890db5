// The local player moves at once, and tells the server as it goes.

#include "base/Clock.h"
#include "base/Random.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/NoHeight.h"
#include "net/EntryWait.h"
#include "world/GameEng.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/movement/Portals.h"
#include "world/movement/WorldHeight.h"
#include "world/player/LightStep.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/SkillBook.h"

namespace
{
constexpr int kMsgTooShortAWay = 10096;

constexpr float kStepHeight = 1;
constexpr float kShortestSlide = 2;
constexpr int kWalkTries = 7;
constexpr float kRegionCellSize = 32;

// Tile areas that the server wants to hear of once the player stands in one.
constexpr uint16_t kFirstReportedArea = 10000;
constexpr uint16_t kLastReportedArea = 19999;

bool CrossesPortal(const Vector3& from, const Vector3& to)
{
    const Vector3 step = (to - from).Flat().Normalized() * kTileSize;
    const int steps = ToInt(from.FlatDistance(to) / kTileSize) + 1;
    for (int i = 1; i <= steps; ++i)
        if (const Tile* tile = g_pPathGrid->GetTileAt(i < steps ? from + step * static_cast<float>(i) : to);
            tile && IsPortal(tile->area))
            return true;
    return false;
}
}  // namespace

// ---- Orders to the mover

bool CMyPlayer::SetMove(const TrackRecord& track)
{
    if (CGameEng* engine = g_pGameEng; engine && engine->GetCameraMode() == CameraMode::Returning)
    {
        engine->SetCameraMode(CameraMode::Returning);
        engine->ResetCameras();
    }

    // What keeps the body where it is would let the move go on without it. At speed 0 it would be there at
    // once.
    const bool leadsAway = track.start.Flat() != track.end.Flat();
    if (IsLeaping() || (leadsAway && (track.speed <= 0 || !GivesWayTo(ActionType::Move))))
        return false;
    // A refused track leaves the one before it running, with its destination and purpose.
    if (!Mover().MoveTo({MoveKind::Path, track.start, track.end, track.speed}, GetElapsedTime()))
        return false;

    m_vMoveStart = track.start;
    m_fMoveStart = track.startTime;
    m_fMoveSpeed = track.speed;
    m_moveMode = track.mode;
    m_move.destination = track.end;
    m_move.purpose = static_cast<MovePurpose>(track.purpose);
    return true;
}

bool CMyPlayer::SetMoveTarget(const MoveRecord& record)
{
    return record.speed > 0 && Mover().SetAction(record, GetElapsedTime());
}

bool CMyPlayer::MoveWithSlide(MoveRecord& record)
{
    if (!SetMoveTarget(record))
        return false;

    const Vector3 start = record.start + Vector3{0, kStepHeight, 0};
    if (Vector3 probe = record.end; g_pShapeMgr && g_pShapeMgr->CheckCollision(probe, start))
        record.end += (start - record.end).Flat().Normalized();
    if (record.end.Distance(start) <= kShortestSlide)
        g_pMsgMgr->ShowWarning(kMsgTooShortAWay);
    return true;
}

void CMyPlayer::StopMoveHere()
{
    const TimePoint now = GetElapsedTime();
    const Vector3 here = Mover().GetPos(now);
    Mover().MoveTo(MoveRecord::StandAt(GetMotion() == Motion::LightStep ? OnGround(here) : here), now);
}

void CMyPlayer::BreakOffMove()
{
    if (IsLeaping())
        return;
    const bool endsEarly = Mover().IsMoving(GetElapsedTime());
    StopMoveHere();
    // The server has been told of the whole way. It knows by itself where it has felled the player.
    if (endsEarly && !IsDyingOrDead())
        ReportMove(MoveReport::StopNow);
}

void CMyPlayer::Teleport(const Vector3& position)
{
    if (!Mover().MoveTo(MoveRecord::StandAt(position), GetElapsedTime()))
        return;

    SetPosition(position);
    m_move.destination = position;
    m_move.isUntold = false;
    m_vMoveStart = position;  // where a leap on to a game board ends
    m_fSkillMoveSpeed = 0;    // a dash would lead on from there
    if (g_pGameEng)
        g_pGameEng->ResetCameras();
    if (const std::optional<float> yaw = std::exchange(m_pendingYaw, std::nullopt))
        SetYaw(*yaw, true);
}

float CMyPlayer::GetModeSpeed() const
{
    switch (m_moveMode)
    {
    case MoveMode::Walk: return m_fBaseWalkSpeed;
    case MoveMode::Run:
    case MoveMode::LightStep: return m_fBaseRunSpeed;
    default: return 0;
    }
}

TrackRecord CMyPlayer::TrackTo(const Vector3& end, MovePurpose purpose) const
{
    const TimePoint now = GetElapsedTime();
    return {.start = Mover().GetPos(now),
            .end = end,
            .speed = GetModeSpeed(),
            .startTime = now,
            .mode = m_moveMode,
            .purpose = static_cast<uint8_t>(purpose)};
}

TrackRecord CMyPlayer::TrackInPlace() const
{
    TrackRecord track = TrackTo(Mover().GetPos(GetElapsedTime()), m_move.purpose);
    track.speed = 0;
    return track;
}

// ---- Walking

void CMyPlayer::ReportMove(MoveReport report)
{
    m_move.reportTime = TimePoint{std::trunc(GetElapsedTime().Seconds())};
    SendMove(report);
    m_move.isUntold = g_EntryWait.awaitsAnswer;
    m_move.reported = Mover().GetSegmentAt(GetElapsedTime());
}

bool CMyPlayer::StartWalk(const Vector3& point, MovePurpose purpose)
{
    // Whoever sits gets up first.
    if (IsDyingOrDead() || m_bMeditating || HasBuffFlag() || !SetMove(TrackTo(point, purpose)))
        return false;

    m_iFollowSid = kNoSid;
    m_bArrived = false;
    ReportMove();
    GiveAction({.type = ActionType::Move, .point = Mover().GetSegmentAt(GetElapsedTime())});
    return true;
}

void CMyPlayer::WalkToward(const Vector3& point, int spread)
{
    if (IsBusy())
        return;

    for (int attempt = 0; attempt < kWalkTries; ++attempt)
    {
        if (!MoveRandomly(point, static_cast<float>(1 + Random::Below(spread))))
            continue;

        // Nobody leaves the zone by chance.
        const Vector3 goal = Mover().GetRecord().end;
        if (CrossesPortal(GetPosition(), goal))
            continue;
        if (GridCell::Of(goal) != GridCell::Of(GetPosition()))
            StartWalk(goal, m_move.purpose);
        return;
    }
}

void CMyPlayer::FaceRandomly(Vector3& point)
{
    const float distance = point.FlatDistance(GetPosition());
    SetYaw(ToRadians(static_cast<float>(Random::Below(360))), true);

    const Vector3 ahead = GetPosition() + GetDirection() * distance;
    point = {ahead.x, point.y, ahead.z};
}

bool CMyPlayer::CanStandAt(const Vector3& point, float height) const
{
    return TerrainHeight(point) < height && height <= point.y + kStepHeight;
}

bool CMyPlayer::FollowGround(Vector3& position)
{
    const Vector3 direction = (m_move.destination - GetPosition()).Flat().Normalized();
    position = GetPosition() + direction * (m_fMoveSpeed * g_fFrameTime);
    if (g_pGameEng->GetCameraMode() != CameraMode::Follow && CheckMoveBlocked(direction, position))
        return true;

    const float terrain = TerrainHeight(position);
    const float floor = g_pShapeMgr ? g_pShapeMgr->GetHeight(position, position.y) : kNoHeight;
    const bool onObject =
        CanStandAt(position, floor) || std::abs(floor - position.y) < std::abs(terrain - position.y);
    if (std::exchange(m_bOnObject, onObject) && !onObject)
        StartMove(true);

    const float ground = onObject ? floor : terrain;
    if (position.y - ground <= kStepHeight)
        position.y = ground;
    else
        m_bFalling = ground != kNoHeight;
    SetPosition(position);
    return false;
}

// ---- Where the player is

bool CMyPlayer::UpdateGridCell()
{
    const CGameEng& engine = *g_pGameEng;
    const bool fliesOff = engine.IsFreeCamera() || engine.IsPlayingPath();
    const GridCell cell =
        GridCell::Of(fliesOff ? engine.GetFreeCameraPosition() : GetPosition(), kRegionCellSize);
    return std::exchange(m_regionCell, cell) != cell;
}

void CMyPlayer::CheckAreaRequest()
{
    const Tile* tile = g_pPathGrid ? g_pPathGrid->GetTileAt(GetPosition()) : nullptr;
    if (!tile)
        return;

    // The way is reported once a second, so that a walk may end in a portal before the next report.
    const bool isReported = tile->area >= kFirstReportedArea && tile->area <= kLastReportedArea;
    const bool isPortal = IsPortal(tile->area);
    if (!isReported && !isPortal)
        m_requestedArea = 0;
    else if (!IsBusy() && m_requestedArea == 0)
        RequestArea(tile->area);
    // A portal may lead into another one, which must not send the player back.
    else if (!IsBusy())
        m_requestedArea = tile->area;

    // Whoever is refused by a portal may have walked out of it before the answer.
    if (m_move.isUntold && !isPortal && !g_EntryWait.awaitsAnswer)
        ReportMove(IsBusy() ? MoveReport::GoOn : MoveReport::StopNow);
}

bool CMyPlayer::RequestArea(uint16_t area)
{
    if (g_EntryWait.awaitsAnswer || area == m_requestedArea)
        return false;
    RequestPortal(area);
    m_requestedArea = area;
    return true;
}

// ---- The light step

void CMyPlayer::JumpToStoredPoint()
{
    m_move.purpose = MovePurpose::Plain;

    const TimePoint now = GetElapsedTime();
    const MoveRecord jump{MoveKind::Arc, Mover().GetPos(now), m_move.lightStep, m_fBaseRunSpeed};
    const bool inRange = IsWithinTechniqueRange(m_move.lightStep);
    m_bArrived = false;
    // On the way it may have run out of mana, or begun to walk.
    if (m_runLevel < RunLevel::Middle || HasBuffFlag() || IsMovementHeld())
        return StopStateFX(StateSlot::MoveTrail);
    if (!inRange || !SetMoveTarget(jump))
    {
        g_pMsgMgr->ShowWarning(inRange ? kMessageCannotGoThere : kMessageTooFarToLeap);
        return StopStateFX(StateSlot::MoveTrail);
    }

    m_move.destination = m_move.lightStep;
    SendRunMove();
    Mover().MoveTo(jump, now);
    GiveAction({.type = ActionType::LightStep, .point = m_move.lightStep});
}

void CMyPlayer::TickJump()
{
    MoveUpdate();
    if (m_bArrived)
        JumpToStoredPoint();
}
