#include "procedures/MainInput.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/world/J8Terrain.h"
#include "input/HotkeyMgr.h"
#include "net/EntryWait.h"
#include "procedures/GameProc.h"
#include "ui/Attention.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/movement/Following.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

namespace
{
using tile_flag::kArcPassable;
using tile_flag::kWalkable;

constexpr float kReportSeconds = 1;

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
    const GridCell centre = GridCell::Of(point);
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
                if (HasTileFlags(cell, kWalkable) && cosine >= bestCosine)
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

// On the bridge or under it, as one gets there by going straight on.
Vector3 StraightAhead(const Vector3& start, const Vector3& point)
{
    return g_pPathGrid->OnWalk(start, point, point);
}

// Whether one can only walk there by going elsewhere first, if at all.
bool IsOutOfTheWay(const Vector3& start, const Vector3& point)
{
    constexpr float kLongestDetour = 1.5f;  // as a share of the way as the crow flies
    const PathRoute route = g_pPathGrid->FindPath(start, StraightAhead(start, point));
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
    for (float way = kStep; way <= distance && HasTileFlags(GridCell::Of(start + direction * way), kWalkable);
         way += kStep)
        last = start + direction * way;
    return last;
}

// Where the way straight on ends, another one may lead further ahead: along a fence, a wall or a bank.
Vector3 FurthestPointAhead(const Vector3& start, const Vector3& direction, float distance)
{
    constexpr float kWidest = ToRadians(65);
    constexpr float kStep = ToRadians(5);
    constexpr float kLookAside = 10;
    constexpr float kShortestAside = 6;  // or it only leads slantwise at the wall
    Vector3 furthest = LastOpenPointAhead(start, direction, distance);
    float way = (furthest - start).Dot(direction) + kTileSize / 2;
    for (float angle = kStep; angle < kWidest + kStep / 2; angle += kStep)
    {
        for (const float turn : {-angle, angle})
        {
            const Vector3 aside = direction * Matrix44::RotationY(turn);
            const Vector3 point = LastOpenPointAhead(start, aside, kLookAside);
            const float ahead = (point - start).Dot(direction);
            if (ahead > way && point.FlatDistance(start) >= kShortestAside)
            {
                furthest = point;
                way = ahead;
            }
        }
    }
    return furthest;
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

bool MainInput::MayUseMoveKeys()
{
    const CMyPlayer& me = *g_pMyPlayer;
    return g_EntryWait.IsWorldShown() && !g_pFocusedEdit && !g_pHouseSiteMgr->IsActive() &&
           !me.IsMotionLocked() && g_pUIHandler->IsWorldInputFree() && !CGameProc::s_pEng->IsFreeCamera() &&
           !me.m_bMeditating && !me.m_classChange.presenting && !me.HasBuffFlag();
}

// A held key asks again once a second, or just before the walk that it has asked for would end, and after
// that.
bool MainInput::IsMoveKeyDue() const
{
    const TimePoint now = GetElapsedTime();
    const CMoveController& mover = g_pMyPlayer->Mover();
    const bool ends = g_pMyPlayer->m_move.purpose == MovePurpose::Plain && !g_pMyPlayer->AwaitsAnswer() &&
                      !mover.IsMoving(now + 2 * g_fFrameTime);
    return now - m_fMoveKeyTime >= (ends ? kReportSeconds / 2 : kReportSeconds);
}

void MainInput::KeyboardMove()
{
    constexpr float kLookAhead = 1.2f;
    constexpr float kShortestLookAhead = 1.5f * kTileSize;
    CMyPlayer& me = *g_pMyPlayer;
    if (!MayUseMoveKeys())
    {
        // A key that is let go meanwhile asks for no last step, and one that is still held asks anew.
        if (std::exchange(m_byPrevMoveKeys, uint8_t{0}) != 0 && me.m_click.command == ClickCommand::Walk)
            me.SetClickCommand(ClickCommand::None);
        return;
    }

    const uint8_t keys = HeldMoveKeys();
    const uint8_t before = std::exchange(m_byPrevMoveKeys, keys);
    if (keys == 0 && before == 0)
        m_bMoveKeyWarned = false;
    if (keys == before && (keys == 0 || !IsMoveKeyDue()))
        return;
    m_fMoveKeyTime = GetElapsedTime();

    // Letting go takes one last short step. Whoever is slowed still asks for the next tile.
    const bool fast = me.m_moveMode == MoveMode::FastRun || me.m_moveMode == MoveMode::LightStep;
    const float distance =
        keys == 0 ? kLookAhead
                  : std::max(kLookAhead * me.GetModeSpeed() * (fast ? 3 : 1), kShortestLookAhead);
    const Vector3 direction = DirectionOf(keys != 0 ? keys : before);
    const Vector3 start = me.Mover().GetPos(GetElapsedTime());
    Vector3 point = start + direction * distance;
    if (keys == 0)
        point = GridCellCentre(LastOpenPointAhead(start, direction, distance));  // and not round a corner
    else if (!HasTileFlags(GridCell::Of(point), kWalkable))
        point = OpenCellNear(start, point, direction);
    // A held key leads up to a river, not off to its bridge.
    const bool isWalk =
        HasTileFlags(GridCell::Of(start), kWalkable) && HasTileFlags(GridCell::Of(point), kWalkable);
    if ((isWalk || me.m_runLevel < RunLevel::Middle) && IsOutOfTheWay(start, point))
        point = keys != 0 ? FurthestPointAhead(start, direction, distance)
                          : LastOpenPointAhead(start, direction, distance);
    if ((keys != 0 && GridCell::Of(point) == GridCell::Of(start)) || !g_pTerrain->IsInside(point.x, point.z))
        return;

    if (!HasTileFlags(GridCell::Of(point), FlagsForKeyboard(me.m_moveMode)))
    {
        if (!std::exchange(m_bMoveKeyWarned, true))
            g_pMsgMgr->ShowWarning(kMessageCannotGoThere);
        return;
    }
    me.SetOff(StraightAhead(start, point));
}

void MainInput::CloseWhatIsLeftBehind()
{
    constexpr float kFarAway = 16;
    constexpr uint32_t kLeftBehind = while_open::kClosesOnLeaving | while_open::kClosesFarAway;
    const Vector3& here = g_pMyPlayer->GetPosition();
    const CUIPersonShop* stall = g_pUIHandler->IfVisible<CUIPersonShop>();
    if (!IsAnyOpen(kLeftBehind) && !(g_pMsgBox && g_pMsgBox->Holds(Asker::Npc)))
        m_servicePlace.reset();
    else if (m_servicePlace && here.FlatDistance(*m_servicePlace) > kFarAway)
    {
        const OthersAct way;  // which may have begun long ago
        HideWindows(kLeftBehind);
    }
    // Whoever visits a stall may still be walking up to it, and only a jump leads away from there.
    else if (!m_servicePlace || (stall && stall->IsVisitorView()))
        m_servicePlace = here;
}

void MainInput::ReportMovement()
{
    CMyPlayer& me = *g_pMyPlayer;
    if (GetElapsedTime() <= me.m_move.reportTime + kReportSeconds)
        return;
    if (me.m_iFollowSid != kNoSid)
        return CatchUpWithLeader();
    if (!me.IsBusy())
        return;

    if (me.GetActionState() == ActionState::LightStep)
    {
        me.m_move.reportTime = TimePoint{std::trunc(GetElapsedTime().Seconds())};
        SendRunMove();
        return;
    }
    me.ReportMove();
}
