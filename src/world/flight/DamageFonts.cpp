/*
 * Loads the pictures for damage numbers once and lends them out. The first call of Shared builds
 * the quads from a layout file, then loads the textures and the tuning. GetDigit and GetText
 * return pointers into that shared object, so they must not be kept across Release.
 */
#include "world/flight/DamageFonts.h"

#include "engine/character/Slots.h"
#include "platform/Files.h"
#include "ui/J8UIImage.h"

#include <fmt/format.h>

namespace
{
constexpr const char* kLayoutFile = "UI\\fontimage.uif";
constexpr const char* kTuningFolder = "EffectMove";
constexpr const char* kTuningFile = "EffectMove\\EffectMove.EfDat";
// By DamageFont.
constexpr const char* kTextureFiles[] = {"UI\\DXT\\damagefont.tga", "UI\\DXT\\damagefont_npc.tga",
                                         "UI\\DXT\\damagefont_Pet.tga"};

constexpr Vector2 kDigitSize{0.04f, 0.04f};
constexpr Vector2 kTextSize{0.08f, 0.04f};
constexpr Vector2 kCriticalTextSize{0.04f, 0.02f};

std::unique_ptr<DamageFonts> g_shared;

// It stands on y = 0, centred on x = 0.
DamageFonts::Quad MakeQuad(const CJ8UIBase& layout, const std::string& imageId, Vector2 size)
{
    const auto* image = layout.GetChildByID<CJ8UIImage>(imageId);
    // A picture missing from the layout still gets a quad of full size, with all its texture
    // coordinates at 0.
    const UVRect uv = image ? image->GetUVRect() : UVRect{0, 0, 0, 0};
    const float half = size.x / 2;
    // Corners run top left, top right, bottom right, bottom left. A digit spans x from -0.02 to
    // 0.02 and y from 0 to 0.04.
    return {{{{-half, size.y, 0}, {uv.left, uv.top}},
             {{half, size.y, 0}, {uv.right, uv.top}},
             {{half, 0, 0}, {uv.right, uv.bottom}},
             {{-half, 0, 0}, {uv.left, uv.bottom}}}};
}
}  // namespace

DamageFonts& DamageFonts::Shared()
{
    if (!g_shared)
        g_shared = std::make_unique<DamageFonts>();
    return *g_shared;
}

void DamageFonts::Release()
{
    g_shared.reset();
}

DamageFonts::DamageFonts()
{
    LoadQuads();
    // GetTexture indexes by DamageFont, so the file list must keep the order of that enum and have
    // a name for each texture.
    for (size_t font = 0; font < m_textures.size(); ++font)
        m_textures[font].LoadFromFile(kTextureFiles[font]);

    platform::MakeFolder(kTuningFolder);
    // Without the file the tuning keeps its default values.
    if (const std::optional<Bytes> file = platform::ReadFile(kTuningFile))
        m_tuning = DamageTuning::Parse(*file);
}

void DamageFonts::LoadQuads()
{
    // The layout is never shown; it only says where the pictures lie in the textures.
    const UIPtr<CJ8UIBase> layout = MakeUI<CJ8UIBase>();
    layout->LoadFromFile(kLayoutFile);

    // Digits of all styles are numbered in one run, from Image_Damage_0 to Image_Damage_69.
    for (size_t i = 0; i < m_digits.size(); ++i)
        m_digits[i] = MakeQuad(*layout, fmt::format("Image_Damage_{}", i), kDigitSize);
    for (int i = 0; i < kTextCount; ++i)
    {
        m_texts[i] = MakeQuad(*layout, fmt::format("Image_String_other_{}", i),
                              i == kCriticalText ? kCriticalTextSize : kTextSize);
    }
}

const DamageFonts::Quad* DamageFonts::GetDigit(int digit, int style) const
{
    // Digit 3 of style 2 is entry 23. Only the style is checked, so the caller must pass a digit
    // from 0 to 9.
    return style >= 0 && style < kStyleCount ? &m_digits[digit + kDigitsPerStyle * style] : nullptr;
}

const DamageFonts::Quad* DamageFonts::GetText(int index) const
{
    return HasIndex(m_texts, index) ? &m_texts[index] : nullptr;
}
