/*
 * Packs glyph pictures into shelves of one shared texture. Add finds or opens a shelf, writes the
 * pixels there and returns their place. Places from an earlier generation are void, so whoever
 * keeps one must compare Generation().
 */
#include "ui/GlyphAtlas.h"

#include "platform/gfx/Device.h"

namespace
{

constexpr int kShelfStep = 4;

}  // namespace

GlyphAtlas::GlyphAtlas() = default;
GlyphAtlas::~GlyphAtlas() = default;

GlyphAtlas& GlyphAtlas::For(gfx::Device& device)
{
    static GlyphAtlas atlas;
    if (!atlas.m_texture || !atlas.m_texture->BelongsTo(device))
    {
        atlas.m_texture = device.CreateTexture(kSize);
        atlas.StartGeneration();
    }
    return atlas;
}

Rect GlyphAtlas::Add(Size size, std::span<const Color> pixels)
{
    if (!m_texture || pixels.empty() || size.width > kSize.width || size.height > kSize.height)
        return {};

    // Glyphs are drawn texel for pixel, so they need no gap between them.
    Shelf& shelf = ShelfFor(size);
    const Rect area = Rect::At({shelf.used, shelf.top}, size);
    shelf.used = area.right;
    m_texture->Write(area, pixels);
    return area;
}

void GlyphAtlas::StartGeneration()
{
    m_shelves.clear();
    ++m_generation;
}

GlyphAtlas::Shelf& GlyphAtlas::ShelfFor(Size size)
{
    // Rounded up to a multiple of 4, so that similar heights share a shelf: 13 becomes (13 + 3) /
    // 4 * 4 = 16.
    const int height = (size.height + kShelfStep - 1) / kShelfStep * kShelfStep;
    for (Shelf& shelf : m_shelves)
    {
        if (shelf.height == height && shelf.used + size.width <= kSize.width)
            return shelf;
    }

    int top = m_shelves.empty() ? 0 : m_shelves.back().top + m_shelves.back().height;
    // New shelves only go below the last one. When that runs out, everything is dropped.
    if (top + height > kSize.height)
    {
        StartGeneration();
        top = 0;
    }
    m_shelves.push_back({.top = top, .height = height});
    return m_shelves.back();
}
