#pragma once

#include "platform/FontFace.h"
#include "ui/GlyphAtlas.h"

#include <array>
#include <optional>
#include <string_view>
#include <unordered_map>

// The anti-aliased glyphs of one font. Each is measured once and rasterised once. A `character` is the
// one or two bytes of a single character.
class AntiFont
{
public:
    struct Image
    {
        Point offset;  // from the pen, at the top of the line
        Rect texels;   // in the atlas; empty for a blank
    };

    explicit AntiFont(const platform::FontStyle& style);

    bool IsValid() const { return m_face.IsValid(); }
    int LineHeight() const { return m_lineHeight; }
    int Advance(std::string_view character) { return Find(character).advance; }

    // Good until the atlas starts a new generation.
    Image GetImage(std::string_view character, bool outlined, GlyphAtlas& atlas);

private:
    struct Placed
    {
        Image image;
        uint32_t generation = 0;
    };

    struct Entry
    {
        char32_t codePoint = 0;
        int advance = 0;
        Placed plain;
        Placed outlined;
    };

    Entry& Find(std::string_view character);
    Entry Measure(std::string_view character) const;

    platform::FontFace m_face;
    int m_lineHeight;
    std::array<std::optional<Entry>, 128> m_ascii;
    std::unordered_map<uint16_t, Entry> m_others;
};
