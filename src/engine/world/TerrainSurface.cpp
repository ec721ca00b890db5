/*
 * Turns a height map into the positions, normals and texture coordinates of mesh vertices. The
 * constructor derives the patch size and computes all normals once; VertexAt combines the three on
 * request. Heights are read from the map at each call while the normals stay as computed, and the
 * map must outlive this object.
 */
#include "engine/world/TerrainSurface.h"

#include "engine/world/J8HeightMap.h"
#include "engine/world/Tile.h"

TerrainSurface::TerrainSurface(const CJ8HeightMap& heightMap, int patchCount, bool oneDetailTexture)
    : heights(heightMap), singleDetail(oneDetailTexture)
{
    // The size counts vertices, and the division drops the odd one: 257 vertices in 16 patches
    // give 16 cells each.
    const int cells = heights.GetSize() / patchCount;
    patchSizeX = static_cast<float>(cells) * heights.GetCellSizeX();
    patchSizeZ = static_cast<float>(cells) * heights.GetCellSizeZ();
    // Has to come last, since PositionAt needs both patch sizes.
    ComputeNormals();
}

Vector3 TerrainSurface::PositionAt(Point vertex) const
{
    return {patchSizeX * static_cast<float>(vertex.x) / kPatchCells, heights.At(vertex.x, vertex.y),
            patchSizeZ * static_cast<float>(vertex.y) / kPatchCells};
}

gfx::NormalUvVertex TerrainSurface::VertexAt(Point vertex) const
{
    const Vector3 position = PositionAt(vertex);
    return {position, normals[static_cast<size_t>(vertex.y) * heights.GetSize() + vertex.x],
            GetTexCoord(vertex, position)};
}

// A vertex on the border takes the normal of the nearest inner one.
void TerrainSurface::ComputeNormals()
{
    const int size = heights.GetSize();
    normals.reserve(static_cast<size_t>(size) * size);
    for (int k = 0; k < size; ++k)
    {
        // The clamp needs a size of at least 3.
        for (int i = 0; i < size; ++i)
            normals.push_back(InnerNormal({std::clamp(i, 1, size - 2), std::clamp(k, 1, size - 2)}));
    }
}

Vector3 TerrainSurface::InnerNormal(Point vertex) const
{
    constexpr Point kAround[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};

    const Vector3 center = PositionAt(vertex);
    // Starting from the last neighbour closes the ring of eight triangles. Their order makes the
    // cross products point up, and normalising each gives all triangles equal weight, whatever
    // their area.
    Vector3 previous = PositionAt(vertex + kAround[std::size(kAround) - 1]) - center;
    Vector3 sum;
    for (const Point offset : kAround)
    {
        const Vector3 next = PositionAt(vertex + offset) - center;
        sum += previous.Cross(next).Normalized();
        previous = next;
    }
    return sum.Normalized();
}

Vector2 TerrainSurface::GetTexCoord(Point vertex, const Vector3& position) const
{
    const auto cells = static_cast<float>(heights.GetSize() - 1);
    if (singleDetail)
        return {std::trunc(position.x) / (cells * kTileSize), std::trunc(position.z) / (cells * kTileSize)};
    // v runs against z: with 257 vertices a side, row 64 gets (256 - 64) / 256 = 0.75.
    return {static_cast<float>(vertex.x) / cells, (cells - static_cast<float>(vertex.y)) / cells};
}
