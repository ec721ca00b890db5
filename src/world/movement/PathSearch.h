#pragma once

#include "world/movement/PathOpenList.h"

class CJ8TileMap;

enum class SearchRange
{
    Near,  // straying far from start and goal costs extra, and so does being on the wrong level
    Far,   // every step costs the same, and portals on the way are avoided
};

enum class SearchState
{
    NoRoute,
    Searching,
    Found,
};

// One best-first search over the four side neighbours of each tile.
class CPathSearch
{
public:
    // Start and goal must lie on the map, which must keep its size. The search has `nodes` to itself.
    CPathSearch(const CJ8TileMap& tiles, CPathNodeMap& nodes, const RouteNode& start, const RouteNode& goal,
                SearchRange range);

    // The whole search at once, given up after 200 steps. Empty when no route was found.
    PathRoute FindPath();

    // The same in pieces: check the goal, Run until it ends, then take the route.
    bool CanReachGoalCell() const;
    SearchState Run(int maxSteps);
    PathRoute TakeRoute();

private:
    enum class Smoothing
    {
        NearestCorner,  // the last corner is the one nearest to both start and goal
        FirstCorner,
    };

    SearchState Step();
    void Expand(PathNodeId from);
    void TryNeighbour(PathNodeId fromId, const RouteNode& to);
    int RegionPenalty(GridCell cell) const;

    // Null where one cannot walk. The start's tile always does, so that nobody is stuck in a wall.
    const Tile* GetWalkableTile(GridCell cell) const;
    // A portal that is neither left nor gone to would take the walker away from the route.
    bool IsPortalOnTheWay(const Tile& tile) const;
    const Tile& TileOf(GridCell cell) const;
    bool HasExit(const RouteNode& node) const;
    // A line of sight that cuts no corner and keeps to its level on tiles that have two.
    bool LineWalkable(GridCell a, GridCell b) const;
    PathLevel KnownLevelOf(GridCell cell) const;

    PathRoute Smooth(Smoothing smoothing);
    PathNodeId LinkAncestors(PathNodeId node, Smoothing smoothing);

    const CJ8TileMap& m_tiles;
    CPathNodeMap& m_nodes;
    RouteNode m_start;
    RouteNode m_goal;
    SearchRange m_range;
    CPathOpenList m_open;
    PathNodeId m_current = kNoPathNode;  // taken by the last step
};
