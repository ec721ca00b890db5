#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform
{

struct FontSource;

struct FontStyle
{
    std::string face;
    int pixelHeight = 12;  // of the em square: the width of a Hangul syllable, near enough
    bool bold = false;
    bool italic = false;

    auto operator<=>(const FontStyle&) const = default;
};

struct Glyph
{
    int width = 0;
    int height = 0;
    int left = 0;                   // from the pen to the first column
    int top = 0;                    // from the top of the line down to the first row
    int advance = 0;                // from this pen position to the next
    std::vector<uint8_t> coverage;  // width x height, top row first, 255 = ink
};

// A typeface at one size, hinted to whole pixels. It needs no window and is cheap to copy.
// A name given by RegisterFontFile means that file; every other name means the one standard face, so
// that layouts measure alike on all machines. Characters that a face lacks come from another.
class FontFace
{
public:
    explicit FontFace(const FontStyle& style = {});

    // False when the machine has no usable font at all; glyphs are then empty.
    bool IsValid() const { return m_source != nullptr; }

    // From the top of the line to the baseline, and to the top of the next line.
    int Ascent() const { return m_ascent; }
    int LineHeight() const { return m_lineHeight; }

    // Characters are Unicode code points. There is no kerning: a text is as wide as its advances.
    int Advance(char32_t character) const;
    Glyph Rasterize(char32_t character) const;

private:
    struct Shape;

    Shape ShapeOf(char32_t character) const;

    FontSource* m_source = nullptr;
    int m_pixelHeight;
    bool m_bold;
    bool m_italic;
    int m_ascent = 0;
    int m_lineHeight = 0;
};

// Makes a font file of the installation available under its family name and under its file name without
// the extension. False when it is missing or no font.
bool RegisterFontFile(std::string_view path);

}  // namespace platform
