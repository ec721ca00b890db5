/*
 * Reads a ground layer's record, loads its textures, measures how opaque it is over each terrain
 * cell, and sets the device up to draw it. Read must come before LoadTextures, and that before
 * MeasureCoverage and SetStates. The measurement and the device states depend on each other: both
 * must take opacity from the same texture and the same texels.
 */
#include "engine/world/J8TerrainLayer.h"

#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

#include <algorithm>

namespace
{
using Coverage = CJ8TerrainLayer::Coverage;

constexpr size_t kUnusedTailSize = 70;

// The first and last texel that linear filtering reads within a cell.
std::pair<int, int> TexelsOfCell(int cell, int cellCount, int texelCount)
{
    // Filtering reaches half a texel past the cell on both sides. With 64 cells over 256 texels,
    // cell 1 reads texels 3 to 8; cell 0 would start at -1 and is clamped to 0.
    const double texelsPerCell = static_cast<double>(texelCount) / cellCount;
    return {std::max(ToInt(std::floor(cell * texelsPerCell - 0.5)), 0),
            std::min(ToInt(std::ceil((cell + 1) * texelsPerCell - 0.5)), texelCount - 1)};
}

Coverage CoverageOf(std::span<const Color> texels, int width, std::pair<int, int> columns,
                    std::pair<int, int> rows)
{
    // The OR has alpha 0 only if every texel is clear, and the AND has alpha 255 only if every
    // texel is solid. Alphas 0x80 and 0x7F give 0xFF and 0, hence Partial.
    Color any = 0;
    Color all = kWhite;
    for (int row = rows.first; row <= rows.second; ++row)
    {
        for (int column = columns.first; column <= columns.second; ++column)
        {
            const Color texel = texels[static_cast<size_t>(row) * width + column];
            any |= texel;
            all &= texel;
        }
    }
    return AlphaOf(any) == 0 ? Coverage::Clear : AlphaOf(all) == 0xFF ? Coverage::Solid : Coverage::Partial;
}

Coverage CoverageOf(const gfx::Texture& texture)
{
    return CoverageOf(texture.Decode(), texture.Width(), {0, texture.Width() - 1}, {0, texture.Height() - 1});
}
}  // namespace

void CJ8TerrainLayer::Read(LoadContext& file, int patchCount)
{
    m_colorName = file.Text32(LoadContext::kMaxFileNameLength);
    m_alphaName = file.Text32(LoadContext::kMaxFileNameLength);
    m_tiling = {std::trunc(file.FiniteF32()), std::trunc(file.FiniteF32())};
    // Truncation comes first, so 0.7 by 0.3 also ends up here and gets one repeat per patch. A
    // single zero is kept.
    if (m_tiling == Vector2{})
        m_tiling = Vector2{1, 1} * static_cast<float>(patchCount);
    // The reader has to stand at the next record when this returns.
    file.Skip(kUnusedTailSize);
}

void CJ8TerrainLayer::LoadTextures()
{
    CJ8Mng<J8Texture>& textures = CJ8Mng<J8Texture>::Of(ResourceSet::Zone);
    m_color = textures.GetOrLoad(m_colorName);
    m_alpha = textures.GetOrLoad(m_alphaName);
}

std::vector<Coverage> CJ8TerrainLayer::MeasureCoverage(int cellsPerSide) const
{
    const size_t cellCount = static_cast<size_t>(cellsPerSide) * cellsPerSide;
    const gfx::Texture* alpha = DeviceTextureOf(m_alpha);
    if (!alpha)
    {
        const gfx::Texture* color = DeviceTextureOf(m_color);
        // With no alpha texture, opacity comes from the colour texture, as in SetStates. It
        // repeats, so one answer serves all cells. If the colour texture is missing too, or
        // m_alpha is set but has no device texture, Partial claims neither that the layer is
        // absent nor that it hides what lies beneath.
        return std::vector(cellCount, color && !m_alpha ? CoverageOf(*color) : Coverage::Partial);
    }

    const std::vector<Color> texels = alpha->Decode();
    std::vector<Coverage> coverage;
    coverage.reserve(cellCount);
    for (int z = 0; z < cellsPerSide; ++z)
    {
        // Texture rows run against z: with 64 cells over 256 texels, the cells at z 0 read rows
        // 251 to 255.
        const auto rows = TexelsOfCell(cellsPerSide - 1 - z, cellsPerSide, alpha->Height());
        for (int x = 0; x < cellsPerSide; ++x)
            coverage.push_back(
                CoverageOf(texels, alpha->Width(), TexelsOfCell(x, cellsPerSide, alpha->Width()), rows));
    }
    return coverage;
}

void CJ8TerrainLayer::SetStates(gfx::Device& device) const
{
    device.SetBlend(gfx::Blend::SrcAlpha, gfx::Blend::InvSrcAlpha);
    device.SetModulatedTexture(DeviceTextureOf(m_color));
    // This alpha stands if stage 1 is disabled below; otherwise stage 1 replaces it with the alpha
    // texture's.
    device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    device.SetTextureTransform(0, Matrix44::Scaling({m_tiling.x, m_tiling.y, 1}));

    const gfx::Texture* alpha = DeviceTextureOf(m_alpha);
    device.SetTexture(1, alpha);
    if (!alpha)
    {
        device.DisableStage(1);
        return;
    }
    device.SetColorOp(1, gfx::StageOp::Modulate, gfx::StageArg::Texture, gfx::StageArg::Current);
    device.SetAlphaOp(1, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
    // Both stages share one set of coordinates; only stage 0 scales them by the tiling, so the
    // alpha texture is not repeated.
    device.SetTexCoords(1, gfx::TexCoords::Set0);
    device.DisableTextureTransform(1);
    // Only the texels that MeasureCoverage looked at may be read, or a skipped layer would show as a hole.
    device.SetAddress(1, gfx::Address::Clamp);
    device.SetFilter(1, gfx::Filter::Linear);
    // A smaller mip level would mix in texels from outside the cell's range.
    device.SetMipFilter(1, gfx::Filter::None);
}
