/*
 * Turns a guild's mark into a texture, made on first use, and draws it mirrored to undo the
 * reversed pixel order.
 */
#include "world/GuildEmblem.h"

#include "engine/core/Device.h"
#include "ui/UIDraw.h"

#include <algorithm>

gfx::Texture* GuildEmblem::Texture()
{
    if (!m_texture && g_pD3DDevice)
        m_texture = g_pD3DDevice->CreateTexture({kSize, kSize});
    return m_texture.get();
}

bool GuildEmblem::Set(const Pixels& pixels)
{
    const bool drawn = std::ranges::any_of(pixels, [](uint8_t byte) { return byte != 0; });
    if (!Texture())
        return drawn;

    std::array<Color, kSize * kSize> colors;
    const Color alpha = drawn ? kBlack : 0;
    for (size_t i = 0; i < colors.size(); ++i)
    {
        // Pixel 0 comes from source pixel 255, at byte 765: the right end of the top row.
        // Reversing thus puts the top row first, but each row runs right to left.
        const uint8_t* bgr = &pixels[3 * (colors.size() - 1 - i)];
        colors[i] = alpha | static_cast<Color>(bgr[2] << 16 | bgr[1] << 8 | bgr[0]);
    }
    m_texture->Write(colors);
    return drawn;
}

void GuildEmblem::Draw(const Rect& area) const
{
    constexpr UVRect kMirrored{1, 0, 0, 1};
    DrawUIQuad(m_texture.get(), area, kMirrored, kWhite);
}
