#pragma once

#include <cstdint>

// What the mouse buttons did in one frame.
using MouseFlags = uint32_t;

namespace mouse
{
inline constexpr MouseFlags kLeftPress = 0x1;
inline constexpr MouseFlags kLeftRelease = 0x2;
inline constexpr MouseFlags kLeftHeld = 0x4;
inline constexpr MouseFlags kMiddlePress = 0x8;
inline constexpr MouseFlags kMiddleRelease = 0x10;
inline constexpr MouseFlags kMiddleHeld = 0x20;
inline constexpr MouseFlags kRightPress = 0x40;
inline constexpr MouseFlags kRightRelease = 0x80;
inline constexpr MouseFlags kRightHeld = 0x100;

// A double click is reported together with its second release.
inline constexpr MouseFlags kLeftDoubleClick = 0x200;
inline constexpr MouseFlags kMiddleDoubleClick = 0x400;
inline constexpr MouseFlags kRightDoubleClick = 0x800;
// Of any button, with the second press of a double click and with its release.
inline constexpr MouseFlags kSecondPress = 0x1000;

inline constexpr MouseFlags kAnyPress = kLeftPress | kMiddlePress | kRightPress;
}  // namespace mouse
