/*
 * Holds bare triangles for ray tests and bounds, filled from a file, by the caller through the
 * returned spans, or as a box. With indices, each three of them name a triangle; without, each
 * three vertices form one, and Pick handles both. Indices from a file are checked on loading, but
 * those a caller writes are not, so Pick tests them itself.
 */
#include "engine/core/J8VMesh.h"

#include "engine/core/Intersect.h"
#include "engine/core/MeshReader.h"

namespace
{
// Over BoundingBox::Corners: the faces -x, +x, -y, +y, -z, +z.
// clang-format off
constexpr uint16_t kCubeIndices[] = {
    0, 4, 6,  0, 6, 2,    1, 3, 7,  1, 7, 5,
    0, 1, 5,  0, 5, 4,    2, 6, 7,  2, 7, 3,
    0, 2, 3,  0, 3, 1,    4, 5, 7,  4, 7, 6,
};
// clang-format on
}  // namespace

void J8VMesh::Release()
{
    m_vertices.clear();
    m_indices.clear();
    CJ8FileObject::Release();
}

bool J8VMesh::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    // Read into locals, so that a damaged record leaves the old triangles in place.
    std::vector<Vector3> vertices = ReadVertices<Vector3>(file, file.I32());
    std::vector<uint16_t> indices = ReadTriangleIndices(file, file.I32(), vertices.size());
    if (file.Failed())
        return false;

    m_vertices = std::move(vertices);
    m_indices = std::move(indices);
    return true;
}

std::span<Vector3> J8VMesh::AllocVertices(size_t count)
{
    m_vertices.assign(count, {});
    return m_vertices;
}

std::span<uint16_t> J8VMesh::AllocIndices(size_t count)
{
    m_indices.assign(count, 0);
    return m_indices;
}

void J8VMesh::CreateCube(const Vector3& min, const Vector3& max)
{
    // The index table relies on the corner order: in a corner's number bit 0 stands for the +x
    // side, bit 1 for +y and bit 2 for +z, so corner 5 lies at max x, min y, max z.
    const std::array<Vector3, 8> corners = BoundingBox{min, max}.Corners();
    m_vertices.assign(corners.begin(), corners.end());
    m_indices.assign(std::begin(kCubeIndices), std::end(kCubeIndices));
}

BoundingBox J8VMesh::CalcBounds() const
{
    if (m_vertices.empty())
        return {};
    // Starts at a vertex, not at zero: a mesh from x = 5 to 7 must not give a box that begins at
    // 0.
    BoundingBox box{m_vertices.front(), m_vertices.front()};
    for (const Vector3& vertex : m_vertices)
        box.Include(vertex);
    return box;
}

bool J8VMesh::Pick(const Matrix44& world, const Vector3& origin, const Vector3& direction, Vector3* hit,
                   Vector3* normal) const
{
    // Moving the one ray into mesh space saves moving every vertex into world space.
    const Matrix44 toMesh = world.Inverse();
    const Vector3 localOrigin = origin * toMesh;
    const Vector3 localDirection = direction.TransformNormal(toMesh);

    const size_t cornerCount = m_indices.empty() ? m_vertices.size() : m_indices.size();
    const auto vertexAt = [this](size_t corner) -> size_t {
        return m_indices.empty() ? corner : m_indices[corner];
    };
    // One or two corners left over are ignored: 7 corners make two triangles.
    for (size_t first = 0; first + 3 <= cornerCount; first += 3)
    {
        if (std::max({vertexAt(first), vertexAt(first + 1), vertexAt(first + 2)}) >= m_vertices.size())
            continue;

        const Vector3& a = m_vertices[vertexAt(first)];
        const Vector3& b = m_vertices[vertexAt(first + 1)];
        const Vector3& c = m_vertices[vertexAt(first + 2)];
        float t, u, v;
        Vector3 localHit;
        if (!IntersectTriangleEx(localOrigin, localDirection, a, b, c, t, u, v, &localHit))
            continue;

        if (hit)
            *hit = localHit * world;
        if (normal)
            *normal = (b - a).Cross(c - b).TransformNormal(world).Normalized();
        return true;
    }
    return false;
}
