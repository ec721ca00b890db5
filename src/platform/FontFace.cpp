/*
 * Turns characters into coverage pictures placed on a line of text. The constructor takes a source
 * and its line metrics from FontLibrary; ShapeOf then settles, for each character, which source
 * draws it and whether the strokes need thickening. Advance and Rasterize both build on ShapeOf,
 * so measured and drawn widths agree. Outlines belong to the library's cache, so Rasterize alters
 * and renders a copy.
 */
#include "platform/FontFace.h"

#include "base/Log.h"
#include "platform/Files.h"
#include "platform/FontLibrary.h"

#include FT_OUTLINE_H

#include <algorithm>
#include <memory>

namespace platform
{
namespace
{

constexpr int kMaxPixelHeight = 256;
constexpr int kMaxGlyphSide = 4 * kMaxPixelHeight;

// FreeType counts outlines in 64ths of a pixel, and advances and matrices in 65,536ths.
constexpr FT_Pos kOutlinePixel = 64;
constexpr FT_Fixed kFixedOne = 0x10000;
// Moves a point right by a fifth of its height: 10 pixels above the base line gives 2 pixels, and
// the base line itself stays put.
constexpr FT_Matrix kSlant{kFixedOne, kFixedOne / 5, 0, kFixedOne};

using OwnedGlyph = std::unique_ptr<FT_GlyphRec, decltype(&FT_Done_Glyph)>;

// Halves round up: 100 in 64ths is (100 + 32) / 64 = 2 pixels. Negative values become 0.
int RoundToPixels(FT_Pos value, FT_Pos onePixel)
{
    return static_cast<int>(std::clamp<FT_Pos>((value + onePixel / 2) / onePixel, 0, kMaxGlyphSide));
}

// Null when the copy fails, and still an outline when it is too large or can't be rendered, so the
// caller must look at the format.
OwnedGlyph Render(FT_Glyph outline, int thickening, bool slanted)
{
    FT_Glyph glyph = nullptr;
    if (FT_Glyph_Copy(outline, &glyph) == 0)
    {
        FT_Outline& points = reinterpret_cast<FT_OutlineGlyph>(glyph)->outline;
        FT_Outline_EmboldenXY(&points, thickening * kOutlinePixel, 0);
        if (slanted)
            FT_Outline_Transform(&points, &kSlant);

        FT_BBox box;
        FT_Glyph_Get_CBox(glyph, FT_GLYPH_BBOX_PIXELS, &box);
        // Checked first because rendering allocates by this size. On success the call frees the
        // outline copy and puts the bitmap in its place.
        if (std::max(box.xMax - box.xMin, box.yMax - box.yMin) <= kMaxGlyphSide)
            FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true);
    }
    return {glyph, FT_Done_Glyph};
}

// A small full stop or colon is spread over several pixels, none of which it covers, and all but vanishes.
void StretchToFullInk(std::vector<uint8_t>& coverage)
{
    // With 100 as the darkest, 50 becomes 50 * 255 / 100 = 127. A blank glyph returns early, which
    // avoids dividing by zero.
    const int darkest = coverage.empty() ? 0 : std::ranges::max(coverage);
    if (darkest == 0)
        return;
    for (uint8_t& ink : coverage)
        ink = static_cast<uint8_t>(ink * UINT8_MAX / darkest);
}

}  // namespace

struct FontFace::Shape
{
    FT_Glyph outline = nullptr;
    int thickening = 0;  // pixels added to the strokes of a face that has no bold of its own

    int Advance() const { return outline ? RoundToPixels(outline->advance.x, kFixedOne) + thickening : 0; }
};

FontFace::FontFace(const FontStyle& style)
    : m_pixelHeight(std::clamp(style.pixelHeight, 1, kMaxPixelHeight)), m_bold(style.bold),
      m_italic(style.italic)
{
    FontLibrary& library = FontLibrary::Instance();
    FontSource* source = library.Find(style.face, m_bold);
    const auto metrics = source ? library.Metrics(*source, m_pixelHeight) : std::nullopt;
    if (!metrics)
        return;

    m_source = source;
    m_ascent = RoundToPixels(metrics->ascender, kOutlinePixel);
    // The descender is negative below the base line: -192 in 64ths adds 3 pixels.
    m_lineHeight = m_ascent + RoundToPixels(-metrics->descender, kOutlinePixel);
}

FontFace::Shape FontFace::ShapeOf(char32_t character) const
{
    if (!m_source)
        return {};

    // When no face has the character, index 0 is this face's own box for that.
    FontLibrary& library = FontLibrary::Instance();
    FontSource* source = m_source;
    if (library.GlyphIndex(*source, character) == 0)
    {
        if (FontSource* other = library.FindWith(character, m_bold))
            source = other;
    }
    // Boldness is judged by the source finally chosen, so a fallback with bold strokes of its own
    // is not thickened.
    return {library.Outline(*source, m_pixelHeight, library.GlyphIndex(*source, character)),
            m_bold && !source->bold ? 1 : 0};
}

int FontFace::Advance(char32_t character) const
{
    return ShapeOf(character).Advance();
}

Glyph FontFace::Rasterize(char32_t character) const
{
    const Shape shape = ShapeOf(character);
    Glyph glyph;
    glyph.advance = shape.Advance();
    if (!shape.outline)
        return glyph;

    const OwnedGlyph rendered = Render(shape.outline, shape.thickening, m_italic);
    if (!rendered || rendered->format != FT_GLYPH_FORMAT_BITMAP)
        return glyph;

    const auto& picture = *reinterpret_cast<FT_BitmapGlyph>(rendered.get());
    glyph.width = static_cast<int>(picture.bitmap.width);
    glyph.height = static_cast<int>(picture.bitmap.rows);
    glyph.left = picture.left;
    // With an ascent of 12 and a picture reaching 9 above the base line, the first row lies 3
    // down.
    glyph.top = m_ascent - picture.top;
    // Snapping may drop a small dot below the base line, where it reads as a comma.
    if (character == U'.' || character == U':')
        glyph.top = std::min(glyph.top, m_ascent - glyph.height);
    for (int y = 0; y < glyph.height; ++y)
    {
        const uint8_t* row = picture.bitmap.buffer + static_cast<ptrdiff_t>(y) * picture.bitmap.pitch;
        glyph.coverage.insert(glyph.coverage.end(), row, row + glyph.width);
    }
    StretchToFullInk(glyph.coverage);
    return glyph;
}

bool RegisterFontFile(std::string_view path)
{
    std::optional<Bytes> contents = ReadFile(path);
    if (!contents)
        return false;

    // Without a slash, npos + 1 wraps to 0 and keeps the whole path. "ui\title.ttf" gives "title".
    const std::string_view fileName = path.substr(path.find_last_of("\\/") + 1);
    if (FontLibrary::Instance().Register(fileName.substr(0, fileName.rfind('.')), std::move(*contents)))
        return true;

    WriteLog("Not a usable font file ({})", path);
    return false;
}

}  // namespace platform
