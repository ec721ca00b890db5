#include "world/player/AutoMove.h"

#include "world/movement/PathFollower.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"

namespace
{
constexpr float kMostDeviation = ToRadians(5);
}  // namespace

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
    return !g_PlayerHooks.isHeld() && !m_me.m_bActionLoop && !m_me.m_classChange.presenting &&
           !m_me.IsDyingOrDead();
}

bool CAutoMove::AutoMoveTo(const Vector3& start, const Vector3& goal)
{
    if (!MayGoOn() || !m_me.CanMoveTo(goal))
        return false;
    if (!m_pathFollower)
        return true;

    StopAutoMove();
    return m_pathFollower->Start(start, goal);
}

void CAutoMove::StopAutoMove()
{
    m_waypointTaken = false;
    if (m_pathFollower)
        m_pathFollower->Reset();
    if (m_me.IsBusy())
        m_me.MoveToPoint(m_me.GetPosition());
}

void CAutoMove::Tick()
{
    if (!IsAutoMoving())
        return;
    if (!MayGoOn())
        return StopAutoMove();
    if (m_me.IsOwnAndEngaged() || !m_pathFollower->Tick())
        return;

    const Vector3 here = m_me.GetPosition().Flat();
    Vector3 waypoint;
    if (!m_pathFollower->NextWaypoint(here, waypoint, m_waypointTaken))
        return StopAutoMove();

    if (!m_waypointTaken || waypoint.x != CPathFollower::kKeepWalking)
    {
        m_waypointTaken = true;
        m_legEnd = waypoint.Flat();
        m_legDirection = (m_legEnd - here).Normalized();
        m_me.MoveToPoint(waypoint);
    }
    else if (!m_me.IsBusy() || m_legDirection.Dot((m_legEnd - here).Normalized()) < std::cos(kMostDeviation))
    {
        // Something else has stopped the player, or sent it another way.
        StopAutoMove();
    }
}
