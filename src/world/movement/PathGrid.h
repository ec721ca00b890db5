#pragma once

#include "engine/world/J8TileMap.h"
#include "world/movement/PathNodeMap.h"
#include "world/movement/PathRoute.h"

#include <optional>

// Where one can walk in the current zone. There is one at a time, and g_pPathGrid points to it.
class CPathGrid
{
public:
    CPathGrid();
    CPathGrid(const CPathGrid&) = delete;
    CPathGrid& operator=(const CPathGrid&) = delete;
    ~CPathGrid();

    // The zone's ".cel" file is loaded into this; call OnMapLoaded afterwards.
    CJ8TileMap& GetTileMap() { return m_tiles; }
    const CJ8TileMap& GetTileMap() const { return m_tiles; }
    void OnMapLoaded();

    // In tiles along a side.
    int GetSize() const { return m_tiles.GetSize(); }

    // Null outside the grid.
    const Tile* GetTile(GridCell cell) const { return m_tiles.GetTile(cell.x, cell.z); }
    const Tile* GetTileAt(const Vector3& position) const
    {
        return m_tiles.GetTileAtWorldPos(position.x, position.z);
    }
    // The tile and level that one is on at the position; none outside the grid.
    std::optional<RouteNode> GetNodeAt(const Vector3& position) const;

    // Whether the tiles under the line have the flag. Its lower end on the longer axis is not looked at.
    bool IsLineClear(const Vector3& a, const Vector3& b, uint8_t flag) const;

    // The point of a straight walk, at the height of its level there: one goes over a bridge or under it as
    // one came, however high the walk ends.
    Vector3 OnWalk(const Vector3& start, const Vector3& end, const Vector3& point) const;

    // A route that a short search finds; empty when there is none.
    PathRoute FindPath(const Vector3& start, const Vector3& goal);

private:
    bool Contains(const Vector3& position) const;

    CJ8TileMap m_tiles;
    CPathNodeMap m_nodes;  // lent to one FindPath after the other
};

extern CPathGrid* g_pPathGrid;
