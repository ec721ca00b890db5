/*
 * Walks the local player to a distant point by giving it the path follower's waypoints one at a
 * time. AutoMoveTo starts the route, and Tick fetches each waypoint and keeps it in m_legEnd.
 * Comparing that with the mover's target tells whether the body still follows this walk. Until
 * SetUp has made the follower, AutoMoveTo accepts a goal but starts nothing.
 */
#include "world/player/AutoMove.h"

#include "base/Clock.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathFollower.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"

CAutoMove::CAutoMove(CMyPlayer& me) : m_me(me) {}

CAutoMove::~CAutoMove() = default;

void CAutoMove::SetUp()
{
    m_pathFollower = std::make_unique<CPathFollower>();
}

bool CAutoMove::IsAutoMoving() const
{
    return m_pathFollower && m_pathFollower->IsActive();
}

bool CAutoMove::MayGoOn() const
{
    return !g_PlayerHooks.isHeld() && !m_me.m_bMeditating && !m_me.m_classChange.presenting &&
           !m_me.IsDyingOrDead();
}

// By a skill, a blow or a leap on the way.
bool CAutoMove::IsDelayed() const
{
    // A waiting Walk click to the very end of this leg means that the leg will be taken up again,
    // so the walk is only delayed.
    const WaitingClick& click = m_me.m_click;
    const bool goesOnAfterwards = m_legEnd && click.command == ClickCommand::Walk && click.goal &&
                                  click.goal->Flat() == m_legEnd->Flat();
    return goesOnAfterwards || m_me.IsMotionLocked() || m_me.IsLeaping();
}

bool CAutoMove::IsOnItsWay() const
{
    // Before the first waypoint there is no target to compare, so it is enough that the player is
    // not busy.
    return m_legEnd ? m_me.Mover().GetTarget().Flat() == m_legEnd->Flat() : !m_me.IsBusy();
}

bool CAutoMove::AutoMoveTo(const Vector3& goal)
{
    if (!MayGoOn() || m_me.IsLeaping() || !m_me.CanMoveTo(goal))
        return false;
    if (!m_pathFollower)
        return true;
    // A second click on the same place delays nothing.
    const bool isAlone = m_me.m_click.command == ClickCommand::None && !m_me.m_attack.repeats;
    if (IsAutoMoving() && GridCell::Of(goal) == m_goal && !IsDelayed() && IsOnItsWay() && isAlone)
        return true;

    m_goal = GridCell::Of(goal);
    StopAutoMove();
    StopBody();
    m_me.m_attack.repeats = false;
    m_me.SetClickCommand(ClickCommand::None);
    // The body has yet to come to where it has been stopped, which may be the next tile.
    return m_pathFollower->Start(OnGround(m_me.Mover().GetPos(GetElapsedTime())), goal);
}

void CAutoMove::StopAutoMove()
{
    m_legEnd.reset();
    if (m_pathFollower)
        m_pathFollower->Reset();
}

void CAutoMove::SetOffAgain()
{
    if (m_legEnd)
        m_me.MoveToPoint(*m_legEnd);
}

void CAutoMove::StopBody()
{
    m_me.m_iFollowSid = kNoSid;
    m_me.m_move.purpose = MovePurpose::Plain;
    m_me.BreakOffMove();
}

void CAutoMove::Tick()
{
    // A delay has to be tested first: the mover's target may differ meanwhile, and the next test
    // would end the walk.
    if (!IsAutoMoving() || IsDelayed())
        return;
    // Here the body has another order and keeps it. When the player's state forbids walking, the
    // body is stopped as well.
    if (!IsOnItsWay())
        return StopAutoMove();
    if (!MayGoOn())
    {
        StopAutoMove();
        return StopBody();
    }
    if (!m_pathFollower->Tick())
        return;

    Vector3 waypoint;
    if (!m_pathFollower->NextWaypoint(m_me.GetPosition().Flat(), waypoint, m_legEnd.has_value()))
        return StopAutoMove();
    // This value in x is a mark and no coordinate: the present leg goes on.
    if (waypoint.x == CPathFollower::kKeepWalking)
        return;
    m_legEnd = waypoint;
    m_me.MoveToPoint(waypoint);
}
