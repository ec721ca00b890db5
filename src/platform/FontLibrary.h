#pragma once

#include "base/Bytes.h"

#include <ft2build.h>
#include FT_CACHE_H

#include <deque>
#include <map>
#include <optional>
#include <string>

namespace platform
{

// One face of one font file: installed on the machine, or the game's own and held in memory.
struct FontSource
{
    std::string path;
    Bytes contents;
    int faceIndex = 0;
    bool bold = false;
};

// Finds font files and keeps FreeType's caches over them.
class FontLibrary
{
public:
    static FontLibrary& Instance();

    FontLibrary(const FontLibrary&) = delete;
    FontLibrary& operator=(const FontLibrary&) = delete;
    ~FontLibrary();

    bool Register(std::string_view fileStem, Bytes contents);

    // The registered face of that name, else the standard one; null on a machine without fonts.
    FontSource* Find(std::string_view name, bool bold);
    // The standard face or, failing that, any installed one that has the character; else null.
    FontSource* FindWith(char32_t character, bool bold);

    // 0 when the face lacks the character.
    FT_UInt GlyphIndex(FontSource& source, char32_t character);
    std::optional<FT_Size_Metrics> Metrics(FontSource& source, int pixelHeight);
    // The hinted outline, or null. It belongs to the cache and lasts until the next call.
    FT_Glyph Outline(FontSource& source, int pixelHeight, FT_UInt index);

private:
    FontLibrary();

    const std::vector<FontSource*>& Installed(bool bold);

    FT_Library m_library = nullptr;
    FTC_Manager m_manager = nullptr;
    FTC_CMapCache m_characterMaps = nullptr;
    FTC_ImageCache m_outlines = nullptr;
    std::deque<FontSource> m_sources;                                  // their addresses are the caches' keys
    std::map<std::pair<std::string, bool>, FontSource*> m_registered;  // by lower-case name and boldness
    std::map<bool, std::vector<FontSource*>> m_installed;              // by boldness, best first
};

}  // namespace platform
