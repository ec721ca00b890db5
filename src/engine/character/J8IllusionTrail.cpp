/*
 * Builds and draws a textured strip from a row of points. Each point becomes two neighbouring
 * vertices, left and right, so m_vertices always has an even size and is changed in pairs. The
 * texture is spread again after a point is added or removed.
 */
#include "engine/character/J8IllusionTrail.h"

#include "base/Log.h"
#include "engine/core/Device.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr std::string_view kTextureFile = "fx\\particle\\ef_throw01.dxt";
}

CJ8IllusionTrail::CJ8IllusionTrail()
    : m_texture(CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(kTextureFile))
{}

size_t CJ8IllusionTrail::AddPoint(const Vector3& position)
{
    // A limit of 1000 vertices means 500 points.
    if (m_vertices.size() >= kMaxVertices)
    {
        WriteLog("Too Long Illusion");
        return m_vertices.size();
    }
    m_vertices.push_back({position - m_side, {0, 0}});
    m_vertices.push_back({position + m_side, {1, 0}});
    SpreadTexture();
    return m_vertices.size();
}

void CJ8IllusionTrail::RemoveFront()
{
    if (m_vertices.empty())
        return;
    m_vertices.erase(m_vertices.begin(), m_vertices.begin() + 2);
    SpreadTexture();
}

void CJ8IllusionTrail::SpreadTexture()
{
    for (size_t left = 0; left < m_vertices.size(); left += 2)
    {
        // Three points give 0, 2/5 and 4/5. The divisor is at least 1, as the loop does not run
        // for an empty strip.
        const float v = static_cast<float>(left) / static_cast<float>(m_vertices.size() - 1);
        m_vertices[left].uv.y = m_vertices[left + 1].uv.y = v;
    }
}

size_t CJ8IllusionTrail::Render() const
{
    if (m_vertices.empty() || !g_pD3DDevice)
        return m_vertices.size();

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    // The vertices are used as world positions, so no owner's matrix may apply.
    device.SetWorld(Matrix44::Identity());
    device.SetBlend(gfx::Blend::SrcColor, gfx::Blend::SrcAlpha);
    device.SetDepthTest(false);
    device.SetDepthWrite(false);
    device.SetLighting(false);
    device.SetCull(gfx::Cull::None);
    device.SetModulatedTexture(DeviceTextureOf(m_texture));
    device.Draw(gfx::Primitive::TriangleStrip, m_vertices);
    return m_vertices.size();
}
