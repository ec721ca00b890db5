#pragma once

#include "world/movement/GridCell.h"

#include <vector>

// Which floor of a tile someone is on: the ground, or what stands on it, such as a bridge.
enum class PathLevel : uint8_t
{
    Unknown,
    Lower,
    Upper,
};

struct RouteNode
{
    bool operator==(const RouteNode&) const = default;

    GridCell cell;
    PathLevel level = PathLevel::Unknown;
};

// The corners of a route, its start and goal included.
using PathRoute = std::vector<RouteNode>;

// The level of one who steps onto the tile from that level.
inline PathLevel LevelComingFrom(const Tile& tile, PathLevel from)
{
    if (tile.Has(tile_flag::kTwoLevels))
        return from;
    return tile.Has(tile_flag::kUpperLevel) ? PathLevel::Upper : PathLevel::Lower;
}

// The level of one who stands on the tile at that height.
inline PathLevel LevelAtHeight(const Tile& tile, float y, PathLevel onTie = PathLevel::Lower)
{
    const float toLower = std::abs(y - tile.lowerHeight);
    const float toUpper = std::abs(y - tile.upperHeight);
    const PathLevel nearer = toLower < toUpper ? PathLevel::Lower : PathLevel::Upper;
    return LevelComingFrom(tile, toLower == toUpper ? onTie : nearer);
}

inline float HeightOf(const Tile& tile, PathLevel level)
{
    return level == PathLevel::Upper ? tile.upperHeight : tile.lowerHeight;
}
