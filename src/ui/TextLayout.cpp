/*
 * Breaks a text into lines, aligns and measures them, maps between text offsets and points, and
 * draws the glyphs as textured quads. Set does the line work at once, while the glyph lookup waits
 * for Draw, which repeats it when the atlas generation differs from the remembered one. Lines are
 * kept as offsets into the stored text and glyph corners relative to the layout's corner, so one
 * layout can be drawn at another place or in another colour without a new lookup.
 */
#include "ui/TextLayout.h"

#include "base/CodePage.h"
#include "engine/core/ScreenDraw.h"
#include "platform/gfx/Device.h"
#include "ui/AntiFont.h"
#include "ui/DFont.h"
#include "ui/TextStyle.h"
#include "ui/TextWrap.h"

#include <array>
#include <climits>

namespace
{

constexpr size_t kQuadVertices = 4;
constexpr size_t kQuadIndices = 6;
// 1024 quads use vertices 0 to 4095, which 16-bit indices can hold.
constexpr size_t kQuadsPerDraw = 1024;

std::span<const uint16_t> QuadIndices(size_t quads)
{
    static const std::vector<uint16_t> indices = [] {
        std::vector<uint16_t> all;
        for (size_t quad = 0; quad < kQuadsPerDraw; ++quad)
        {
            // Two triangles share the diagonal from corner 0 to corner 2; quad 1 gives 4, 5, 6, 4,
            // 6, 7.
            for (const size_t corner : {0, 1, 2, 0, 2, 3})
                all.push_back(static_cast<uint16_t>(quad * kQuadVertices + corner));
        }
        return all;
    }();
    return {indices.data(), quads * kQuadIndices};
}

Vector2 ToVector(Point point)
{
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

Vector2 ToUv(Vector2 texel)
{
    return {texel.x / GlyphAtlas::kSize.width, texel.y / GlyphAtlas::kSize.height};
}
}  // namespace

void TextLayout::Set(std::string_view text, const TextFormat& format)
{
    if (text == m_text && format == m_format)
        return;

    m_text = text;
    m_format = format;
    // Draw compares this with the atlas generation to decide whether the glyphs must be found
    // again.
    m_atlasGeneration = 0;
    BreakIntoLines();
}

void TextLayout::BreakIntoLines()
{
    m_lines.clear();
    m_size = {};
    if (m_text.empty())
        return;

    if (m_format.style & text_style::kSingleLine)
        AddLine(m_text);
    else
    {
        const bool wraps = (m_format.style & text_style::kWrap) && m_format.width > 0;
        const int width = wraps ? m_format.width : INT_MAX;
        for (const std::string_view line : BreakLines(*m_format.font, m_text, width, {.keepWords = true}))
            AddLine(line);
    }
    // The gap stands only between lines: three lines of height 16 with a gap of 2 take 3 * 18 - 2
    // = 52.
    m_size.height = GetLineCount() * LinePitch() - m_format.lineGap;
}

void TextLayout::AddLine(std::string_view text)
{
    // The line must be a view into m_text itself, not a copy, since its offset comes from the
    // distance between the pointers.
    const auto begin = static_cast<size_t>(text.data() - m_text.data());
    // The blank at which a line was wrapped takes no room.
    const size_t end = begin + text.size();
    const bool hangs = text.ends_with(' ') && end < m_text.size() && m_text[end] != '\n';
    const int width = m_format.font->GetTextWidth(text.substr(0, text.size() - (hangs ? 1 : 0)));

    m_lines.push_back({.begin = begin, .size = text.size(), .left = AlignedLeft(width)});
    m_size.width = std::max(m_size.width, width);
}

int TextLayout::AlignedLeft(int lineWidth) const
{
    // In a width of 100, a line of 60 starts at 40 when right-aligned and at 20 when centred. A
    // line wider than the format makes this negative, and then starts left of the corner.
    const int room = m_format.width - lineWidth;
    if (m_format.style & text_style::kRight)
        return room;
    return m_format.style & text_style::kCentre ? room / 2 : 0;
}

int TextLayout::LinePitch() const
{
    // At least 1 even with a large negative gap, because OffsetAt divides by it.
    return std::max(m_format.font->GetLineHeight() + m_format.lineGap, 1);
}

std::string_view TextLayout::TextOf(const Line& line) const
{
    return std::string_view(m_text).substr(line.begin, line.size);
}

Point TextLayout::PositionOf(size_t offset) const
{
    if (m_lines.empty())
        return {AlignedLeft(0), 0};

    int row = GetLineCount() - 1;
    // Searching from the last line puts an offset where one line ends and the next begins on the
    // later line.
    while (m_lines[row].begin > offset)
        --row;
    const Line& line = m_lines[row];
    return {line.left + m_format.font->GetTextWidth(TextOf(line).substr(0, offset - line.begin)),
            row * LinePitch()};
}

size_t TextLayout::OffsetAt(Point point) const
{
    if (m_lines.empty())
        return 0;

    // Points above the text count as the first line and points below it as the last.
    const Line& line = m_lines[std::clamp(point.y / LinePitch(), 0, GetLineCount() - 1)];
    size_t offset = line.begin;
    int x = line.left;
    for (const std::string_view character : cp949::Characters(TextOf(line)))
    {
        const int advance = m_format.font->Glyphs().Advance(character);
        // The nearer edge of the character wins: with x at 20 and an advance of 10, points up to
        // 24 fall before it and 25 onwards after it.
        if (point.x < x + advance / 2)
            return offset;
        x += advance;
        offset += character.size();
    }
    // The end of a wrapped line is the start of the next, so stop one character short of it.
    const bool wrapped = &line != &m_lines.back() && (&line + 1)->begin == offset;
    return wrapped ? cp949::PreviousChar(m_text, offset) : offset;
}

void TextLayout::Draw(gfx::Device& device, Point corner, Color color, float depth)
{
    if (m_lines.empty() || AlphaOf(color) == 0)
        return;

    // The atlas may fill up half way through the text, which spoils the glyphs found before; then once more.
    GlyphAtlas& atlas = GlyphAtlas::For(device);
    // FindGlyphs notes the generation before its lookups, so a change during them shows up here
    // and brings on the second attempt.
    for (int attempt = 0; attempt < 2 && m_atlasGeneration != atlas.Generation(); ++attempt)
        FindGlyphs(atlas);

    device.SetModulatedTexture(atlas.GetTexture());
    const Vector2 origin{ToScreenEdge(corner.x), ToScreenEdge(corner.y)};
    for (std::span rest(m_glyphs); !rest.empty();)
    {
        static std::array<gfx::ScreenUvVertex, kQuadsPerDraw * kQuadVertices> vertices;
        // A long text goes out in several draws: 2500 glyphs make 1024, 1024 and 452 quads, all
        // through the same vertex buffer.
        const size_t quads = std::min(rest.size(), kQuadsPerDraw);
        gfx::ScreenUvVertex* next = vertices.data();
        for (const Glyph& glyph : rest.first(quads))
        {
            const Vector2 from = origin + glyph.corner;
            const Vector2 to = from + glyph.size;
            const Vector2 uvFrom = ToUv(glyph.texel);
            // The same size serves on screen and in the atlas, so a texel covers one pixel unit
            // and glyphs are not scaled.
            const Vector2 uvTo = ToUv(glyph.texel + glyph.size);
            *next++ = {from.x, from.y, depth, 1, color, uvFrom};
            *next++ = {to.x, from.y, depth, 1, color, {uvTo.x, uvFrom.y}};
            *next++ = {to.x, to.y, depth, 1, color, uvTo};
            *next++ = {from.x, to.y, depth, 1, color, {uvFrom.x, uvTo.y}};
        }
        device.DrawIndexed(gfx::Primitive::TriangleList, std::span(vertices).first(quads * kQuadVertices),
                           QuadIndices(quads));
        rest = rest.subspan(quads);
    }
}

void TextLayout::FindGlyphs(GlyphAtlas& atlas)
{
    m_atlasGeneration = atlas.Generation();
    m_glyphs.clear();

    AntiFont& glyphs = m_format.font->Glyphs();
    const bool outlined = (m_format.style & text_style::kOutline) != 0;
    Point pen;
    for (const Line& line : m_lines)
    {
        pen.x = line.left;
        for (const std::string_view character : cp949::Characters(TextOf(line)))
        {
            const AntiFont::Image image = glyphs.GetImage(character, outlined, atlas);
            // A character without texels gets no quad, but the pen still moves on by its advance.
            if (!image.texels.IsEmpty())
                m_glyphs.push_back({ToVector(pen + image.offset),
                                    ToVector({image.texels.Width(), image.texels.Height()}),
                                    ToVector(image.texels.TopLeft())});
            pen.x += glyphs.Advance(character);
        }
        pen.y += LinePitch();
    }
}
