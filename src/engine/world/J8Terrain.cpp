/*
 * Answers questions about a zone's ground: heights, tile values and flags, walkable ways, picking
 * and patch lookup. Heights come from the height map and tiles from an optional tile map; without
 * one, tile queries give their outside values and flag writes do nothing. The newest terrain
 * registers itself in g_pTerrain.
 */
#include "engine/world/J8Terrain.h"

#include "engine/core/CameraState.h"
#include "engine/core/J8Texture.h"
#include "engine/world/J8TerrainPVS.h"
#include "engine/world/J8TerrainPatch.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/TerrainPick.h"

CJ8Terrain::CJ8Terrain()
{
    g_pTerrain = this;
}

CJ8Terrain::~CJ8Terrain()
{
    // A newer terrain may have taken the pointer over, and it must keep it.
    if (g_pTerrain == this)
        g_pTerrain = nullptr;
}

bool CJ8Terrain::KeepAbove(Vector3& position, float offset) const
{
    const float lowest = GetHeight(position.x, position.z) + offset;
    // The negated comparison also turns away NaN, which would otherwise be written into the
    // position.
    if (!(position.y <= lowest))
        return false;
    position.y = lowest;
    return true;
}

bool CJ8Terrain::PlaceOnTerrainTile(Vector3& position) const
{
    // The last row and column of tiles have no ground.
    if (!IsInside(position.x, position.z))
        return false;

    const int column = ToInt(position.x / m_heights.GetCellSizeX());
    const int row = ToInt(position.z / m_heights.GetCellSizeZ());
    if (GetTileValue(column, row) != tile_value::kWater)
        return false;
    position.y = GetHeight(position.x, position.z);
    return true;
}

int CJ8Terrain::GetTileValue(int column, int row) const
{
    const Tile* tile =
        m_tileMap && m_heights.HasVertex(column, row) ? m_tileMap->GetTile(column, row) : nullptr;
    return tile ? tile->value : tile_value::kNoTile;
}

uint8_t CJ8Terrain::GetTileFlags(int column, int row) const
{
    const Tile* tile = m_tileMap ? m_tileMap->GetTile(column, row) : nullptr;
    return tile ? tile->flags : 0;
}

void CJ8Terrain::SetTileFlags(int column, int row, uint8_t flags)
{
    if (Tile* tile = m_tileMap ? m_tileMap->GetTile(column, row) : nullptr)
        tile->flags = flags;
}

bool CJ8Terrain::TraceWalkable(const Vector3& start, const Vector3& destination, Vector3& reached) const
{
    // Longer than any zone. Only a way that leads straight up or down is still on the map by then.
    constexpr int kMaxSteps = 1 << 16;

    // A destination of exactly zero counts as open without a look at the tiles.
    if (destination == Vector3{})
        return true;

    const float length = destination.Distance(start);
    const Vector3 step = (destination - start).Normalized();
    // Steps are one unit long and rounded up: a length of 2.5 takes 3 steps, the last ending half
    // a unit past the destination. A length that is not finite gets a single step, which fails
    // below and reports the start.
    const int stepCount = std::isfinite(length) ? std::min(ToInt(std::ceil(length)), kMaxSteps) : 1;
    Vector3 point = start;
    for (int n = 0; n < stepCount; ++n)
    {
        const Vector3 next = point + step;
        // Height plays no part here, and the start's own tile is not tested unless a step lands on
        // it.
        const uint8_t flags = GetTileFlags(CJ8TileMap::IndexOf(next.x), CJ8TileMap::IndexOf(next.z));
        if (!std::isfinite(length) || !(flags & (tile_flag::kWalkable | tile_flag::kArcPassable)))
        {
            reached = point;
            return false;
        }
        point = next;
    }
    return true;
}

std::array<gfx::ColorVertex, 4> CJ8Terrain::BuildTileQuad(int column, int row, Color color) const
{
    // Keeps the quad from lying in the same plane as the ground, where the two would flicker.
    constexpr float kLift = 0.01f;

    const auto corner = [&](float alongX, float alongZ) {
        const float x = (static_cast<float>(column) + alongX) * kTileSize;
        const float z = (static_cast<float>(row) + alongZ) * kTileSize;
        return gfx::ColorVertex{{x, GetHeight(x, z) + kLift, z}, color};
    };
    // Parity only picks the corner that the fan starts from. Both orders split the tile along the
    // diagonal between (1, 0) and (0, 1) and wind the same way.
    if ((column ^ row) & 1)
        return {corner(1, 0), corner(0, 0), corner(0, 1), corner(1, 1)};
    return {corner(0, 1), corner(1, 1), corner(1, 0), corner(0, 0)};
}

bool CJ8Terrain::Pick(int screenX, int screenY)
{
    Vector3 origin, direction;
    GetPickRay(screenX, screenY, origin, direction);
    const std::optional<Vector3> hit = PickGround(m_heights, origin, direction);
    if (hit)
        m_pickedPos = *hit;
    return hit.has_value();
}

const CJ8TerrainPatch* CJ8Terrain::GetPatch(int column, int row) const
{
    if (!Rect{0, 0, m_patchCount, m_patchCount}.Contains({column, row}))
        return nullptr;
    // Row by row: with 16 patches a side, column 3 of row 2 is index 35. The pointer holds until
    // BuildPatches clears the vector.
    return &m_patches[static_cast<size_t>(row) * m_patchCount + column];
}
