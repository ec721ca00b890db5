/*
 * Turns a progressive mesh into one list of vertices and a list of indices for each level of
 * detail. LevelForDistance picks a level and Draw shows it. The device's buffers are made at the
 * first Draw that needs them, and the levels share a single vertex buffer.
 */
#include "engine/core/J8PMesh.h"

#include "base/Log.h"
#include "engine/core/Device.h"
#include "engine/core/ProgressiveMesh.h"
#include "platform/gfx/Device.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr size_t kMaxDetailRanges = 32;
}

CJ8PMesh::CJ8PMesh() = default;
CJ8PMesh::~CJ8PMesh() = default;

void CJ8PMesh::Release()
{
    m_vertices.clear();
    m_vertexBuffer.reset();
    m_levels.clear();
    m_bounds = {};
    m_radius = 0;
    CJ8FileObject::Release();
}

bool CJ8PMesh::Load(LoadContext& file)
{
    ProgressiveMesh mesh;
    // All the checks come before the first change to the geometry, so a refused file leaves the
    // old levels usable.
    if (!CJ8FileObject::Load(file) || !mesh.Read(file) || mesh.DetailRanges().size() > kMaxDetailRanges)
        return false;

    m_vertices.assign(mesh.Vertices().begin(), mesh.Vertices().end());
    // Draw makes a buffer only when there is none, so the old one would go on showing the old
    // vertices.
    m_vertexBuffer.reset();
    m_bounds = BoundingBox::Around(m_vertices);
    m_radius = m_bounds.Radius();

    m_levels.clear();
    // The distance of level 0 is never compared, as the search starts at level 1.
    m_levels.push_back({0, mesh.BuildFullIndices(), nullptr});
    for (const ProgressiveMesh::DetailRange& range : mesh.DetailRanges())
    {
        // A negative count becomes 0 rather than a huge size_t.
        const auto vertexCount = static_cast<size_t>(std::max(range.vertexCount, 0));
        m_levels.push_back({range.distance, mesh.BuildIndices(vertexCount), nullptr});
    }
    return true;
}

std::span<const uint16_t> CJ8PMesh::Indices(size_t level) const
{
    if (level >= m_levels.size())
        return {};
    return m_levels[level].indices;
}

size_t CJ8PMesh::LevelForDistance(float distance)
{
    size_t level = kFullLevel + 1;
    if (level >= m_levels.size())
    {
        if (!std::exchange(m_missingTableLogged, true))
            WriteLog("LOD control value is NULL! ({})", GetFileName());
        return kFullLevel;
    }
    // With rows at 10, 20 and 30, a distance of 15 passes the first and stops at level 2, while 99
    // stays at level 3, the last.
    while (level + 1 < m_levels.size() && distance > m_levels[level].distance)
        ++level;
    return level;
}

void CJ8PMesh::Draw(size_t level)
{
    // Indices is also empty for a level that does not exist, which guards the access to m_levels
    // below.
    if (!g_pD3DDevice || Indices(level).empty())
        return;

    std::unique_ptr<gfx::IndexBuffer>& indexBuffer = m_levels[level].buffer;
    if (!m_vertexBuffer)
        m_vertexBuffer = g_pD3DDevice->CreateVertexBuffer(m_vertices);
    if (!indexBuffer)
        indexBuffer = g_pD3DDevice->CreateIndexBuffer(Indices(level));
    if (m_vertexBuffer && indexBuffer)
        g_pD3DDevice->DrawIndexed(gfx::Primitive::TriangleList, *m_vertexBuffer, *indexBuffer);
}
