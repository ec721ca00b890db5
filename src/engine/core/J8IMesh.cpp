/*
 * Turns a record that indexes positions and texture coordinates apart into a flat list of triangle
 * corners, which Draw hands straight to the device. Load reads the whole record before Create
 * resizes the corners, so a record that fails leaves the old geometry in place. The mesh's single
 * colour is repeated in each corner, which is why SetColor has to walk them.
 */
#include "engine/core/J8IMesh.h"

#include "engine/core/Device.h"
#include "engine/core/MeshReader.h"
#include "platform/gfx/Device.h"

namespace
{
bool IsValidCount(int count)
{
    return count >= 0 && count <= static_cast<int>(kMaxMeshVertices);
}
}  // namespace

void CJ8IMesh::Release()
{
    // Zero counts pass the check in Create, so this empties the corners and the bounds.
    Create(0, 0, 0);
    m_color = kWhite;
    CJ8FileObject::Release();
}

bool CJ8IMesh::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    const int faceCount = file.I32();
    const int vertexCount = file.I32();
    const int uvCount = file.I32();

    // Widened first, because faceCount is still unchecked here: 800,000,000 faces would make
    // 2,400,000,000 corners, more than an int holds.
    const int64_t cornerCount = int64_t{faceCount} * 3;
    const std::vector<StoredVertex> vertices = ReadVertices<StoredVertex>(file, vertexCount);
    const std::vector<uint16_t> indices = ReadTriangleIndices(file, cornerCount, vertices.size());
    const std::vector<Vector2> uvs = ReadVertices<Vector2>(file, uvCount);
    // Without texture coordinates no indices are read for them, and the corners below get a zero
    // coordinate.
    const std::vector<uint16_t> uvIndices =
        ReadTriangleIndices(file, uvs.empty() ? 0 : cornerCount, uvs.size());
    if (file.Failed() || !Create(faceCount, vertexCount, uvCount))
        return false;

    for (size_t i = 0; i < m_corners.size(); ++i)
    {
        const StoredVertex& vertex = vertices[indices[i]];
        m_corners[i] = {vertex.position, vertex.normal, m_color, uvs.empty() ? Vector2{} : uvs[uvIndices[i]]};
    }
    // Must follow Create, which resets the bounds.
    m_bounds = BoundingBox::Around(vertices);
    return true;
}

bool CJ8IMesh::Create(int faceCount, int vertexCount, int uvCount)
{
    if (!IsValidCount(faceCount) || !IsValidCount(vertexCount) || !IsValidCount(uvCount))
        return false;

    m_corners.assign(static_cast<size_t>(faceCount) * 3, {.color = m_color});
    m_bounds = {};
    m_vertexCount = vertexCount;
    return true;
}

void CJ8IMesh::CopyTo(CJ8IMesh& target) const
{
    target.m_corners = m_corners;
    target.m_bounds = m_bounds;
    target.m_vertexCount = m_vertexCount;
    target.m_color = m_color;
}

void CJ8IMesh::SetColor(Color color)
{
    if (color == m_color)
        return;
    m_color = color;
    for (gfx::NormalColorUvVertex& corner : m_corners)
        corner.color = color;
}

void CJ8IMesh::Draw() const
{
    if (g_pD3DDevice && HasBuffers())
        g_pD3DDevice->Draw(gfx::Primitive::TriangleList, m_corners);
}
