#include "ui/AntiFont.h"

#include "base/CodePage.h"

namespace
{

constexpr char32_t kFirstPrintable = U' ';

uint8_t CoverageAt(const platform::Glyph& glyph, int x, int y)
{
    const bool inside = x >= 0 && x < glyph.width && y >= 0 && y < glyph.height;
    return inside ? glyph.coverage[y * glyph.width + x] : 0;
}

// White ink on a black rim. The text's colour multiplies both, so only the ink takes it.
Color OutlinedTexel(const platform::Glyph& glyph, int x, int y)
{
    int around = 0;
    for (int dy = -1; dy <= 1; ++dy)
    {
        for (int dx = -1; dx <= 1; ++dx)
            around += CoverageAt(glyph, x + dx, y + dy) / (dx != 0 && dy != 0 ? 2 : 1);
    }
    const int ink = CoverageAt(glyph, x, y);
    const int rim = std::min(around, 200);
    const int alpha = ink + rim * (255 - ink) / 255;
    const int grey = alpha > 0 ? ink * 255 / alpha : 0;
    return Argb(alpha, grey, grey, grey);
}

AntiFont::Image Paint(const platform::Glyph& glyph, bool outlined, GlyphAtlas& atlas)
{
    if (glyph.coverage.empty())
        return {};

    const int rim = outlined ? 1 : 0;
    std::vector<Color> pixels;
    for (int y = -rim; y < glyph.height + rim; ++y)
    {
        for (int x = -rim; x < glyph.width + rim; ++x)
            pixels.push_back(outlined ? OutlinedTexel(glyph, x, y)
                                      : WithAlpha(kWhite, CoverageAt(glyph, x, y)));
    }
    return {{glyph.left - rim, glyph.top - rim},
            atlas.Add({glyph.width + 2 * rim, glyph.height + 2 * rim}, pixels)};
}

}  // namespace

AntiFont::AntiFont(const platform::FontStyle& style) : m_face(style), m_lineHeight(m_face.LineHeight()) {}

AntiFont::Image AntiFont::GetImage(std::string_view character, bool outlined, GlyphAtlas& atlas)
{
    Entry& entry = Find(character);
    if (entry.codePoint < kFirstPrintable)
        return {};

    Placed& placed = outlined ? entry.outlined : entry.plain;
    if (placed.generation != atlas.Generation())
    {
        placed.image = Paint(m_face.Rasterize(entry.codePoint), outlined, atlas);
        placed.generation = atlas.Generation();
    }
    return placed.image;
}

AntiFont::Entry& AntiFont::Find(std::string_view character)
{
    const auto first = static_cast<uint8_t>(character.front());
    if (first < m_ascii.size())
    {
        if (!m_ascii[first])
            m_ascii[first] = Measure(character);
        return *m_ascii[first];
    }

    const uint8_t second = character.size() > 1 ? static_cast<uint8_t>(character[1]) : 0;
    const auto [place, isNew] = m_others.try_emplace(static_cast<uint16_t>(first << 8 | second));
    if (isNew)
        place->second = Measure(character);
    return place->second;
}

AntiFont::Entry AntiFont::Measure(std::string_view character) const
{
    Entry entry;
    entry.codePoint = cp949::CodePoint(character);
    if (entry.codePoint == U'\t')
        entry.codePoint = U' ';
    entry.advance = entry.codePoint < kFirstPrintable ? 0 : m_face.Advance(entry.codePoint);
    return entry;
}
