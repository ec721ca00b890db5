#pragma once

#include "engine/world/TerrainSurface.h"

#include <array>
#include <memory>

namespace gfx
{
class Device;
class IndexBuffer;
class VertexBuffer;
}  // namespace gfx

// Level n shows every 2^n-th vertex; the last one, only a patch's corners.
constexpr int kCoarsestLevel = 4;

constexpr int LevelStep(int level)
{
    return 1 << level;
}

enum PatchSide
{
    kLowX,
    kHighX,
    kLowZ,
    kHighZ,
    kSideCount,
};

// Everything that decides a patch's triangles.
struct PatchShape
{
    struct Edge
    {
        bool split = false;  // the neighbour is finer, and its extra vertices must be met
        int errorLevel = 0;  // the coarser of the two patches', so that both give the edge the same heights

        bool operator==(const Edge&) const = default;
    };

    int level = 0;       // of the triangles
    int errorLevel = 0;  // of the surface that they show; never finer than `level`
    std::array<Edge, kSideCount> edges{};

    bool operator==(const PatchShape&) const = default;
};

// For each cell of a patch, x fastest, a bit for every layer that shows there.
using CellLayers = std::array<uint32_t, kPatchCells * kPatchCells>;

// A patch's vertices, and for each layer the triangles on which it shows.
class PatchMesh
{
public:
    PatchMesh(const TerrainSurface& surface, Point firstVertex, const PatchShape& shape,
              const CellLayers& layers);
    ~PatchMesh();

    const PatchShape& GetShape() const { return m_shape; }
    std::span<const gfx::NormalUvVertex> GetVertices() const { return m_vertices; }
    std::span<const uint16_t> GetIndices(size_t layer) const;

    void Draw(gfx::Device& device, size_t layer);
    void ReleaseDeviceObjects();

private:
    PatchShape m_shape;
    std::vector<gfx::NormalUvVertex> m_vertices;
    std::vector<uint16_t> m_indices;    // triangle lists, layer after layer
    std::vector<size_t> m_layerStarts;  // each layer's first index, and then the end
    std::unique_ptr<gfx::VertexBuffer> m_vertexBuffer;
    std::unique_ptr<gfx::IndexBuffer> m_indexBuffer;
};
