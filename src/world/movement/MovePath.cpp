/*
 * Walks a route found on the path grid as a chain of timed segments. SetTarget only stores the
 * order and its route; StartFrom turns them into segments and uses the route up. Position,
 * waypoint and movement are then read from the segments by time alone.
 */
#include "world/movement/MovePath.h"

#include "world/movement/PathGrid.h"

void CMovePath::Begin(const Vector3& position, TimePoint time)
{
    m_segments = {CMoveSegment::StandingAt(position, time)};
}

bool CMovePath::SetTarget(const MoveRecord& order)
{
    PathRoute route = m_grid ? m_grid->FindPath(order.start, order.end) : PathRoute{};
    if (route.empty())
        return false;

    m_order = order;
    m_route = std::move(route);
    return true;
}

void CMovePath::StartFrom(const Vector3& position, TimePoint time)
{
    // Starting empties the route, so a repeated start ends here and leaves the walk as it is.
    if (m_route.size() < 2)
        return;

    HeadFor(m_order.end, m_order.speed);

    const Vector3 firstCentre = PlaceOf(m_route[0]);
    // An owner too far from the ordered start begins at that start instead.
    Vector3 start = IsSameStart(position, m_order.start) ? position : m_order.start;
    start.y = firstCentre.y;

    m_segments = {CMoveSegment::Scaled(start, PlaceOf(m_route[1]), m_speed, time, firstCentre)};
    for (size_t i = 2; i < m_route.size(); ++i)
    {
        // Each leg begins where and when the one before it ends, so the chain has no gaps in time.
        const CMoveSegment previous = m_segments.back();
        m_segments.emplace_back(previous.GetEnd(), PlaceOf(m_route[i]), m_speed, previous.GetEndTime());
    }
    m_route.clear();
}

void CMovePath::Place(const Vector3& position, TimePoint time)
{
    Begin(position, time);
    HeadFor(position, 0);
    m_route.clear();
}

Vector3 CMovePath::PositionAt(TimePoint time) const
{
    for (const CMoveSegment& segment : m_segments)
    {
        // The first segment not yet over decides; after the last one, its end is the answer.
        if (segment.GetEndTime() < time)
            continue;
        const Vector3 position = segment.PositionAt(time);
        return m_grid && segment.IsUnderWay(time)
                   ? m_grid->OnWalk(segment.GetStart(), segment.GetEnd(), position)
                   : position;
    }
    return m_segments.empty() ? m_end : m_segments.back().GetEnd();
}

Vector3 CMovePath::WaypointAt(TimePoint time) const
{
    if (m_segments.empty())
        return m_end;
    // Before the walk begins, the owner already heads for the end of the first leg.
    if (time <= m_segments.front().GetStartTime())
        return m_segments.front().GetEnd();

    for (const CMoveSegment& segment : m_segments)
    {
        if (segment.IsUnderWay(time))
            return segment.GetEnd();
    }
    return m_segments.back().GetEnd();
}

bool CMovePath::IsMoving(TimePoint time) const
{
    return !m_segments.empty() && time < m_segments.back().GetEndTime();
}

Vector3 CMovePath::PlaceOf(const RouteNode& node) const
{
    // The zone may have changed since the search.
    const Tile* tile = m_grid ? m_grid->GetTile(node.cell) : nullptr;
    // A cell without a tile gets height 0.
    return node.cell.Centre(tile ? HeightOf(*tile, node.level) : 0);
}
