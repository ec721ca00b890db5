#pragma once

#include <cstdint>

// Bits of the style word of text controls. Without an alignment bit, text starts at the top left.
namespace text_style
{
inline constexpr uint32_t kSingleLine = 0x100000;  // line feeds and kWrap are ignored
inline constexpr uint32_t kLeft = 0x200000;
inline constexpr uint32_t kRight = 0x400000;  // wins over the other two
inline constexpr uint32_t kCentre = 0x800000;
inline constexpr uint32_t kTop = 0x1000000;
inline constexpr uint32_t kBottom = 0x2000000;
inline constexpr uint32_t kMiddle = 0x4000000;
inline constexpr uint32_t kOutline = 0x8000000;
inline constexpr uint32_t kWrap = 0x10000000;
inline constexpr uint32_t kPassword = 0x20000000;  // edits only

// One line, vertically centred.
inline constexpr uint32_t kLineLeft = kSingleLine | kMiddle | kLeft;
inline constexpr uint32_t kLineRight = kSingleLine | kMiddle | kRight;
inline constexpr uint32_t kLineCentre = kSingleLine | kMiddle | kCentre;

// Font heights are in points, at 96 pixels to the inch.
inline constexpr int kDefaultPoints = 9;

constexpr int PixelsOf(int points)
{
    return (points * 4 + 1) / 3;
}
}  // namespace text_style
