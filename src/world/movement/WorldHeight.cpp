/*
 * Settles which height counts at a point by weighing the terrain against the shapes above it, with
 * the flags of the tile there deciding between the two.
 */
#include "world/movement/WorldHeight.h"

#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/NoHeight.h"

#include <algorithm>

namespace
{
constexpr float kTolerance = 0.001f;
constexpr float kHeadroom = 2.5f;  // nobody walks under anything lower

float SnapToZero(float height)
{
    return std::abs(height) < kTolerance ? 0 : height;
}

// With the terrain at 0 and a surface at 10, a y of 4 gives 0 and a y of 6 gives 10; at 5 the
// distances tie and the surface wins. A surface no more than kHeadroom above the terrain leaves no
// room below, so there a point on or above the terrain gets the surface.
float ChooseLevel(float y, float terrain, float surface)
{
    if (surface <= terrain || y < terrain)
        return terrain;
    if (y >= surface || surface - terrain - kHeadroom <= kTolerance)
        return surface;
    return surface - y <= y - terrain ? surface : terrain;
}
}  // namespace

float GetWorldHeight(const Vector3& point)
{
    const float terrain = g_pTerrain ? g_pTerrain->GetHeight(point.x, point.z) : kNoHeight;
    const float surface = g_pShapeMgr ? g_pShapeMgr->GetHeight(point.Flat(), point.y) : kNoHeight;
    if (surface == kNoHeight)
        return terrain;

    const CJ8TileMap* tiles = g_pTerrain ? g_pTerrain->GetTileMap() : nullptr;
    const Tile* tile = tiles ? tiles->GetTileAtWorldPos(point.x, point.z) : nullptr;
    // A shape was found, but no tile tells which level counts, so the point keeps its own y.
    if (!tile)
        return point.y;
    if (tile->Has(tile_flag::kTwoLevels))
        return ChooseLevel(SnapToZero(point.y), SnapToZero(terrain), surface);
    return tile->Has(tile_flag::kUpperLevel) ? std::max(surface, terrain) : terrain;
}

Vector3 OnGround(const Vector3& point)
{
    const float height = GetWorldHeight(point);
    return {point.x, height == kNoHeight ? point.y : height, point.z};
}

float TerrainHeight(const Vector3& point)
{
    return g_pTerrain ? g_pTerrain->GetHeight(point.x, point.z) : kNoHeight;
}
