#pragma once

#include "platform/Key.h"

#include <cstdint>
#include <string>

// Anything that a hotkey can be bound to: below 256 a key of the keyboard, above that the mouse.
using KeyCode = uint16_t;

inline constexpr KeyCode kCodeLeftButton = 256;
inline constexpr KeyCode kCodeRightButton = 257;
inline constexpr KeyCode kCodeMiddleButton = 258;
inline constexpr KeyCode kCodeWheelUp = 259;
inline constexpr KeyCode kCodeWheelDown = 260;

constexpr KeyCode ToKeyCode(platform::Key key)
{
    return static_cast<KeyCode>(key);
}

constexpr bool IsKeyboardCode(KeyCode code)
{
    return code < platform::kKeyCodeCount;
}

// What the player sees of a key: "Ctrl", "F5", "WheelUp".
std::string KeyName(KeyCode code);
