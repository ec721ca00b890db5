/*
 * Answers questions about the zone's tiles: which level a position is on, whether a line is
 * passable, how high a walker is at a point, and which short route leads to a goal. The
 * constructor publishes the grid through g_pPathGrid. Searches made by FindPath share m_nodes, and
 * each new search clears it.
 */
#include "world/movement/PathGrid.h"

#include "world/movement/GridLine.h"
#include "world/movement/PathSearch.h"

#include <algorithm>
#include <span>

namespace
{
// The cells of a straight walk in their order.
std::vector<GridCell> CellsOfWalk(GridCell start, GridCell end)
{
    GridLine line(start, end);
    std::vector<GridCell> cells{line.Cell()};
    while (!line.IsAtEnd())
    {
        line.Advance();
        cells.push_back(line.Cell());
    }
    // The line may run from either end, so the cells are turned round when it began at the far
    // one.
    if (cells.front() != start)
        std::ranges::reverse(cells);
    return cells;
}
}  // namespace

CPathGrid* g_pPathGrid = nullptr;

CPathGrid::CPathGrid()
{
    g_pPathGrid = this;
}

CPathGrid::~CPathGrid()
{
    // A grid created later has taken over the pointer, and must keep it when this one goes.
    if (g_pPathGrid == this)
        g_pPathGrid = nullptr;
}

void CPathGrid::OnMapLoaded()
{
    m_nodes.Reset(GetSize());
}

std::optional<RouteNode> CPathGrid::GetNodeAt(const Vector3& position) const
{
    const Tile* tile = GetTileAt(position);
    if (!tile)
        return std::nullopt;
    return RouteNode{GridCell::Of(position), LevelAtHeight(*tile, position.y)};
}

bool CPathGrid::IsLineClear(const Vector3& a, const Vector3& b, uint8_t flag) const
{
    // This line runs over whole world units, not over tiles.
    constexpr int kUnitsPerTile = static_cast<int>(kTileSize);
    for (GridLine line(GridCell::Of(a, 1), GridCell::Of(b, 1)); !line.IsAtEnd();)
    {
        line.Advance();
        const Tile* tile = GetTile({line.Cell().x / kUnitsPerTile, line.Cell().z / kUnitsPerTile});
        if (!tile || !tile->Has(flag))
            return false;
    }
    return true;
}

Vector3 CPathGrid::OnWalk(const Vector3& start, const Vector3& end, const Vector3& point) const
{
    const Tile* tile = GetTileAt(point);
    // Only a tile with two levels leaves the height in doubt. The check of both ends also allows
    // the tile lookups below to be dereferenced.
    if (!tile || !tile->Has(tile_flag::kTwoLevels) || !Contains(start) || !Contains(end))
        return point;

    const GridCell first = GridCell::Of(start);
    const GridCell place = GridCell::Of(point);
    const std::vector<GridCell> cells = CellsOfWalk(first, GridCell::Of(end));
    // Counts the cells from the start up to the point, both included: 3 along x and 1 along z give
    // 4.
    const size_t crossed = std::max(std::abs(place.x - first.x), std::abs(place.z - first.z)) + 1;
    PathLevel level = LevelAtHeight(*GetTile(first), start.y);
    // A plain tile sets the level anew and a two-level tile keeps it, so the last plain tile
    // before a bridge decides between over and under.
    for (const GridCell cell : std::span(cells).first(std::min(crossed, cells.size())))
        level = LevelComingFrom(*GetTile(cell), level);
    return {point.x, HeightOf(*tile, level), point.z};
}

PathRoute CPathGrid::FindPath(const Vector3& start, const Vector3& goal)
{
    if (!Contains(start) || !Contains(goal))
        return {};
    // GetNodeAt can be dereferenced because Contains has found a tile at both places.
    return CPathSearch(m_tiles, m_nodes, *GetNodeAt(start), *GetNodeAt(goal), SearchRange::Near).FindPath();
}

bool CPathGrid::Contains(const Vector3& position) const
{
    return position.x >= 0 && position.z >= 0 && GetTileAt(position);
}
