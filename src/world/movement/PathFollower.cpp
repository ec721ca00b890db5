/*
 * Spreads one long route search over many frames and then feeds its corners to the caller. Start
 * sets the search up, Tick advances it and swaps it for the finished waypoints, and NextWaypoint
 * uses those up from the front. The search refers to the grid's tiles and to m_nodes, so each Tick
 * first checks that the grid is still the one it began on.
 */
#include "world/movement/PathFollower.h"

#include "data/MsgMgr.h"
#include "world/movement/PathGrid.h"

namespace
{
constexpr int kStepsPerFrame = 64;
constexpr float kArrivalDistance = 0.2f;

constexpr int32_t kMessageSearching = 10121;
constexpr int32_t kMessageNoRoute = 10122;
constexpr int32_t kMessageRouteFound = 10135;

void Tell(int32_t message)
{
    if (g_pMsgMgr)
        g_pMsgMgr->ShowWarning(message);
}
}  // namespace

bool CPathFollower::Start(const Vector3& start, const Vector3& goal)
{
    Reset();
    if (!g_pPathGrid)
        return false;

    const std::optional<RouteNode> from = g_pPathGrid->GetNodeAt(start);
    const std::optional<RouteNode> to = g_pPathGrid->GetNodeAt(goal);
    if (!from || !to)
        return false;

    m_grid = g_pPathGrid;
    m_search.emplace(m_grid->GetTileMap(), m_nodes, *from, *to, SearchRange::Far);
    m_active = m_search->CanReachGoalCell();
    if (m_active)
        Tell(kMessageSearching);
    return m_active;
}

void CPathFollower::Reset()
{
    m_active = false;
    m_search.reset();
    m_waypoints.clear();
}

bool CPathFollower::Tick()
{
    if (!m_active)
        return false;
    // With the search gone, the route is ready and further calls keep returning true while
    // waypoints remain.
    if (!m_search)
        return !m_waypoints.empty();

    // A changed grid counts as no route, and the search is dropped without running on it again.
    const SearchState state = IsGridUnchanged() ? m_search->Run(kStepsPerFrame) : SearchState::NoRoute;
    if (state == SearchState::Searching)
        return false;

    if (state == SearchState::Found)
        m_waypoints = m_search->TakeRoute();
    m_search.reset();

    m_active = !m_waypoints.empty();
    Tell(m_active ? kMessageRouteFound : kMessageNoRoute);
    return m_active;
}

bool CPathFollower::NextWaypoint(const Vector3& position, Vector3& next, bool following)
{
    if (m_waypoints.empty())
        return false;

    const GridCell cell = m_waypoints.front().cell;
    const Vector3 way = cell.Centre() - position;
    // The distance is the sum of both axes: 0.15 and 0.1 give 0.25, which is still too far. Only x
    // of `next` is written here.
    if (following && std::abs(way.x) + std::abs(way.z) > kArrivalDistance)
    {
        next.x = kKeepWalking;
        return true;
    }
    if (!following && GridCell::Of(position) != cell)
        return false;

    // The route begins with the start itself, so the first call drops that and gives the corner
    // after it.
    m_waypoints.erase(m_waypoints.begin());
    const Tile* tile =
        m_waypoints.empty() || !IsGridUnchanged() ? nullptr : g_pPathGrid->GetTile(m_waypoints.front().cell);
    if (!tile)
        return false;

    next = m_waypoints.front().cell.Centre(HeightOf(*tile, m_waypoints.front().level));
    return true;
}

bool CPathFollower::IsGridUnchanged() const
{
    // Called only while there is a search or a waypoint, so m_grid has been set. It is followed
    // only once it equals the current grid's address.
    return g_pPathGrid == m_grid && m_grid->GetSize() == m_nodes.GetSize();
}
