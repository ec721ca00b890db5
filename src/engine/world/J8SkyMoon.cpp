/*
 * Draws the moon as one cell of a phase texture. Init loads the texture and picks a starting
 * phase, SetPhase turns a phase into the sprite's texture rectangle, and Render binds the texture
 * and draws.
 */
#include "engine/world/J8SkyMoon.h"

#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr int kColumns = 6;
constexpr int kRows = 4;
constexpr int kFirstPhase = 10;
constexpr Vector2 kPhaseSize{1.0f / kColumns, 1.0f / kRows};
}  // namespace

void CJ8SkyMoon::Init(std::string_view textureName, ResourceSet set)
{
    m_texture = CJ8Mng<J8Texture>::Of(set).GetOrLoad(textureName);
    SetPhase(kFirstPhase);
}

void CJ8SkyMoon::SetPhase(int phase)
{
    m_phase = phase % (kColumns * kRows);
    // Phase 10 gives column 4 and row 1, so u runs from 4/6 to 5/6 and v from 1/4 to 2/4.
    const int column = m_phase % kColumns;
    const int row = m_phase / kColumns;
    m_sprite.uvMin = {static_cast<float>(column) * kPhaseSize.x, static_cast<float>(row) * kPhaseSize.y};
    m_sprite.uvMax = m_sprite.uvMin + kPhaseSize;
}

void CJ8SkyMoon::Render(gfx::Device& device) const
{
    device.SetModulatedTexture(DeviceTextureOf(m_texture));
    m_sprite.Draw(device);
}
