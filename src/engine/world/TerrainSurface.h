#pragma once

#include "base/Geometry.h"
#include "platform/gfx/Vertex.h"

#include <vector>

class CJ8HeightMap;

// Cells along a patch's side.
constexpr int kPatchCells = 16;

// What all patches of a terrain take their vertices from.
struct TerrainSurface
{
    TerrainSurface(const CJ8HeightMap& heightMap, int patchCount, bool oneDetailTexture);

    // The point of the ground at a vertex of the grid.
    Vector3 PositionAt(Point vertex) const;
    gfx::NormalUvVertex VertexAt(Point vertex) const;

    const CJ8HeightMap& heights;
    float patchSizeX;
    float patchSizeZ;
    bool singleDetail;
    std::vector<Vector3> normals;  // x runs fastest

private:
    void ComputeNormals();
    Vector3 InnerNormal(Point vertex) const;
    Vector2 GetTexCoord(Point vertex, const Vector3& position) const;
};
