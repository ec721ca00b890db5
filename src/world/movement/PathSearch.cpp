/*
 * Searches the tile grid for a route and reduces it to its corners. The constructor puts the start
 * in the open list; each Step closes the best open node and offers its four side neighbours,
 * recording where each was reached from. FindPath does all of this in one call, while other
 * callers check the goal, call Run until it stops searching and then call TakeRoute. m_current
 * carries the goal's node from the search to the smoothing, so Run must not be called again after
 * Found. A cell has one node and therefore one level, so a single route cannot pass both over and
 * under the same bridge tile.
 */
#include "world/movement/PathSearch.h"

#include "engine/world/J8TileMap.h"
#include "world/movement/GridLine.h"
#include "world/movement/Portals.h"

#include <algorithm>

namespace
{
// The constructor adds the start right after clearing the map, which gives it id 0.
constexpr PathNodeId kStartNode = 0;
constexpr int kFindPathSteps = 200;

// A route that costs this much is refused, and one change of level is enough for that.
constexpr int kCostLimit = 10000;
constexpr int kLevelSwitchCost = kCostLimit + 1;
// Below the cost limit, so it only puts such nodes behind others and does not rule them out by
// itself.
constexpr int kWrongLevelEstimate = 1000;

// Cells within this margin round start and goal are free; beyond it the penalty rises band by band.
constexpr int kFreeMargin = 5;
constexpr int kPenaltyBand = 5;
constexpr int kPenalties[] = {100, 200, 400, 800};

constexpr GridCell kSides[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
constexpr GridCell kAround[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}};

int StepsBetween(GridCell a, GridCell b)
{
    // The fewest steps that side moves allow, so it does not exceed the true cost when each step
    // costs at least 1.
    return std::abs(a.x - b.x) + std::abs(a.z - b.z);
}

int64_t DistanceSquared(GridCell a, GridCell b)
{
    const int64_t x = a.x - b.x;
    const int64_t z = a.z - b.z;
    return x * x + z * z;
}

// By how much a value lies outside the range between a and b; negative inside.
int Overshoot(int value, int a, int b)
{
    // For the range 3 to 10, the value 12 gives 2 and the value 6 gives -3.
    return std::max(std::min(a, b) - value, value - std::max(a, b));
}

bool EitherHasTwoLevels(const Tile& a, const Tile& b)
{
    return a.Has(tile_flag::kTwoLevels) || b.Has(tile_flag::kTwoLevels);
}

// One can step up or down between plain tiles, but not off the side of a bridge or up from under it.
bool CanStep(const Tile& from, PathLevel fromLevel, const Tile& to, PathLevel toLevel)
{
    return fromLevel == toLevel || !EitherHasTwoLevels(from, to);
}
}  // namespace

CPathSearch::CPathSearch(const CJ8TileMap& tiles, CPathNodeMap& nodes, const RouteNode& start,
                         const RouteNode& goal, SearchRange range)
    : m_tiles(tiles), m_nodes(nodes), m_start(start), m_goal(goal), m_range(range)
{
    CPathNode first{start};
    first.total = StepsBetween(start.cell, goal.cell);

    // Clears what the last search left and fits the table to the map; it has to come before the
    // start is added.
    m_nodes.Reset(tiles.GetSize());
    m_open.Push(m_nodes.Add(first), first.total);
}

PathRoute CPathSearch::FindPath()
{
    if (!CanReachGoalCell() || !HasExit(m_start))
        return {};
    // Works before any step has run, because the start already has a node and KnownLevelOf knows
    // the goal's level.
    if (LineWalkable(m_start.cell, m_goal.cell))
        return {m_start, m_goal};
    return Run(kFindPathSteps) == SearchState::Found ? Smooth(Smoothing::NearestCorner) : PathRoute{};
}

bool CPathSearch::CanReachGoalCell() const
{
    return GetWalkableTile(m_goal.cell) && HasExit(m_goal);
}

SearchState CPathSearch::Run(int maxSteps)
{
    SearchState state = SearchState::Searching;
    for (int step = 0; step < maxSteps && state == SearchState::Searching; ++step)
        state = Step();

    // The best node taken is already at the limit, so searching on is given up. This is looked at
    // once per call, after its steps. A first call with maxSteps 0 would also give NoRoute, as
    // m_current is not set yet.
    const bool tooDear = m_current == kNoPathNode || m_nodes[m_current].total >= kCostLimit;
    return tooDear ? SearchState::NoRoute : state;
}

PathRoute CPathSearch::TakeRoute()
{
    return Smooth(Smoothing::FirstCorner);
}

SearchState CPathSearch::Step()
{
    m_current = m_open.PopBest();
    if (m_current == kNoPathNode)
        return SearchState::NoRoute;

    CPathNode& node = m_nodes[m_current];
    node.closed = true;
    // A closed cell is never opened again, so a goal reached at too high a cost is lost for good.
    if (node.cell == m_goal.cell)
        return node.total < kCostLimit ? SearchState::Found : SearchState::NoRoute;

    // Adding neighbours can move the nodes in memory, so `node` must not be used after this.
    Expand(m_current);
    return SearchState::Searching;
}

void CPathSearch::Expand(PathNodeId fromId)
{
    // A copy, because TryNeighbour may add nodes and invalidate a reference.
    const RouteNode from = m_nodes[fromId];
    const Tile& fromTile = TileOf(from.cell);
    for (const GridCell side : kSides)
    {
        const GridCell cell = from.cell + side;
        const Tile* tile = GetWalkableTile(cell);
        if (!tile)
            continue;

        // The goal's cell takes the level asked for, not the one walked in on. A goal on top of a
        // bridge is thus refused by CanStep when reached from below.
        const PathLevel level = cell == m_goal.cell ? m_goal.level : LevelComingFrom(*tile, from.level);
        if (CanStep(fromTile, from.level, *tile, level))
            TryNeighbour(fromId, {cell, level});
    }
}

void CPathSearch::TryNeighbour(PathNodeId fromId, const RouteNode& to)
{
    const PathNodeId known = m_nodes.Find(to.cell);
    if (known != kNoPathNode && m_nodes[known].closed)
        return;

    int stepCost = 1;
    int estimate = StepsBetween(to.cell, m_goal.cell);
    if (m_range == SearchRange::Near)
    {
        const Tile& fromTile = TileOf(m_nodes[fromId].cell);
        const Tile& toTile = TileOf(to.cell);
        // The step then costs 10001, so any total that includes it is over the limit and Step
        // refuses the goal.
        if (EitherHasTwoLevels(fromTile, toTile) &&
            fromTile.Has(tile_flag::kUpperLevel) != toTile.Has(tile_flag::kUpperLevel))
            stepCost = kLevelSwitchCost;
        // Depends on the tile being left, so the same cell can get different estimates from
        // different neighbours.
        if (fromTile.Has(tile_flag::kTwoLevels) && to.level != m_goal.level)
            estimate += kWrongLevelEstimate;
        stepCost += RegionPenalty(to.cell);
    }

    CPathNode node{to};
    node.cost = m_nodes[fromId].cost + stepCost;
    node.total = node.cost + estimate;
    node.parent = fromId;

    if (known == kNoPathNode)
    {
        m_open.Push(m_nodes.Add(node), node.total);
    }
    else if (node.total < m_nodes[known].total)
    {
        m_nodes[known] = node;
        m_open.Resort(known, node.total);
    }
}

int CPathSearch::RegionPenalty(GridCell cell) const
{
    // With start x 10 and goal x 20, a cell at x 32 overshoots by 12, less the margin of 5 is 7,
    // and 7 / 5 picks the second penalty, 200. From 15 beyond the margin it stays at 800.
    const int outside = std::max(Overshoot(cell.x, m_start.cell.x, m_goal.cell.x),
                                 Overshoot(cell.z, m_start.cell.z, m_goal.cell.z)) -
                        kFreeMargin;
    return outside <= 0 ? 0 : kPenalties[std::min<size_t>(outside / kPenaltyBand, std::size(kPenalties) - 1)];
}

const Tile* CPathSearch::GetWalkableTile(GridCell cell) const
{
    const Tile* tile = m_tiles.GetTile(cell.x, cell.z);
    const bool isOpen = tile && (tile->Has(tile_flag::kWalkable) || cell == m_start.cell);
    return isOpen && !IsPortalOnTheWay(*tile) ? tile : nullptr;
}

bool CPathSearch::IsPortalOnTheWay(const Tile& tile) const
{
    // Portals in the start's or the goal's own area stay open, so a route can still leave or end
    // on one.
    return m_range == SearchRange::Far && IsPortal(tile.area) && tile.area != TileOf(m_start.cell).area &&
           tile.area != TileOf(m_goal.cell).area;
}

const Tile& CPathSearch::TileOf(GridCell cell) const
{
    // Only for cells known to be on the map: the start, the goal, and those that GetWalkableTile
    // has accepted.
    return *m_tiles.GetTile(cell.x, cell.z);
}

bool CPathSearch::HasExit(const RouteNode& node) const
{
    // Looks at diagonal neighbours too, although the search moves only sideways, so passing this
    // does not promise a route.
    return std::any_of(std::begin(kAround), std::end(kAround), [&](GridCell offset) {
        const Tile* tile = GetWalkableTile(node.cell + offset);
        return tile && CanStep(TileOf(node.cell), node.level, *tile, LevelComingFrom(*tile, node.level));
    });
}

bool CPathSearch::LineWalkable(GridCell a, GridCell b) const
{
    const Tile* lastTile = nullptr;
    PathLevel lastLevel = PathLevel::Unknown;
    // Steps onto a cell and remembers its tile and level for the next check. Both ends of the line
    // are the goal or cells with nodes, so the first level is known whichever end the line starts
    // from.
    const auto enter = [&](GridCell cell) {
        const Tile* tile = GetWalkableTile(cell);
        if (!tile)
            return false;

        const PathLevel known = KnownLevelOf(cell);
        const PathLevel level = known != PathLevel::Unknown ? known : LevelComingFrom(*tile, lastLevel);
        if (lastTile && !CanStep(*lastTile, lastLevel, *tile, level))
            return false;

        lastTile = tile;
        lastLevel = level;
        return true;
    };

    for (GridLine line(a, b); enter(line.Cell()); line.Advance())
    {
        if (line.IsAtEnd())
            return true;
        // A diagonal step must also be able to enter the two cells it passes between. They are
        // entered in turn, so each is checked against the level of the one before.
        if (line.IsNextDiagonal() && !(enter(line.Ahead()) && enter(line.Beside())))
            return false;
    }
    return false;
}

PathLevel CPathSearch::KnownLevelOf(GridCell cell) const
{
    // Asked first because the goal has no node until the search reaches it.
    if (cell == m_goal.cell)
        return m_goal.level;

    const PathNodeId node = m_nodes.Find(cell);
    return node == kNoPathNode ? PathLevel::Unknown : m_nodes[node].level;
}

// Works back from the goal, corner by corner, until the start has been linked.
PathRoute CPathSearch::Smooth(Smoothing smoothing)
{
    // Each call returns an ancestor of the corner it was given, or none, so this ends.
    for (PathNodeId corner = m_current; corner != kNoPathNode;)
        corner = LinkAncestors(corner, smoothing);

    PathRoute route;
    for (PathNodeId node = kStartNode; node != kNoPathNode; node = m_nodes[node].next)
        route.push_back(m_nodes[node]);
    // If the links broke off before reaching the goal, the chain stops short and the route is
    // discarded. When start and goal share a cell, the route is that single node.
    return route.back().cell == m_goal.cell ? route : PathRoute{};
}

// Makes the node the next of the ancestors that see it. Links the start to one of them that sees it too;
// failing that, returns the farthest of them to go on from.
PathNodeId CPathSearch::LinkAncestors(PathNodeId node, Smoothing smoothing)
{
    PathNodeId farthest = kNoPathNode;
    PathNodeId best = kNoPathNode;
    int64_t bestDistance = std::numeric_limits<int64_t>::max();

    for (PathNodeId id = m_nodes[node].parent; id != kNoPathNode; id = m_nodes[id].parent)
    {
        const GridCell cell = m_nodes[id].cell;
        if (!LineWalkable(m_nodes[node].cell, cell))
        {
            // The nearest-corner mode steps over a hidden parent and tries those behind it; any
            // other hidden ancestor ends the walk. In the first-corner mode a hidden parent leaves
            // nothing linked.
            if (smoothing == Smoothing::NearestCorner && id == m_nodes[node].parent)
                continue;
            break;
        }

        // Ancestors passed over keep this link too, but Smooth follows the chain from the start
        // and does not meet them.
        m_nodes[id].next = node;
        farthest = id;

        // With the start at (0,0) and the goal at (10,0), cell (5,0) scores 25 + 25 = 50 and beats
        // (2,0) with 4 + 64 = 68. On a tie the ancestor met first, nearer the goal along the path,
        // is kept.
        const int64_t distance = DistanceSquared(cell, m_start.cell) + DistanceSquared(cell, m_goal.cell);
        if (id != kStartNode && distance < bestDistance && LineWalkable(cell, m_start.cell))
        {
            best = id;
            bestDistance = distance;
            if (smoothing == Smoothing::FirstCorner)
                break;
        }
    }

    // No ancestor other than the start itself sees the start. If the start was linked directly, it
    // is returned here, and the next call ends the work because it has no parent.
    if (best == kNoPathNode)
        return farthest;

    m_nodes[kStartNode].next = best;
    return kNoPathNode;
}
