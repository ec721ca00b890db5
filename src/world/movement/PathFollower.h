#pragma once

#include "world/movement/PathSearch.h"

#include <optional>

class CPathGrid;

// Finds the own character a long route on g_pPathGrid, a few steps each frame, and then hands out its
// corners one by one. The player is told how the search goes.
class CPathFollower
{
public:
    // What NextWaypoint gives for x while the present waypoint has not been reached.
    static constexpr float kKeepWalking = -1;

    // False, without a message, when the goal cannot be stood on.
    bool Start(const Vector3& start, const Vector3& goal);
    void Reset();
    // Whether a search or a route is in progress.
    bool IsActive() const { return m_active; }

    // Searches on. True once the route is ready.
    bool Tick();

    // Drops the present waypoint if the position has reached it, and gives the centre of the next, on its
    // level. The first call is made with `following` false, from anywhere in the start's tile. False when
    // the route has ended, or when that first call is made from another tile.
    bool NextWaypoint(const Vector3& position, Vector3& next, bool following);

private:
    bool IsGridUnchanged() const;

    CPathNodeMap m_nodes;  // its own, because others search between the frames
    std::optional<CPathSearch> m_search;
    const CPathGrid* m_grid = nullptr;  // only compared
    PathRoute m_waypoints;
    bool m_active = false;
};
