#pragma once

#include "engine/core/J8Texture.h"
#include "platform/gfx/Vertex.h"
#include "world/flight/DamageTuning.h"

#include <array>

// By who was hit.
enum class DamageFont
{
    Player,
    Npc,
    Pet,
};

// What all damage numbers share: a quad for each picture, the three textures and the tuning.
class DamageFonts
{
public:
    using Quad = std::array<gfx::UvVertex, 4>;

    static constexpr int kStyleCount = 7;
    static constexpr int kTextCount = 7;
    static constexpr int kCriticalText = 4;  // follows the digits of a critical hit

    // Loaded on first use, and again after Release.
    static DamageFonts& Shared();
    // Before the device goes. Nothing of theirs may be waiting in the alpha queue.
    static void Release();

    DamageFonts();

    const DamageTuning& Tuning() const { return m_tuning; }
    // Null for a style or text that does not exist.
    const Quad* GetDigit(int digit, int style) const;
    const Quad* GetText(int index) const;
    const gfx::Texture* GetTexture(DamageFont font) { return m_textures[static_cast<size_t>(font)].Get(); }

private:
    static constexpr int kDigitsPerStyle = 10;

    void LoadQuads();

    std::array<Quad, kDigitsPerStyle * kStyleCount> m_digits;
    std::array<Quad, kTextCount> m_texts;
    std::array<J8Texture, 3> m_textures;
    DamageTuning m_tuning;
};
