/*
 * Builds the triangles of one patch for a given shape and draws them layer by layer. The
 * constructor walks the patch in squares of the level's step, and the Tessellator cuts each into
 * triangles, sharing vertices between them. The triangles are then sorted into one run of indices
 * for each layer, bounded by m_layerStarts. Vertices and indices stay in memory, so the device
 * buffers can be released and made again at the next Draw.
 */
#include "engine/world/PatchMesh.h"

#include "engine/world/J8HeightMap.h"
#include "platform/gfx/Device.h"

#include <bit>

namespace
{
constexpr int kPatchVertices = kPatchCells + 1;

// Bit n of `layers` is set when the triangle shows layer n.
struct Triangle
{
    std::array<uint16_t, 3> corners;
    uint32_t layers;
};

Point Midpoint(Point a, Point b)
{
    return {(a.x + b.x) / 2, (a.y + b.y) / 2};
}

// Cuts a patch into triangles. Its points count from the patch's first vertex.
class Tessellator
{
public:
    Tessellator(const TerrainSurface& surface, Point firstVertex, const PatchShape& shape)
        : m_surface(surface), m_firstVertex(firstVertex), m_shape(shape)
    {
        m_indexOf.fill(kNotEmitted);
    }

    // The square of one level step whose lowest corner this is.
    void AddSquare(Point low, uint32_t layers)
    {
        const int step = LevelStep(m_shape.level);
        const Point high = low + Point{step, step};
        const Point alongX{high.x, low.y};
        const Point alongZ{low.x, high.y};
        const auto& edges = m_shape.edges;

        m_layers = layers;
        // Both halves share the diagonal between alongX and alongZ, and InnerHeight must use the
        // same one. Only sides on the patch's border can be split, because squares inside it have
        // neighbours of their own size.
        AddHalf(low, alongZ, alongX, low.x == 0 && edges[kLowX].split, low.y == 0 && edges[kLowZ].split);
        AddHalf(high, alongX, alongZ, high.x == kPatchCells && edges[kHighX].split,
                high.y == kPatchCells && edges[kHighZ].split);
    }

    std::vector<gfx::NormalUvVertex> vertices;
    std::vector<Triangle> triangles;

private:
    static constexpr uint16_t kNotEmitted = 0xFFFF;

    // The triangle with its right angle at `corner`, cut at the middle of either short side as asked.
    void AddHalf(Point corner, Point a, Point b, bool splitToA, bool splitToB)
    {
        // Each cut splits off the part away from the corner and keeps the winding. With corner (0,
        // 0), a (0, 2) and b (2, 0), a split towards b adds (1, 0), (0, 2), (2, 0) and leaves (0,
        // 0), (0, 2), (1, 0). A split needs a finer neighbour, so the step is at least 2 and the
        // midpoint falls on a vertex.
        if (splitToB)
        {
            AddTriangle(Midpoint(corner, b), a, b);
            b = Midpoint(corner, b);
        }
        if (splitToA)
        {
            AddTriangle(Midpoint(corner, a), a, b);
            a = Midpoint(corner, a);
        }
        AddTriangle(corner, a, b);
    }

    void AddTriangle(Point a, Point b, Point c)
    {
        triangles.push_back({{GetVertexIndex(a), GetVertexIndex(b), GetVertexIndex(c)}, m_layers});
    }

    uint16_t GetVertexIndex(Point point)
    {
        // A vertex is made at its first use and shared afterwards. A patch has at most 17 * 17 =
        // 289 of them, so no real index reaches kNotEmitted.
        uint16_t& index = m_indexOf[point.y * kPatchVertices + point.x];
        if (index == kNotEmitted)
        {
            index = static_cast<uint16_t>(vertices.size());
            vertices.push_back(m_surface.VertexAt(m_firstVertex + point));
            vertices.back().position.y = ShownHeight(point);
        }
        return index;
    }

    float ShownHeight(Point point) const
    {
        // A corner of the patch lies on two edges, but either gives the height map's own value
        // there, as distances 0 and 16 are multiples of the step.
        if (point.x == 0 || point.x == kPatchCells)
            return EdgeHeight({point.x, 0}, {0, 1}, point.y, point.x == 0 ? kLowX : kHighX);
        if (point.y == 0 || point.y == kPatchCells)
            return EdgeHeight({0, point.y}, {1, 0}, point.x, point.y == 0 ? kLowZ : kHighZ);
        return InnerHeight(point);
    }

    float EdgeHeight(Point start, Point direction, int distance, PatchSide side) const
    {
        const auto heightAt = [&](int n) { return Sample(start + Point{direction.x * n, direction.y * n}); };
        // The edge has its own error level, the same in both patches that meet here, so their
        // heights agree and no gap opens. With a step of 4, distance 5 lies a quarter of the way
        // from vertex 4 to vertex 8.
        const int step = LevelStep(m_shape.edges[side].errorLevel);
        const int beyond = distance % step;
        if (beyond == 0)
            return heightAt(distance);
        return Lerp(heightAt(distance - beyond), heightAt(distance - beyond + step), Share(beyond, step));
    }

    // On the triangles of the error level.
    float InnerHeight(Point point) const
    {
        // The error level can be coarser than the level of the triangles. A patch refined only for
        // its neighbours' sake gets more vertices but keeps the coarser surface inside.
        const int step = LevelStep(m_shape.errorLevel);
        const Point within{point.x % step, point.y % step};
        const Point low = point - within;
        const float u = Share(within.x, step);
        const float v = Share(within.y, step);
        const float alongX = Sample(low + Point{step, 0});
        const float alongZ = Sample(low + Point{0, step});
        // The three weights add up to 1 on either side of the diagonal. With a step of 4, (1, 2)
        // takes 0.25 of low, 0.25 of alongX and 0.5 of alongZ; (3, 2) takes 0.25 of the far
        // corner, 0.5 of alongX and 0.25 of alongZ.
        if (within.x + within.y <= step)
            return Sample(low) * (1 - u - v) + alongX * u + alongZ * v;
        return Sample(low + Point{step, step}) * (u + v - 1) + alongX * (1 - v) + alongZ * (1 - u);
    }

    static float Share(int part, int whole) { return static_cast<float>(part) / static_cast<float>(whole); }

    float Sample(Point point) const
    {
        return m_surface.heights.At(m_firstVertex.x + point.x, m_firstVertex.y + point.y);
    }

    const TerrainSurface& m_surface;
    Point m_firstVertex;
    const PatchShape& m_shape;
    uint32_t m_layers = 0;
    std::array<uint16_t, kPatchVertices * kPatchVertices> m_indexOf;
};

uint32_t LayersOfSquare(const CellLayers& layers, Point low, int step)
{
    // A coarse square shows a layer as soon as one of its cells does.
    uint32_t shown = 0;
    for (int z = low.y; z < low.y + step; ++z)
    {
        for (int x = low.x; x < low.x + step; ++x)
            shown |= layers[z * kPatchCells + x];
    }
    return shown;
}
}  // namespace

PatchMesh::PatchMesh(const TerrainSurface& surface, Point firstVertex, const PatchShape& shape,
                     const CellLayers& layers)
    : m_shape(shape)
{
    Tessellator tessellator(surface, firstVertex, shape);
    const int step = LevelStep(shape.level);
    for (int z = 0; z < kPatchCells; z += step)
    {
        for (int x = 0; x < kPatchCells; x += step)
            tessellator.AddSquare({x, z}, LayersOfSquare(layers, {x, z}, step));
    }
    m_vertices = std::move(tessellator.vertices);

    // The highest layer decides the count: a mask of 0b101 gives three runs, the middle one empty.
    const auto layerCount = static_cast<int>(std::bit_width(LayersOfSquare(layers, {}, kPatchCells)));
    m_layerStarts.push_back(0);
    for (int layer = 0; layer < layerCount; ++layer)
    {
        for (const Triangle& triangle : tessellator.triangles)
        {
            // A triangle's indices are repeated in the run of each layer that it shows.
            if (triangle.layers >> layer & 1)
                m_indices.insert(m_indices.end(), triangle.corners.begin(), triangle.corners.end());
        }
        m_layerStarts.push_back(m_indices.size());
    }
}

PatchMesh::~PatchMesh() = default;

std::span<const uint16_t> PatchMesh::GetIndices(size_t layer) const
{
    // The terrain asks each patch for every layer, including those above the highest that the
    // patch has.
    if (layer + 1 >= m_layerStarts.size())
        return {};
    return std::span(m_indices).subspan(m_layerStarts[layer],
                                        m_layerStarts[layer + 1] - m_layerStarts[layer]);
}

void PatchMesh::Draw(gfx::Device& device, size_t layer)
{
    const size_t indexCount = GetIndices(layer).size();
    if (indexCount == 0)
        return;

    // One pair of buffers holds all the layers, and each call draws only its own run of indices.
    if (!m_vertexBuffer)
    {
        m_vertexBuffer = device.CreateVertexBuffer(m_vertices);
        m_indexBuffer = device.CreateIndexBuffer(m_indices);
    }
    if (m_vertexBuffer && m_indexBuffer)
        device.DrawIndexed(gfx::Primitive::TriangleList, *m_vertexBuffer, *m_indexBuffer,
                           m_layerStarts[layer], indexCount);
}

void PatchMesh::ReleaseDeviceObjects()
{
    m_vertexBuffer.reset();
    m_indexBuffer.reset();
}
