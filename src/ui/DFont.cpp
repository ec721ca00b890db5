/*
 * Hands out one shared font for each face, height and style, and measures text with it. Get brings
 * the request into range before it looks for the font, and makes one only when the search fails.
 * Nothing is ever taken out of the map, which is what keeps the references good.
 */
#include "ui/DFont.h"

#include "base/CodePage.h"
#include "ui/AntiFont.h"

#include <map>
#include <tuple>

const DFont& DFont::Get(std::string_view face, int height, uint32_t flags)
{
    static std::map<std::tuple<int, uint32_t, std::string_view>, std::unique_ptr<DFont>> fonts;

    if (face.empty())
        face = g_strUIFontFace;
    // Done before the search, so that heights 0 and 1 give the same font.
    height = std::clamp(height, 1, kMaxHeight);
    flags &= kBold | kItalic;
    if (const auto found = fonts.find({height, flags, face}); found != fonts.end())
        return *found->second;

    std::unique_ptr<DFont> font(new DFont(face, height, flags));
    // The key is only a view, so it must point to the font's own copy of the face, not to the
    // caller's text.
    const std::string_view keptFace = font->GetFace();
    return *(fonts[{height, flags, keptFace}] = std::move(font));
}

DFont::DFont(std::string_view face, int height, uint32_t flags)
    : m_face(face), m_height(height), m_flags(flags),
      m_glyphs(std::make_unique<AntiFont>(platform::FontStyle{.face = m_face,
                                                              .pixelHeight = text_style::PixelsOf(height),
                                                              .bold = (flags & kBold) != 0,
                                                              .italic = (flags & kItalic) != 0}))
{}

DFont::~DFont() = default;

int DFont::GetLineHeight() const
{
    return m_glyphs->LineHeight();
}

int DFont::GetTextWidth(std::string_view text) const
{
    int width = 0;
    for (const std::string_view character : cp949::Characters(text))
        width += m_glyphs->Advance(character);
    return width;
}

bool DFont::GetTextExtent(std::string_view text, size_t bytes, Size& size) const
{
    size = {GetTextWidth(cp949::Cut(text, bytes)), GetLineHeight()};
    return m_glyphs->IsValid();
}
