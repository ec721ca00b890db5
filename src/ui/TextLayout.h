#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "base/Math.h"

#include <string>
#include <string_view>
#include <vector>

class DFont;
class GlyphAtlas;

namespace gfx
{
class Device;
}

struct TextFormat
{
    const DFont* font = nullptr;
    uint32_t style = 0;  // text_style bits
    int width = 0;       // of the box that lines are wrapped and aligned in
    int lineGap = 0;

    bool operator==(const TextFormat&) const = default;
};

// A text broken into lines, and its glyphs in the atlas. Both are kept until the text or its format
// changes. Points are relative to the top left corner of the box.
class TextLayout
{
public:
    void Set(std::string_view text, const TextFormat& format);

    const TextFormat& GetFormat() const { return m_format; }
    int GetLineCount() const { return static_cast<int>(m_lines.size()); }
    // The widest line, and all lines with the gaps between them.
    Size GetSize() const { return m_size; }
    // From one line to the next. Never less than a pixel, whatever the gap.
    int LinePitch() const;

    // The top of a caret before that byte, and the byte whose caret is nearest to a point.
    Point PositionOf(size_t offset) const;
    size_t OffsetAt(Point point) const;

    // Sets the texture of stage 0, and draws with the other states as they are.
    void Draw(gfx::Device& device, Point corner, Color color, float depth = 0);

private:
    struct Line
    {
        size_t begin = 0;
        size_t size = 0;
        int left = 0;
    };

    // Less than its four corners, since a crowd's names are read anew in every frame.
    struct Glyph
    {
        Vector2 corner{};
        Vector2 size{};
        Vector2 texel{};
    };

    void BreakIntoLines();
    void AddLine(std::string_view text);
    int AlignedLeft(int lineWidth) const;
    std::string_view TextOf(const Line& line) const;
    void FindGlyphs(GlyphAtlas& atlas);

    std::string m_text;
    TextFormat m_format;
    std::vector<Line> m_lines;
    Size m_size;

    std::vector<Glyph> m_glyphs;
    uint32_t m_atlasGeneration = 0;  // 0: no glyphs yet
};
