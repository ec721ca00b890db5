/*
 * Keeps the flakes apart from their vertices, which each Move builds anew for the visible ones and
 * Draw then uses. The base class lets a flake's position fall and wrap; the middle of the triangle
 * circles that position at a distance of 1. A flake is shaped in Create and again whenever it
 * falls out of the box.
 */
#include "engine/world/J8GESnow.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

#include <numbers>

namespace
{
constexpr std::string_view kTextureFile = "WORLD\\ENV\\Snow.DXT";
constexpr Vector2 kCornerUvs[] = {{0.5f, 0}, {1, 1}, {0, 1}};
// In radians a second: a full circle of 2 pi takes 20 seconds.
constexpr float kSpinRate = kPi * 0.1f;
constexpr float kEquilateralTip = std::numbers::inv_sqrt3_v<float>;
}  // namespace

void CJ8GESnow::Release()
{
    m_flakes.clear();
    m_vertices.clear();
    m_texture.reset();
    CJ8GlobalEffect::Release();
}

void CJ8GESnow::Create(const Settings& settings)
{
    m_flakes.resize(Begin(settings, "Snow"));
    for (Flake& flake : m_flakes)
    {
        flake.position = RandomPlace();
        Shape(flake, 0.5f, 0.5f);
    }

    m_texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(kTextureFile);
    if (!m_texture)
        WriteLog("Texture pointer is NULL!");
}

void CJ8GESnow::Shape(Flake& flake, float tip, float base) const
{
    flake.spin = RandomPart() * kTwoPi;
    // Half a turn covers every facing, because Draw turns culling off and the triangle shows from
    // both sides.
    const float facing = RandomPart() * kPi;
    const float size = GetSettings().particleSize;
    const Vector3 side = Vector3{std::cos(facing), 0, std::sin(facing)} * (size / 2);
    const Vector3 down{0, -base * size, 0};
    flake.corners = {Vector3{0, tip * size, 0}, down + side, down - side};
}

void CJ8GESnow::Move(size_t count)
{
    m_vertices.clear();
    for (Flake& flake : std::span(m_flakes).first(count))
    {
        // A tip 0.577 widths up and a base 0.289 widths down make a height of 0.866 widths, which
        // is an equilateral triangle around its centre. Flakes fresh from Create are a full width
        // high until they first fall out.
        if (Fall(flake.position))
            Shape(flake, kEquilateralTip, kEquilateralTip / 2);

        flake.spin = WrapAngle(flake.spin + g_fFrameTime * kSpinRate);
        const Vector3 middle = flake.position + Vector3{std::cos(flake.spin), 0, std::sin(flake.spin)};
        for (size_t corner = 0; corner < flake.corners.size(); ++corner)
            m_vertices.push_back({middle + flake.corners[corner], kCornerUvs[corner]});
    }
}

void CJ8GESnow::Draw(gfx::Device& device, size_t count) const
{
    device.SetCull(gfx::Cull::None);
    // A flake's clear corners must not cut holes into what is drawn behind it later.
    device.SetAlphaTest(gfx::Compare::Greater, 0);
    device.SetAddress(0, gfx::Address::Border);
    device.SetModulatedTexture(DeviceTextureOf(m_texture));
    device.Draw(gfx::Primitive::TriangleList, gfx::VertexSpan(m_vertices).Slice(0, 3 * count));
}
