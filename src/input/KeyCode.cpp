/*
 * Gives each key code the short text that the player sees. KeyName answers the mouse codes from a
 * switch and looks up the rest in kKeyNames, a plain list that is searched from the start. A code
 * found in neither still gets a text made from its number, so the result is never empty.
 */
#include "input/KeyCode.h"

#include <fmt/format.h>

#include <string_view>

using platform::Key;

namespace
{

// Pairs a key with its label. Labels must differ, or two hotkeys would look the same: a right-hand
// key has an R in front, as in "RCtrl" beside "Ctrl", and "Num1" on the keypad stands beside "1".
struct NamedKey
{
    Key key;
    // Points at a string literal, so it stays valid for the whole run.
    std::string_view name;
};

// clang-format off
constexpr NamedKey kKeyNames[] = {
    {Key::Escape, "Esc"}, {Key::Digit1, "1"}, {Key::Digit2, "2"}, {Key::Digit3, "3"}, {Key::Digit4, "4"},
    {Key::Digit5, "5"}, {Key::Digit6, "6"}, {Key::Digit7, "7"}, {Key::Digit8, "8"}, {Key::Digit9, "9"},
    {Key::Digit0, "0"}, {Key::Minus, "-"}, {Key::Equals, "="}, {Key::Backspace, "Backspace"},
    {Key::Tab, "Tab"}, {Key::Q, "Q"}, {Key::W, "W"}, {Key::E, "E"}, {Key::R, "R"}, {Key::T, "T"},
    {Key::Y, "Y"}, {Key::U, "U"}, {Key::I, "I"}, {Key::O, "O"}, {Key::P, "P"}, {Key::LeftBracket, "["},
    {Key::RightBracket, "]"}, {Key::Enter, "Enter"}, {Key::LeftCtrl, "Ctrl"}, {Key::A, "A"}, {Key::S, "S"},
    {Key::D, "D"}, {Key::F, "F"}, {Key::G, "G"}, {Key::H, "H"}, {Key::J, "J"}, {Key::K, "K"}, {Key::L, "L"},
    {Key::Semicolon, ";"}, {Key::Apostrophe, "'"}, {Key::Grave, "`"}, {Key::LeftShift, "Shift"},
    {Key::Backslash, "\\"}, {Key::Z, "Z"}, {Key::X, "X"}, {Key::C, "C"}, {Key::V, "V"}, {Key::B, "B"},
    {Key::N, "N"}, {Key::M, "M"}, {Key::Comma, ","}, {Key::Period, "."}, {Key::Slash, "/"},
    {Key::RightShift, "RShift"}, {Key::KeypadMultiply, "Num*"}, {Key::LeftAlt, "Alt"},
    {Key::Space, "Space"}, {Key::CapsLock, "CapsLock"}, {Key::F1, "F1"}, {Key::F2, "F2"}, {Key::F3, "F3"},
    {Key::F4, "F4"}, {Key::F5, "F5"}, {Key::F6, "F6"}, {Key::F7, "F7"}, {Key::F8, "F8"}, {Key::F9, "F9"},
    {Key::F10, "F10"}, {Key::NumLock, "NumLock"}, {Key::ScrollLock, "ScrollLock"}, {Key::Keypad7, "Num7"},
    {Key::Keypad8, "Num8"}, {Key::Keypad9, "Num9"}, {Key::KeypadMinus, "Num-"}, {Key::Keypad4, "Num4"},
    {Key::Keypad5, "Num5"}, {Key::Keypad6, "Num6"}, {Key::KeypadPlus, "Num+"}, {Key::Keypad1, "Num1"},
    {Key::Keypad2, "Num2"}, {Key::Keypad3, "Num3"}, {Key::Keypad0, "Num0"}, {Key::KeypadPeriod, "Num."},
    {Key::NonUsBackslash, "<"}, {Key::F11, "F11"}, {Key::F12, "F12"}, {Key::KeypadEnter, "NumEnter"},
    {Key::RightCtrl, "RCtrl"}, {Key::KeypadDivide, "Num/"}, {Key::PrintScreen, "Print"},
    {Key::RightAlt, "RAlt"}, {Key::Pause, "Pause"}, {Key::Home, "Home"}, {Key::Up, "Up"},
    {Key::PageUp, "PageUp"}, {Key::Left, "Left"}, {Key::Right, "Right"}, {Key::End, "End"},
    {Key::Down, "Down"}, {Key::PageDown, "PageDown"}, {Key::Insert, "Insert"}, {Key::Delete, "Delete"},
    {Key::LeftSuper, "Super"}, {Key::RightSuper, "RSuper"}, {Key::Menu, "Menu"},
};
// clang-format on

}  // namespace

std::string KeyName(KeyCode code)
{
    switch (code)
    {
    // These codes lie above the keyboard's range, so no entry of kKeyNames stands for them.
    case kCodeLeftButton: return "LeftClick";
    case kCodeRightButton: return "RightClick";
    case kCodeMiddleButton: return "MiddleClick";
    case kCodeWheelUp: return "WheelUp";
    case kCodeWheelDown: return "WheelDown";
    default: break;
    }

    for (const NamedKey& named : kKeyNames)
    {
        // Each key is listed once, so the first match is the only one and the order of the table
        // is free.
        if (ToKeyCode(named.key) == code)
            return std::string(named.name);
    }
    // For example, 300 becomes "Key300".
    return fmt::format("Key{}", code);
}
