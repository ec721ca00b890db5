/*
 * Flattens the meshes of a character's visible parts and plugs onto the ground and draws them as a
 * translucent shape. AddShadow picks the meshes and hands each to AddMesh, which shifts the
 * vertices along the light, gives them a height and appends them to shared buffers, cut into
 * batches that 16-bit indices can reach. Render only reads those buffers, so meshes have to be
 * added before it runs, and they pile up until ClearShadows.
 */
#include "engine/world/ProjectShadow.h"

#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/core/Device.h"
#include "engine/core/J8Skin.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/NoHeight.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr Vector3 kDefaultDirection{1.0f, 1.5f, 0.5f};
constexpr Color kOpacityFactor = 0x55555555;
constexpr size_t kMaxBatchVertices = 65536;

// How far a shadow floats, so that what it lies on does not hide it.
constexpr float kFlatLift = 0.011f;
constexpr float kTerrainLift = 0.06f;

// Null for someone on a bridge or a roof, or outside the zone.
const CJ8Terrain* TerrainUnder(const Vector3& feet)
{
    // With null, ShadowHeight puts the whole shadow level with the feet.
    return g_pTerrain && g_pTerrain->GetHeight(feet.x, feet.z) >= feet.y ? g_pTerrain : nullptr;
}

// A shadow follows the terrain. On water it lies level with the feet, but never under a bank.
float ShadowHeight(const CJ8Terrain* terrain, float x, float z, float feetHeight)
{
    if (terrain)
    {
        const int tile = terrain->GetTileValue(ToInt(x / kTileSize), ToInt(z / kTileSize));
        const float ground = terrain->GetHeight(x, z);
        // On a water tile, ground below the feet is passed over: feet at 5 over ground at 3 give
        // 5.011, not 3.06.
        const bool isWater = tile == tile_value::kWater || tile == tile_value::kStillWater;
        if (ground != kNoHeight && (!isWater || ground > feetHeight))
            return ground + kTerrainLift;
    }
    return feetHeight + kFlatLift;
}
}  // namespace

CProjectShadow::CProjectShadow()
{
    g_pProjectShadow = this;
    SetDefaultLight();
}

CProjectShadow::~CProjectShadow()
{
    // A newer shadow may have taken the pointer over, and the end of an older one must not clear
    // it.
    if (g_pProjectShadow == this)
        g_pProjectShadow = nullptr;
}

void CProjectShadow::SetDefaultLight()
{
    m_lightDirection = kDefaultDirection.Normalized();
    m_enabled = true;
}

void CProjectShadow::AddShadow(const CJ8Chr& character, Color color)
{
    const Vector3& feet = character.GetPos();
    // Any level but the far one uses the near skins.
    const int level = character.GetLevel() == CJ8Chr::kFarLevel ? CJ8Chr::kFarLevel : CJ8Chr::kNearLevel;
    for (int slot = 0; slot < character.GetPartCount(); ++slot)
    {
        const CJ8CPart* part = character.GetPart(slot);
        // An empty slot, a hidden part and a part without a skin for this level all end up as null
        // and are passed over.
        if (const CJ8Skin* skin = part && part->IsVisible() ? part->GetSkin(level) : nullptr)
            AddMesh(skin->Vertices(), skin->Indices(), character.GetMatrix(), feet, color);
    }

    for (int slot = 0; slot < character.GetPlugCount(); ++slot)
    {
        const CJ8CPlug* plug = character.GetPlug(slot);
        if (!plug || !plug->IsVisible())
            continue;
        // A plug is placed by the flight matrix of the throw weapon at its mount; without one it
        // casts no shadow.
        if (const CJ8ThrowWeapon* mount = character.GetThrowWeapon(plug->GetMountIndex()))
            AddMesh(plug->Mesh().Vertices(), plug->Mesh().Indices(),
                    plug->GetWorldMatrix(mount->GetFlightMatrix()), feet, color);
    }
}

void CProjectShadow::AddMesh(std::span<const gfx::NormalUvVertex> vertices, std::span<const uint16_t> indices,
                             const Matrix44& world, const Vector3& feet, Color color)
{
    if (!m_enabled || indices.empty())
        return;

    // Indices count from the batch's first vertex, so a batch of exactly 65536 vertices still
    // fits, with 65535 as its highest index. A mesh is never split between two batches.
    if (m_batches.empty() || m_batches.back().vertexCount + vertices.size() > kMaxBatchVertices)
        m_batches.push_back({.firstVertex = m_vertices.size(), .firstIndex = m_indices.size()});
    Batch& batch = m_batches.back();
    // vertexCount must still be the count before this mesh: with 100 vertices in the batch, index
    // 5 becomes 105.
    for (const uint16_t index : indices)
        m_indices.push_back(static_cast<uint16_t>(batch.vertexCount + index));
    batch.indexCount += indices.size();
    batch.vertexCount += vertices.size();

    const Vector3 along = m_lightDirection.Flat();
    const Vector3 shiftPerHeight = along * (along.Magnitude() / std::abs(m_lightDirection.y));
    const CJ8Terrain* terrain = TerrainUnder(feet);
    for (const gfx::NormalUvVertex& vertex : vertices)
    {
        Vector3 point = vertex.position * world;
        // A point below the feet is shifted the same way as one equally far above them.
        point += shiftPerHeight * std::abs(point.y - feet.y);
        // The ground is looked up at the shifted place, so this has to follow the shift.
        point.y = ShadowHeight(terrain, point.x, point.z, feet.y);
        m_vertices.push_back({point, color});
    }
}

void CProjectShadow::ClearShadows()
{
    m_vertices.clear();
    m_indices.clear();
    m_batches.clear();
}

void CProjectShadow::Render() const
{
    if (!m_enabled || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Identity());
    // A pixel passes only while its stencil value is 0, and drawing it counts that up, so the
    // stencil must be back at 0 before a frame's first shadow.
    device.SetStencil(gfx::Compare::Equal, 0, gfx::StencilOp::Increment);
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetAlphaTest(false);
    // Flattening can reverse a triangle's winding, so neither side may be culled.
    device.SetCull(gfx::Cull::None);
    device.SetDepthWrite(false);
    device.SetLighting(false);
    device.SetTexture(0, nullptr);
    device.SetTextureFactor(kOpacityFactor);
    // Colour comes from the vertices, opacity from the factor, whose alpha of 0x55 is 85 of 255, a
    // third.
    device.SetColorOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Diffuse);
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Factor);
    device.DisableStage(1);

    for (const Batch& batch : m_batches)
    {
        device.DrawIndexed(gfx::Primitive::TriangleList,
                           std::span(m_vertices).subspan(batch.firstVertex, batch.vertexCount),
                           std::span(m_indices).subspan(batch.firstIndex, batch.indexCount));
    }
}
