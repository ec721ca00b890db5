#include "procedures/MainInput.h"

#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "engine/world/J8Terrain.h"
#include "input/HotkeyMgr.h"
#include "procedures/GameProc.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/player/LightStep.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

namespace
{
using tile_flag::kArcPassable;
using tile_flag::kWalkable;

constexpr float kReportSeconds = 1;
constexpr float kFollowDistance = 2;
constexpr float kShortestLightStep = 15;
constexpr float kSameHeadingCosine = 0.5f;

constexpr int32_t kMessageTooNearToLeap = 10093;
constexpr int32_t kMessageNoManaToLeap = 10094;
constexpr int32_t kMessageCannotGoThere = 19005;
constexpr int32_t kMessageTooFarToLeap = 19006;
constexpr int32_t kMessageCannotRun = 50025;

GridCell CellOf(const Vector3& point)
{
    return {ToInt(point.x / kTileSize), ToInt(point.z / kTileSize)};
}

bool HasFlags(GridCell cell, uint8_t flags)
{
    return (g_pTerrain->GetTileFlags(cell.x, cell.z) & flags) == flags;
}

MoveRecord RecordTo(MoveKind kind, const Vector3& point, float speed)
{
    return {kind, g_pMyPlayer->Mover().GetPos(GetElapsedTime()), point, speed};
}

// False when the move is refused. Without mana for the light step the player runs, or stays on the leap.
bool AffordLightStep(bool& changedMode)
{
    CMyPlayer& me = *g_pMyPlayer;
    const bool leaps = me.m_moveMode == MoveMode::LightStep && me.m_iMyMoveMode >= RunLevel::Middle;
    if (me.m_iMyMoveMode == RunLevel::None || HasTechniqueMana(leaps))
        return true;
    if (leaps && me.IsBusy())
    {
        g_pMsgMgr->ShowWarning(kMessageNoManaToLeap);
        return false;
    }
    me.ToggleRun(true);
    me.StopStateFX(StateSlot::MoveTrail);
    changedMode = true;
    return true;
}

void Leap(MoveRecord record, MovePurpose purpose, int32_t refusal)
{
    CMyPlayer& me = *g_pMyPlayer;
    if (!(me.m_moveMode == MoveMode::LightStep ? me.MoveWithSlide(record) : me.SetMoveTarget(record)))
        return g_pMsgMgr->ShowWarning(refusal);

    me.m_move.destination = record.end;
    me.m_move.purpose = purpose;
    SendRunMove();
    me.Mover().MoveTo(record, GetElapsedTime());
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::LightStep, kNoSid, -1, record.end});
}

// Over water and the like the light step takes over. False when a walk is left: to `point`, where it takes
// off.
bool TryLightStep(Vector3& point)
{
    CMyPlayer& me = *g_pMyPlayer;
    MoveRecord record = RecordTo(MoveKind::Arc, point, me.m_fBaseRunSpeed);
    const GridCell from = CellOf(record.start);
    const GridCell to = CellOf(point);
    if (!HasFlags(from, kArcPassable) || !HasFlags(to, kArcPassable) ||
        (HasFlags(from, kWalkable) && HasFlags(to, kWalkable)))
        return false;

    if (me.m_moveMode == MoveMode::LightStep && record.start.Distance(point) < kShortestLightStep)
        g_pMsgMgr->ShowWarning(kMessageTooNearToLeap);
    else if (IsWithinTechniqueRange(point))
        Leap(record, MovePurpose::Plain, kMessageCannotGoThere);
    else
    {
        me.m_move.lightStep = point;
        if (HasFlags(from, kWalkable))
        {
            ClampTechniqueMove(record);
            me.m_move.purpose = MovePurpose::RunUp;
            point = record.end;
            return false;
        }
        Leap(record, MovePurpose::ChainedLightStep, kMessageTooFarToLeap);
    }
    return true;
}

// Bit 0 left, 1 right, 2 forward, 3 back.
uint8_t HeldMoveKeys()
{
    uint8_t keys = 0;
    uint8_t bit = 1;
    for (const Hotkey hotkey : {Hotkey::MoveLeft, Hotkey::MoveRight, Hotkey::MoveForward, Hotkey::MoveBack})
    {
        if (g_HotkeyMgr.IsDown(hotkey) && !g_HotkeyMgr.TakeKeyFlag(hotkey))
            keys |= bit;
        bit <<= 1;
    }
    return keys;
}

Vector3 DirectionOf(uint8_t keys)
{
    const Vector3 forward = CGameProc::s_pEng->GetCamera().GetDirection();
    const Vector3 right = Vector3{0, 1, 0}.Cross(forward).Normalized();
    const auto held = [keys](int bit) { return static_cast<float>(keys >> bit & 1); };
    return (right * (held(1) - held(0)) + forward * (held(2) - held(3))).Flat().Normalized();
}

// In the nearest ring of cells round a blocked point that has any, the open one that lies most nearly ahead.
Vector3 OpenCellNear(const Vector3& start, const Vector3& point, const Vector3& direction)
{
    const GridCell centre = CellOf(point);
    const int reach = ToInt(start.FlatDistance(point) / kTileSize);
    for (int ring = 1; ring <= std::max(reach, 1); ++ring)
    {
        std::optional<Vector3> best;
        float bestCosine = 0;
        for (int dx = -ring; dx <= ring; ++dx)
        {
            for (int dz = -ring; dz <= ring; dz += std::abs(dx) == ring ? 1 : 2 * ring)
            {
                const GridCell cell = {centre.x + dx, centre.z + dz};
                const Vector3 corner = {cell.x * kTileSize, point.y, cell.z * kTileSize};
                const float cosine = (corner - start).Flat().Normalized().Dot(direction);
                if (HasFlags(cell, kWalkable) && cosine >= bestCosine)
                {
                    best = corner;
                    bestCosine = cosine;
                }
            }
        }
        if (best)
            return *best;
    }
    return point;
}

// Whether one can only walk there by going elsewhere first, if at all.
bool IsOutOfTheWay(const Vector3& start, const Vector3& point)
{
    constexpr float kLongestDetour = 1.5f;  // as a share of the way as the crow flies
    const PathRoute route = g_pPathGrid->FindPath(start, point);
    if (route.empty())
        return true;

    float length = 0;
    for (size_t i = 1; i < route.size(); ++i)
        length += route[i - 1].cell.Centre().FlatDistance(route[i].cell.Centre());
    return length > kLongestDetour * route.front().cell.Centre().FlatDistance(route.back().cell.Centre());
}

Vector3 LastOpenPointAhead(const Vector3& start, const Vector3& direction, float distance)
{
    constexpr float kStep = kTileSize / 2;
    Vector3 last = start;
    for (float way = kStep; way <= distance && HasFlags(CellOf(start + direction * way), kWalkable);
         way += kStep)
        last = start + direction * way;
    return last;
}

uint8_t FlagsForKeyboard(MoveMode mode)
{
    switch (mode)
    {
    case MoveMode::Walk: return kWalkable;
    case MoveMode::Run: return kWalkable | kArcPassable;
    case MoveMode::LightStep: return kArcPassable;
    default: return 0;
    }
}
}  // namespace

bool MainInput::CanMoveTo(const Vector3& point) const
{
    constexpr uint8_t kByRunLevel[] = {kWalkable, kWalkable | kArcPassable, kArcPassable, kArcPassable};
    const auto level = static_cast<size_t>(g_pMyPlayer->m_iMyMoveMode);
    if (level >= std::size(kByRunLevel) || HasFlags(CellOf(point), kByRunLevel[level]))
        return true;
    g_pMsgMgr->ShowWarning(kMessageCannotGoThere);
    return false;
}

bool MainInput::MoveToPoint(const Vector3& point)
{
    if (point.IsNear(g_pMyPlayer->Mover().GetPos(GetElapsedTime())) ||
        !g_pTerrain->IsInside(point.x, point.z) || !CanMoveTo(point))
        return false;
    SetOff(point);
    return true;
}

void MainInput::SetOff(const Vector3& point)
{
    g_pMyPlayer->m_attack.repeats = false;
    g_pMyPlayer->m_move.purpose = MovePurpose::Plain;
    WalkTo(point);
}

void MainInput::WalkTo(Vector3 point)
{
    CMyPlayer& me = *g_pMyPlayer;
    if (me.m_moveMode == MoveMode::LightStep)
        g_pUIHandler->GetChatMgr()->HideListSettings();
    if (me.IsDyingOrDead())
        return;
    if (me.m_moveMode != MoveMode::Walk && me.IsCarrying())
        return g_pMsgMgr->ShowWarning(kMessageCannotRun);

    me.m_iFollowSid = kNoSid;
    bool changedMode = false;
    if (!AffordLightStep(changedMode))
        return;
    if (me.HasBuff(BuffKind::Confused))
        me.FaceRandomly(point);
    if (me.IsBusy() && me.Mover().IsSameTarget(RecordTo(MoveKind::Path, point, me.m_fMoveSpeed)))
        return;
    if (!changedMode && me.m_iMyMoveMode >= RunLevel::Middle && TryLightStep(point))
        return;

    const TrackRecord track = me.TrackTo(point, me.m_move.purpose);
    const Vector3 heading = (me.m_move.destination - me.GetPosition()).Flat().Normalized();
    if (track.start.Flat() == point.Flat() || !me.SetMove(track))
    {
        me.m_move.purpose = MovePurpose::Plain;
        return;
    }
    me.m_move.destination = point;
    me.m_bArrived = false;

    // Within sixty degrees of the present heading, the next regular report will do for a plain walk.
    if (me.IsBusy() && !changedMode && me.m_move.purpose == MovePurpose::Plain &&
        (point - track.start).Flat().Normalized().Dot(heading) >= kSameHeadingCosine)
        return me.SetActionState(ActionState::Moving);
    me.ReportMove();
    g_pLifeEntityMgr->SetActionOf(me.GetSID(),
                                  {ActionType::Move, kNoSid, -1, me.Mover().GetSegmentAt(GetElapsedTime())});
}

bool MainInput::KeyboardMove()
{
    constexpr float kLookAhead = 1.2f;
    CMyPlayer& me = *g_pMyPlayer;
    if (me.IsMotionLocked() || g_pUIHandler->IsAnyVisible<CUIBoardGame>() ||
        !g_pUIHandler->IsWorldInputFree())
        return false;
    if (CGameProc::s_pEng->IsFreeCamera())
        return true;
    if (me.m_bActionLoop || me.m_classChange.presenting)
        return false;

    const uint8_t keys = HeldMoveKeys();
    const uint8_t before = std::exchange(m_byPrevMoveKeys, keys);
    if (keys == 0 && before == 0)
        return m_bMoveKeyWarned = false;
    if (keys == before && GetElapsedTime() - m_fMoveKeyTime < kReportSeconds)
        return false;
    m_fMoveKeyTime = GetElapsedTime();

    // Letting go takes one last short step.
    const bool fast = me.m_moveMode == MoveMode::FastRun || me.m_moveMode == MoveMode::LightStep;
    const float distance = kLookAhead * (keys == 0 ? 1 : me.GetModeSpeed() * (fast ? 3 : 1));
    const Vector3 direction = DirectionOf(keys != 0 ? keys : before);
    const Vector3 start = me.Mover().GetPos(GetElapsedTime());
    Vector3 point = start + direction * distance;
    if (!HasFlags(CellOf(point), kWalkable))
        point = OpenCellNear(start, point, direction);
    // A held key leads up to a river, not off to its bridge.
    if (me.m_iMyMoveMode < RunLevel::Middle && IsOutOfTheWay(start, point))
        point = LastOpenPointAhead(start, direction, distance);
    if ((keys != 0 && CellOf(point) == CellOf(start)) || !g_pTerrain->IsInside(point.x, point.z))
        return false;

    if (!HasFlags(CellOf(point), FlagsForKeyboard(me.m_moveMode)))
    {
        if (!std::exchange(m_bMoveKeyWarned, true))
            g_pMsgMgr->ShowWarning(kMessageCannotGoThere);
        return false;
    }
    SetOff(point);
    return true;
}

void MainInput::ReportMovement()
{
    CMyPlayer& me = *g_pMyPlayer;
    if (GetElapsedTime() <= me.m_move.reportTime + kReportSeconds)
        return;
    if (me.m_iFollowSid != kNoSid)
        return Follow();
    if (!me.IsBusy())
        return;

    if (me.GetActionState() == ActionState::LightStep)
    {
        me.m_move.reportTime = std::trunc(GetElapsedTime());
        SendRunMove();
        return;
    }
    me.ReportMove();
}

void MainInput::Follow()
{
    CMyPlayer& me = *g_pMyPlayer;
    const CLifeEntity* leader = g_pLifeEntityMgr->Find(me.m_iFollowSid);
    if (!leader || !leader->IsOnTheMove())
        return;

    const Vector3 point =
        leader->GetPosition() - (leader->GetPosition() - me.GetPosition()).Normalized() * kFollowDistance;
    TrackRecord track = me.TrackTo(point, MovePurpose::Plain);
    track.speed = me.m_fBaseWalkSpeed;
    if (me.Mover().IsSameTarget(RecordTo(MoveKind::Path, point, me.m_fMoveSpeed)) || !me.SetMove(track))
        return;

    me.m_move.destination = point;
    if (me.IsBusy())
        return me.SetActionState(ActionState::Moving);
    me.ReportMove();
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Move, kNoSid, -1, point});
}
