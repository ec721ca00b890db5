// The long walk to a point of the map, leg by leg.

#include "procedures/GameProcMain.h"
#include "procedures/MainInput.h"
#include "world/movement/PathFollower.h"
#include "world/player/MyPlayer.h"

namespace
{
// The cosine of this angle is about 0.996; a dot product of unit directions below that means the
// player has left its leg.
constexpr float kMostDeviation = ToRadians(5);
}  // namespace

bool CMyPlayer::AutoMoveTo(const Vector3& start, const Vector3& goal)
{
    CGameProcMain* game = CGameProc::s_pProcMain.get();
    if (game && !(game->Input().CanClickAct() && game->Input().CanMoveTo(goal)))
        return false;
    if (!m_pPathFollower)
        return true;

    // The old route has to go first, because StopAutoMove resets the follower and would wipe out a
    // route started before it.
    StopAutoMove();
    return m_pPathFollower->Start(start, goal);
}

void CMyPlayer::StopAutoMove()
{
    m_bWaypointTaken = false;
    if (m_pPathFollower)
        m_pPathFollower->Reset();
    // Ordering a move to the present position is how a walk already under way is halted.
    if (IsBusy() && CGameProc::s_pProcMain)
        CGameProc::s_pProcMain->Input().MoveToPoint(GetPosition());
}

void CMyPlayer::TickRoute()
{
    if (!CGameProc::s_pProcMain->Input().CanClickAct())
        return StopAutoMove();
    if (!m_pPathFollower->Tick())
        return;

    const Vector3 here = GetPosition().Flat();
    Vector3 waypoint;
    if (!m_pPathFollower->NextWaypoint(here.x, here.z, waypoint.x, waypoint.z, m_bWaypointTaken))
        return StopAutoMove();

    // A waypoint whose x is kKeepWalking means the current leg still holds. Any other value, or
    // having no leg yet, starts a new one.
    if (!m_bWaypointTaken || waypoint.x != CPathFollower::kKeepWalking)
    {
        m_bWaypointTaken = true;
        m_legEnd = waypoint;
        m_legDirection = (waypoint - here).Normalized();
        CGameProc::s_pProcMain->Input().MoveToPoint(waypoint);
    }
    else if (!IsBusy() || m_legDirection.Dot((m_legEnd - here).Normalized()) < std::cos(kMostDeviation))
    {
        // Something else has stopped the player, or sent it another way.
        StopAutoMove();
    }
}
