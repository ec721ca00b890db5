#include "world/movement/PathGrid.h"

#include "world/movement/GridLine.h"
#include "world/movement/PathSearch.h"

CPathGrid* g_pPathGrid = nullptr;

CPathGrid::CPathGrid()
{
    g_pPathGrid = this;
}

CPathGrid::~CPathGrid()
{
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
    if (!tile || !tile->Has(tile_flag::kTwoLevels) || !Contains(start) || !Contains(end))
        return point;

    const GridCell first = GridCell::Of(start);
    GridLine line(first, GridCell::Of(end));
    PathLevel level = LevelAtHeight(*GetTile(line.Cell()), line.Cell() == first ? start.y : end.y);
    while (!line.IsAtEnd() && !line.IsAbreastOf(GridCell::Of(point)))
    {
        line.Advance();
        level = LevelComingFrom(*GetTile(line.Cell()), level);
    }
    return {point.x, HeightOf(*tile, level), point.z};
}

PathRoute CPathGrid::FindPath(const Vector3& start, const Vector3& goal)
{
    if (!Contains(start) || !Contains(goal))
        return {};
    return CPathSearch(m_tiles, m_nodes, *GetNodeAt(start), *GetNodeAt(goal), SearchRange::Near).FindPath();
}

bool CPathGrid::Contains(const Vector3& position) const
{
    return position.x >= 0 && position.z >= 0 && GetTileAt(position);
}
