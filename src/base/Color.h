#pragma once

#include <cstdint>

// 0xAARRGGBB.
using Color = uint32_t;

constexpr Color kWhite = 0xFFFFFFFF;
constexpr Color kBlack = 0xFF000000;

constexpr Color Argb(uint32_t a, uint32_t r, uint32_t g, uint32_t b)
{
    return (a & 0xFF) << 24 | (r & 0xFF) << 16 | (g & 0xFF) << 8 | (b & 0xFF);
}

// clang-format off
constexpr uint8_t AlphaOf(Color color) { return static_cast<uint8_t>(color >> 24); }
constexpr uint8_t RedOf(Color color) { return static_cast<uint8_t>(color >> 16); }
constexpr uint8_t GreenOf(Color color) { return static_cast<uint8_t>(color >> 8); }
constexpr uint8_t BlueOf(Color color) { return static_cast<uint8_t>(color); }
// clang-format on

constexpr Color WithAlpha(Color color, uint32_t alpha)
{
    return (color & 0x00FFFFFF) | (alpha & 0xFF) << 24;
}

// 0..1 as 0..255, rounded; anything outside, NaN too, is clamped.
constexpr uint8_t ToChannel(float unit)
{
    // NOLINTNEXTLINE(bugprone-incorrect-roundings): the value is positive, and lround is not constexpr
    return unit >= 1 ? 255 : unit > 0 ? static_cast<uint8_t>(unit * 255 + 0.5f) : 0;
}

// Channels are nominally 0..1, but lights and materials may leave that range.
struct ColorF
{
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    static constexpr ColorF From(Color c)
    {
        return {RedOf(c) / 255.0f, GreenOf(c) / 255.0f, BlueOf(c) / 255.0f, AlphaOf(c) / 255.0f};
    }
    constexpr Color ToColor() const { return Argb(ToChannel(a), ToChannel(r), ToChannel(g), ToChannel(b)); }

    constexpr ColorF operator+(const ColorF& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr ColorF operator-(const ColorF& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr ColorF operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    bool operator==(const ColorF&) const = default;
};
