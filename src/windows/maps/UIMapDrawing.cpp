// The masked picture, the player's arrow and the camera's cone.
#include "windows/maps/UIMap.h"

#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8Texture.h"
#include "engine/core/ScreenDraw.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIString.h"
#include "world/characters/ModelEntity.h"

#include <cmath>

namespace
{
struct MaskedVertex
{
    static constexpr gfx::VertexFormat kFormat{.screenSpace = true, .color = true, .uvSets = 2};
    float x = 0, y = 0, z = 0, rhw = 1;
    Color color = kWhite;
    Vector2 mapUv{};
    Vector2 maskUv{};
};

// In arrow sizes. Unturned, both shapes point down the screen.
struct Corner
{
    float x;
    float y;
    Color color = kWhite;
};

constexpr float kArrowSize = 5.5f;
constexpr std::array<Corner, 6> kArrow = {
    {{0, 1}, {0, -0.5f}, {1.2f, -1.2f}, {0, 1}, {-1.2f, -1.2f}, {0, -0.5f}}};
constexpr std::array<Corner, 3> kCone = {{{-4, 4, 0x03FF0000}, {0, -0.5f, 0x90FF0000}, {4, 4, 0x03FF0000}}};

template <size_t N>
void DrawTurned(const std::array<Corner, N>& shape, Vector2 centre, float angle)
{
    const float sine = std::sin(angle) * kArrowSize;
    const float cosine = std::cos(angle) * kArrowSize;
    std::array<gfx::ScreenVertex, N> vertices;
    for (size_t i = 0; i < N; ++i)
        vertices[i] = {.x = centre.x + shape[i].x * cosine - shape[i].y * sine,
                       .y = centre.y + shape[i].x * sine + shape[i].y * cosine,
                       .color = shape[i].color};
    g_pD3DDevice->Draw(gfx::Primitive::TriangleList, vertices);
}
}  // namespace

void CUIMap::Render()
{
    if (!IsVisible() || !g_pD3DDevice)
        return;

    DrawMaskedMap();
    CJ8UIBase::Render();
    if (m_worldSize.x <= 0 || m_worldSize.y <= 0 || m_orientation == Orientation::NoMap)
        return;
    DrawArrow(IsArrowInside());
    RenderChild(*m_myPosText);
}

void CUIMap::DrawMaskedMap() const
{
    if (!m_mask || !m_image->GetTexture())
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    SetScreenStates(device, m_image->GetTexture()->Get());
    device.SetAddress(0, gfx::Address::Clamp);
    device.SetTexture(1, m_mask->Get());
    device.SetTexCoords(1, gfx::TexCoords::Set1);
    device.SetColorOp(1, gfx::StageOp::Add, gfx::StageArg::Texture, gfx::StageArg::Current);
    device.SetAlphaOp(1, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);

    const auto corner = [](int x, int y, Vector2 mapUv, Vector2 maskUv) {
        return MaskedVertex{.x = ToScreenEdge(x), .y = ToScreenEdge(y), .mapUv = mapUv, .maskUv = maskUv};
    };
    const Rect& view = m_image->GetRegion();
    const UVRect& uv = m_image->GetUVRect();
    const std::array quad = {corner(view.left, view.top, {uv.left, uv.top}, {0, 0}),
                             corner(view.right, view.top, {uv.right, uv.top}, {1, 0}),
                             corner(view.right, view.bottom, {uv.right, uv.bottom}, {1, 1}),
                             corner(view.left, view.bottom, {uv.left, uv.bottom}, {0, 1})};
    device.Draw(gfx::Primitive::TriangleFan, quad);
}

bool CUIMap::IsArrowInside() const
{
    const Vector2 me = WorldToMap(m_myPos.x, m_myPos.z);
    return m_image->GetRegion().Contains({ToInt(me.x), ToInt(me.y)});
}

void CUIMap::DrawArrow(bool draw) const
{
    if (!draw)
        return;

    const gfx::StateScope scope(*g_pD3DDevice);
    SetScreenStates(*g_pD3DDevice);
    const Vector2 me = WorldToMap(m_myPos.x, m_myPos.z);
    const float turn = m_orientation == Orientation::Turned ? kPi / 2 : 0;
    DrawTurned(kCone, me, YawTowards(g_CameraState.lookAt - g_CameraState.eye) + turn);
    DrawTurned(kArrow, me, m_myDirection + turn);
}
