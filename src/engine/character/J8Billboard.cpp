/*
 * Draws a textured quad that turns with the camera while the middle of its lower edge stays on one
 * world point. Render draws nothing until Create has given it a texture.
 */
#include "engine/character/J8Billboard.h"

#include "engine/core/Device.h"
#include "platform/gfx/Device.h"

namespace
{
// In strip order, with the origin at the middle of the lower edge, so a larger scale grows the
// picture upwards and sideways from its point.
constexpr gfx::UvVertex kQuad[] = {
    {{-0.5f, 1, 0}, {0, 0}},
    {{0.5f, 1, 0}, {1, 0}},
    {{-0.5f, 0, 0}, {0, 1}},
    {{0.5f, 0, 0}, {1, 1}},
};
}

bool CJ8Billboard::Create(std::string_view textureName)
{
    const bool loaded = m_texture.GetSize().width > 0;
    // The stored name is compared with the normalized one, so asking again for the same picture
    // reads nothing.
    if (loaded && m_texture.GetFileName() == NormalizeFileName(textureName))
        return true;
    return m_texture.LoadFromFile(textureName);
}

void CJ8Billboard::Render(const Matrix44& view)
{
    const gfx::Texture* texture = m_texture.Get();
    if (!texture)
        return;

    // Without its translation, a rigid view is a rotation whose transpose undoes the camera's
    // turn.
    Matrix44 viewRotation = view;
    viewRotation.SetPos({});

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Scaling(m_scale) * viewRotation.Transposed() *
                    Matrix44::Translation(m_position));
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetFilter(0, gfx::Filter::Anisotropic);
    device.SetTexture(0, texture);
    device.SetColorOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    device.Draw(gfx::Primitive::TriangleStrip, kQuad);
}
