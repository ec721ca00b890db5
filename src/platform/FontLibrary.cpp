/*
 * Collects font sources and answers questions about their glyphs through FreeType's cache manager.
 * Register adds fonts held in memory, while Installed asks fontconfig for the machine's own on
 * first need; Find and FindWith choose among them. GlyphIndex, Metrics and Outline then look up
 * the caches, which call OpenFace for a face that is not open. A source's address is its key
 * there, so sources must not move or change their font while in use. Nothing here takes a lock, so
 * calls must not overlap.
 */
#include "platform/FontLibrary.h"

#include "base/CodePage.h"
#include "base/Log.h"

#include <fontconfig/fontconfig.h>

namespace platform
{
namespace
{

// It has every Hangul syllable and all the Hanja of the code page.
constexpr const char* kStandardFace = "NanumGothic";

// These bound what the manager holds at once. Past them it drops older faces, sizes and glyphs,
// and loads them again when asked.
constexpr FT_UInt kMaxOpenFaces = 8;
constexpr FT_UInt kMaxOpenSizes = 32;
constexpr FT_ULong kMaxCacheBytes = 4 * 1024 * 1024;
// A negative index means the face's default map, for which FreeType picks a Unicode one if there
// is any.
constexpr FT_Int kUnicodeMap = -1;

// Thin strokes of small text turn grey unless each is snapped to the pixel grid. Heavier ones look more
// even with the font's own hints, and in the very smallest text snapping breaks the 8.
FT_Int32 LoadFlags(const FontSource& source, int pixelHeight)
{
    constexpr int kSmallestSnappedHeight = 12;
    constexpr int kLargestSnappedHeight = 16;
    const bool snap =
        !source.bold && pixelHeight >= kSmallestSnappedHeight && pixelHeight <= kLargestSnappedHeight;
    // Embedded bitmaps are refused because Outline can only hand out outlines. A regular face is
    // snapped at 12 and at 16 pixels, but not at 11 or 17.
    return FT_LOAD_NO_BITMAP | (snap ? FT_LOAD_FORCE_AUTOHINT | FT_LOAD_TARGET_MONO : FT_LOAD_DEFAULT);
}

// The manager may call this again for a face it has closed. FreeType reads a memory face straight
// from the source's bytes without copying them, so contents must stay alive and unchanged.
FT_Error OpenFace(FTC_FaceID id, FT_Library library, FT_Pointer, FT_Face* face)
{
    const FontSource& source = *static_cast<FontSource*>(id);
    if (!source.path.empty())
        return FT_New_Face(library, source.path.c_str(), source.faceIndex, face);
    return FT_New_Memory_Face(library, source.contents.data(), static_cast<FT_Long>(source.contents.size()),
                              source.faceIndex, face);
}

FTC_ScalerRec ScalerOf(FontSource& source, int pixelHeight)
{
    const auto side = static_cast<FT_UInt>(pixelHeight);
    return {.face_id = &source, .width = side, .height = side, .pixel = 1, .x_res = 0, .y_res = 0};
}

std::optional<FontSource> SourceOf(FcPattern* font)
{
    FcChar8* path = nullptr;
    if (FcPatternGetString(font, FC_FILE, 0, &path) != FcResultMatch)
        return std::nullopt;

    FontSource source;
    // The string belongs to the pattern, so it is copied before the font set is destroyed.
    source.path = reinterpret_cast<const char*>(path);
    int weight = FC_WEIGHT_REGULAR;
    FcPatternGetInteger(font, FC_WEIGHT, 0, &weight);
    FcPatternGetInteger(font, FC_INDEX, 0, &source.faceIndex);
    // Semi-bold counts as bold, which keeps FontFace from thickening it further.
    source.bold = weight >= FC_WEIGHT_DEMIBOLD;
    return source;
}

// The standard face first, then those that add characters. The desktop's substitution rules are left
// out on purpose: they differ from machine to machine.
std::vector<FontSource> ListInstalledFonts(FcConfig* config, bool bold)
{
    std::vector<FontSource> sources;
    FcPattern* wanted =
        FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, kStandardFace, FC_LANG, FcTypeString, "ko",
                       FC_WEIGHT, FcTypeInteger, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR, FC_SLANT,
                       FcTypeInteger, FC_SLANT_ROMAN, FC_OUTLINE, FcTypeBool, FcTrue, nullptr);
    FcResult result;
    if (FcFontSet* fonts = FcFontSort(config, wanted, FcTrue, nullptr, &result))
    {
        for (FcPattern* font : std::span(fonts->fonts, fonts->nfont))
        {
            if (auto source = SourceOf(font))
                sources.push_back(std::move(*source));
        }
        FcFontSetDestroy(fonts);
    }
    FcPatternDestroy(wanted);
    return sources;
}

}  // namespace

FontLibrary& FontLibrary::Instance()
{
    static FontLibrary instance;
    return instance;
}

FontLibrary::FontLibrary()
{
    // Each step needs the one before, so the chain stops at the first error and leaves the later
    // handles null.
    if (FT_Init_FreeType(&m_library) ||
        FTC_Manager_New(m_library, kMaxOpenFaces, kMaxOpenSizes, kMaxCacheBytes, OpenFace, nullptr,
                        &m_manager) ||
        FTC_CMapCache_New(m_manager, &m_characterMaps) || FTC_ImageCache_New(m_manager, &m_outlines))
    {
        WriteLog("Can't start FreeType");
    }
}

FontLibrary::~FontLibrary()
{
    // The manager goes first: it owns both caches and closes faces that belong to the library.
    FTC_Manager_Done(m_manager);
    FT_Done_FreeType(m_library);
}

bool FontLibrary::Register(std::string_view fileStem, Bytes contents)
{
    FontSource& source = m_sources.emplace_back();
    source.contents = std::move(contents);

    FT_Face face = nullptr;
    if (FTC_Manager_LookupFace(m_manager, &source, &face) || !FT_IS_SCALABLE(face))
    {
        // The manager must forget the address before it is freed, or a later source placed there
        // could be taken for this one.
        FTC_Manager_RemoveFaceID(m_manager, &source);
        m_sources.pop_back();
        return false;
    }

    source.bold = (face->style_flags & FT_STYLE_FLAG_BOLD) != 0;
    // A later font of the same name and weight takes over the entry, but the earlier source stays
    // in m_sources, so faces already using it keep working.
    m_registered[{cp949::ToLower(fileStem), source.bold}] = &source;
    if (face->family_name)
        m_registered[{cp949::ToLower(face->family_name), source.bold}] = &source;
    return true;
}

FontSource* FontLibrary::Find(std::string_view name, bool bold)
{
    // The other weight is better than another typeface: a regular file also answers for bold, and
    // FontFace thickens it.
    for (const bool weight : {bold, !bold})
    {
        if (const auto found = m_registered.find({cp949::ToLower(name), weight}); found != m_registered.end())
            return found->second;
    }
    return Installed(bold).empty() ? nullptr : Installed(bold).front();
}

FontSource* FontLibrary::FindWith(char32_t character, bool bold)
{
    for (FontSource* source : Installed(bold))
    {
        if (GlyphIndex(*source, character) != 0)
            return source;
    }
    return nullptr;
}

const std::vector<FontSource*>& FontLibrary::Installed(bool bold)
{
    // The loop below makes both entries even when no font is found, so the slow search runs only
    // once.
    if (!m_installed.empty())
        return m_installed[bold];

    // Both weights at once, because reading the configuration is what takes long.
    FcConfig* config = FcInitLoadConfigAndFonts();
    for (const bool weight : {false, true})
    {
        std::vector<FontSource*>& fonts = m_installed[weight];
        if (config)
        {
            for (FontSource& source : ListInstalledFonts(config, weight))
                fonts.push_back(&m_sources.emplace_back(std::move(source)));
        }
    }
    if (config)
        FcConfigDestroy(config);
    if (m_installed[false].empty())
        WriteLog("No font is installed; {} is wanted", kStandardFace);
    return m_installed[bold];
}

FT_UInt FontLibrary::GlyphIndex(FontSource& source, char32_t character)
{
    return FTC_CMapCache_Lookup(m_characterMaps, &source, kUnicodeMap, character);
}

std::optional<FT_Size_Metrics> FontLibrary::Metrics(FontSource& source, int pixelHeight)
{
    FTC_ScalerRec scaler = ScalerOf(source, pixelHeight);
    FT_Size size = nullptr;
    if (FTC_Manager_LookupSize(m_manager, &scaler, &size))
        return std::nullopt;
    return size->metrics;
}

FT_Glyph FontLibrary::Outline(FontSource& source, int pixelHeight, FT_UInt index)
{
    FTC_ScalerRec scaler = ScalerOf(source, pixelHeight);
    FT_Glyph glyph = nullptr;
    // Without a node to hold on to, the glyph may be dropped by the next lookup, so it must be
    // used or copied before then.
    if (FTC_ImageCache_LookupScaler(m_outlines, &scaler, LoadFlags(source, pixelHeight), index, &glyph,
                                    nullptr))
        return nullptr;
    return glyph->format == FT_GLYPH_FORMAT_OUTLINE ? glyph : nullptr;
}

}  // namespace platform
