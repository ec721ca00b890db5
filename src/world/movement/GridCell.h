#pragma once

#include "base/Math.h"
#include "engine/world/Tile.h"

// A place on a grid over the ground plane; unless said otherwise, a tile of the path grid.
struct GridCell
{
    static constexpr GridCell Of(const Vector3& position, float cellSize = kTileSize)
    {
        return {ToInt(position.x / cellSize), ToInt(position.z / cellSize)};
    }

    constexpr Vector3 Centre(float y = 0) const
    {
        return {(static_cast<float>(x) + 0.5f) * kTileSize, y, (static_cast<float>(z) + 0.5f) * kTileSize};
    }

    constexpr GridCell operator+(GridCell other) const { return {x + other.x, z + other.z}; }
    bool operator==(const GridCell&) const = default;

    int x = 0;
    int z = 0;
};

// Whether the zone's tile there has all of the flags.
bool HasTileFlags(GridCell cell, uint8_t flags);

// The centre of the position's tile, at the position's height.
constexpr Vector3 GridCellCentre(const Vector3& position)
{
    return GridCell::Of(position).Centre(position.y);
}
