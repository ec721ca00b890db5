/*
 * Reads a quad of water from a stream and draws it with a sliding texture. The constructor reads
 * the fields in the order of the data, so no read or skip may change places. Tick moves the offset
 * by the time since the last tick, and Render applies it to a copy of the corners.
 */
#include "engine/world/WaterFall.h"

#include "base/ByteReader.h"
#include "base/Clock.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr std::string_view kTextureFolder = "./World/ENV/";
constexpr size_t kTextureNameSize = 255;
constexpr size_t kPaddingSize = 2;
// The second pair of triangles repeats the first with reversed winding, so the quad shows from
// behind too.
constexpr uint16_t kBothSides[] = {0, 1, 2, 0, 2, 3, 0, 3, 2, 0, 2, 1};

// Gives its two ends.
std::array<Vector3, 2> ReadCrossSection(ByteReader& in)
{
    const auto center = in.Finite<Vector3>();
    const Vector3 direction = in.Finite<Vector3>().Normalized();
    // A braced list is evaluated from left to right, so the first number read belongs to the first
    // end.
    return {center - direction * in.FiniteF32(), center + direction * in.FiniteF32()};
}
}  // namespace

CWaterFall::CWaterFall(ByteReader& in) : m_speed(in.FiniteF32()), m_lastTick(GetElapsedTime())
{
    in.Skip(sizeof(float));
    const auto from = ReadCrossSection(in);
    const auto to = ReadCrossSection(in);
    // The corners go around the quad, as kBothSides expects.
    m_corners = {{{from[0], {0, 0}}, {from[1], {1, 0}}, {to[1], {1, 1}}, {to[0], {0, 1}}}};

    // The corners' normals, which unlit water does not need, and their places, which follow from the above.
    in.Skip(2 * m_corners.size() * sizeof(Vector3));
    for (std::string& name : m_textureNames)
        name = in.FixedText(kTextureNameSize);
    in.Skip(kPaddingSize);
}

void CWaterFall::LoadTextures()
{
    Release();
    for (size_t i = 0; i < m_textures.size(); ++i)
    {
        if (!m_textureNames[i].empty())
            m_textures[i] = CJ8Mng<J8Texture>::Of(GetResourceSet())
                                .GetOrLoad(std::string(kTextureFolder) + m_textureNames[i]);
    }
}

void CWaterFall::Tick()
{
    const TimePoint now = GetElapsedTime();
    m_offset += m_speed * (now - m_lastTick);
    m_lastTick = now;
    // The offset runs either way with the speed's sign; past one whole texture it starts again
    // from 0.
    if (std::abs(m_offset) > 1)
        m_offset = 0;
}

void CWaterFall::Render(gfx::Device& device) const
{
    auto corners = m_corners;
    for (gfx::UvVertex& corner : corners)
        corner.uv.y -= m_offset;

    device.SetModulatedTexture(DeviceTextureOf(m_textures[0]));
    device.DrawIndexed(gfx::Primitive::TriangleList, corners, kBothSides);
}
