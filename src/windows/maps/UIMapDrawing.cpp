// The masked picture, the player's arrow and the camera's cone.
#include "windows/maps/UIMap.h"

#include "engine/core/Device.h"
#include "engine/core/J8Texture.h"
#include "engine/core/ScreenDraw.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIString.h"
#include "windows/maps/MapArrow.h"

namespace
{
// kFormat describes the members below it, a screen position with rhw, a colour and two UV sets, so
// the two must change together. Being static, it takes no room in a vertex.
struct MaskedVertex
{
    static constexpr gfx::VertexFormat kFormat{.screenSpace = true, .color = true, .uvSets = 2};
    float x = 0, y = 0, z = 0, rhw = 1;
    Color color = kWhite;
    Vector2 mapUv{};
    Vector2 maskUv{};
};

constexpr MapArrowLook kArrow{.wings = 1.2f};
}  // namespace

void CUIMap::Render()
{
    if (!IsVisible() || !g_pD3DDevice)
        return;

    // The order makes the layers: the picture lies lowest, then the window's children, then the
    // arrow. The position text follows the arrow so as not to be covered by it.
    DrawMaskedMap();
    CJ8UIBase::Render();
    if (m_worldSize.x <= 0 || m_worldSize.y <= 0 || m_orientation == Orientation::NoMap)
        return;
    if (IsArrowInside())
        DrawArrow(m_myPos, m_myDirection, kArrow);
    RenderChild(*m_myPosText);
}

void CUIMap::DrawMaskedMap() const
{
    if (!m_mask || !m_image->GetTexture())
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    SetScreenStates(device, m_image->GetTexture()->Get());
    // Keeps filtering at the picture's edge from blending in the opposite edge.
    device.SetAddress(0, gfx::Address::Clamp);
    device.SetTexture(1, m_mask->Get());
    device.SetTexCoords(1, gfx::TexCoords::Set1);
    // The second stage adds the mask's colour to the picture's, so black leaves it unchanged, and
    // takes alpha from the mask alone, which gives the map its shape.
    device.SetColorOp(1, gfx::StageOp::Add, gfx::StageArg::Texture, gfx::StageArg::Current);
    device.SetAlphaOp(1, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);

    const auto corner = [](int x, int y, Vector2 mapUv, Vector2 maskUv) {
        return MaskedVertex{.x = ToScreenEdge(x), .y = ToScreenEdge(y), .mapUv = mapUv, .maskUv = maskUv};
    };
    const Rect& view = m_image->GetRegion();
    const UVRect& uv = m_image->GetUVRect();
    // The map's coordinates come from ScrollUV and move with the player, while the mask's span the
    // whole texture and stay put. The corners run around the quad, as a fan needs.
    const std::array quad = {corner(view.left, view.top, {uv.left, uv.top}, {0, 0}),
                             corner(view.right, view.top, {uv.right, uv.top}, {1, 0}),
                             corner(view.right, view.bottom, {uv.right, uv.bottom}, {1, 1}),
                             corner(view.left, view.bottom, {uv.left, uv.bottom}, {0, 1})};
    device.Draw(gfx::Primitive::TriangleFan, quad);
}

bool CUIMap::IsArrowInside() const
{
    // Takes the position as it is, unlike CentreOn, so the arrow of a player outside the zone can
    // fall outside the view and is left out.
    const Vector2 me = WorldToMap(m_myPos.x, m_myPos.z);
    return m_image->GetRegion().Contains({ToInt(me.x), ToInt(me.y)});
}
