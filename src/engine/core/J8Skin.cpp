#include "engine/core/J8Skin.h"

#include "engine/core/Device.h"
#include "engine/core/MeshReader.h"
#include "platform/gfx/Device.h"

#include <cstring>

namespace
{
// A matrix row in one SIMD register. Skinning is the hottest loop of a crowd.
using Float4 = float __attribute__((vector_size(16)));

Float4 RowOf(const Matrix44& matrix, int row)
{
    Float4 values;
    std::memcpy(&values, matrix.m[row], sizeof(values));
    return values;
}

Float4 Transform(const Vector3& point, const Matrix44& matrix)
{
    return (RowOf(matrix, 0) * point.x + RowOf(matrix, 1) * point.y) +
           (RowOf(matrix, 2) * point.z + RowOf(matrix, 3));
}
}  // namespace

CJ8Skin::CJ8Skin() = default;
CJ8Skin::~CJ8Skin() = default;

void CJ8Skin::Release()
{
    Clear();
    CJ8FileObject::Release();
}

void CJ8Skin::Clear()
{
    m_vertices.clear();
    m_indices.clear();
    m_indexBuffer.reset();
    m_influences.clear();
    m_weights.clear();
    m_requiredJointCount = 0;
}

bool CJ8Skin::Load(LoadContext& file)
{
    Clear();
    CJ8FileObject::Load(file);
    const int vertexCount = file.I32();
    const int indexCount = file.I32();
    const std::vector<StoredVertex> vertices = ReadVertices<StoredVertex>(file, vertexCount);

    m_vertices.reserve(vertices.size());
    for (const StoredVertex& vertex : vertices)
        m_vertices.push_back({vertex.position, vertex.normal, file.Finite<Vector2>()});
    m_indices = ReadTriangleIndices(file, indexCount, vertices.size());
    LoadInfluences(file);

    if (file.Failed())
        Clear();
    return !file.Failed();
}

void CJ8Skin::LoadInfluences(LoadContext& file)
{
    m_influences.reserve(m_vertices.size());
    for (const gfx::NormalUvVertex& vertex : m_vertices)
    {
        const size_t count = file.Count32(sizeof(JointWeight));
        m_influences.push_back({vertex.position, static_cast<uint32_t>(count)});

        m_weights.resize(m_weights.size() + count);
        const std::span<JointWeight> weights = std::span(m_weights).last(count);
        for (JointWeight& entry : weights)
        {
            const int32_t joint = file.I32();
            if (joint < 0)
                file.Fail();
            entry.joint = static_cast<uint32_t>(joint);
            m_requiredJointCount = std::max(m_requiredJointCount, size_t{entry.joint} + 1);
        }
        for (JointWeight& entry : weights)
            entry.weight = file.FiniteF32();

        // A single joint carries its vertex alone, whatever weight is stored.
        if (count == 1)
            weights.front().weight = 1;
    }
}

bool CJ8Skin::Deform(std::span<const Matrix44> skinMatrices)
{
    if (skinMatrices.size() < m_requiredJointCount)
        return false;

    const JointWeight* entry = m_weights.data();
    gfx::NormalUvVertex* vertex = m_vertices.data();
    for (const Influence& influence : m_influences)
    {
        if (influence.count > 0)
        {
            Float4 sum{};
            for (const JointWeight* end = entry + influence.count; entry != end; ++entry)
                sum += Transform(influence.position, skinMatrices[entry->joint]) * entry->weight;
            vertex->position = {sum[0], sum[1], sum[2]};
        }
        ++vertex;
    }
    return true;
}

void CJ8Skin::Draw()
{
    if (!g_pD3DDevice || m_indices.empty())
        return;

    if (!m_indexBuffer)
        m_indexBuffer = g_pD3DDevice->CreateIndexBuffer(m_indices);
    if (m_indexBuffer)
        g_pD3DDevice->DrawIndexed(gfx::Primitive::TriangleList, m_vertices, *m_indexBuffer);
}
