/*
 * Translates SDL's events into the program's own. PostSystemEvents empties SDL's queue,
 * PostTranslated picks a handler by the type of the event, and the handlers turn scancodes,
 * buttons and window changes into event structures for PostEvent. SDL_QUIT takes another way and
 * calls RequestQuit. What has no counterpart here is dropped silently. Text arrives from SDL as
 * UTF-8 and is passed on as CP949.
 */
#include "platform/SystemEvents.h"

#include "base/CodePage.h"
#include "platform/Events.h"

#include <SDL.h>

#include <optional>

namespace platform
{
namespace
{

// Scancodes name the place of a key on the keyboard, not the letter printed on it. On a French
// keyboard the key marked A lies where an American one has Q, so it gives Key::Q. Typed characters
// come separately, through SDL_TEXTINPUT. A key that is not in the table gives Key::None, which
// PostKey drops.
Key KeyOf(SDL_Scancode code)
{
    switch (code)
    {
    case SDL_SCANCODE_ESCAPE: return Key::Escape;
    case SDL_SCANCODE_1: return Key::Digit1;
    case SDL_SCANCODE_2: return Key::Digit2;
    case SDL_SCANCODE_3: return Key::Digit3;
    case SDL_SCANCODE_4: return Key::Digit4;
    case SDL_SCANCODE_5: return Key::Digit5;
    case SDL_SCANCODE_6: return Key::Digit6;
    case SDL_SCANCODE_7: return Key::Digit7;
    case SDL_SCANCODE_8: return Key::Digit8;
    case SDL_SCANCODE_9: return Key::Digit9;
    case SDL_SCANCODE_0: return Key::Digit0;
    case SDL_SCANCODE_MINUS: return Key::Minus;
    case SDL_SCANCODE_EQUALS: return Key::Equals;
    case SDL_SCANCODE_BACKSPACE: return Key::Backspace;
    case SDL_SCANCODE_TAB: return Key::Tab;
    case SDL_SCANCODE_Q: return Key::Q;
    case SDL_SCANCODE_W: return Key::W;
    case SDL_SCANCODE_E: return Key::E;
    case SDL_SCANCODE_R: return Key::R;
    case SDL_SCANCODE_T: return Key::T;
    case SDL_SCANCODE_Y: return Key::Y;
    case SDL_SCANCODE_U: return Key::U;
    case SDL_SCANCODE_I: return Key::I;
    case SDL_SCANCODE_O: return Key::O;
    case SDL_SCANCODE_P: return Key::P;
    case SDL_SCANCODE_LEFTBRACKET: return Key::LeftBracket;
    case SDL_SCANCODE_RIGHTBRACKET: return Key::RightBracket;
    case SDL_SCANCODE_RETURN: return Key::Enter;
    case SDL_SCANCODE_LCTRL: return Key::LeftCtrl;
    case SDL_SCANCODE_A: return Key::A;
    case SDL_SCANCODE_S: return Key::S;
    case SDL_SCANCODE_D: return Key::D;
    case SDL_SCANCODE_F: return Key::F;
    case SDL_SCANCODE_G: return Key::G;
    case SDL_SCANCODE_H: return Key::H;
    case SDL_SCANCODE_J: return Key::J;
    case SDL_SCANCODE_K: return Key::K;
    case SDL_SCANCODE_L: return Key::L;
    case SDL_SCANCODE_SEMICOLON: return Key::Semicolon;
    case SDL_SCANCODE_APOSTROPHE: return Key::Apostrophe;
    case SDL_SCANCODE_GRAVE: return Key::Grave;
    case SDL_SCANCODE_LSHIFT: return Key::LeftShift;
    case SDL_SCANCODE_BACKSLASH: return Key::Backslash;
    case SDL_SCANCODE_Z: return Key::Z;
    case SDL_SCANCODE_X: return Key::X;
    case SDL_SCANCODE_C: return Key::C;
    case SDL_SCANCODE_V: return Key::V;
    case SDL_SCANCODE_B: return Key::B;
    case SDL_SCANCODE_N: return Key::N;
    case SDL_SCANCODE_M: return Key::M;
    case SDL_SCANCODE_COMMA: return Key::Comma;
    case SDL_SCANCODE_PERIOD: return Key::Period;
    case SDL_SCANCODE_SLASH: return Key::Slash;
    case SDL_SCANCODE_RSHIFT: return Key::RightShift;
    case SDL_SCANCODE_KP_MULTIPLY: return Key::KeypadMultiply;
    case SDL_SCANCODE_LALT: return Key::LeftAlt;
    case SDL_SCANCODE_SPACE: return Key::Space;
    case SDL_SCANCODE_CAPSLOCK: return Key::CapsLock;
    case SDL_SCANCODE_F1: return Key::F1;
    case SDL_SCANCODE_F2: return Key::F2;
    case SDL_SCANCODE_F3: return Key::F3;
    case SDL_SCANCODE_F4: return Key::F4;
    case SDL_SCANCODE_F5: return Key::F5;
    case SDL_SCANCODE_F6: return Key::F6;
    case SDL_SCANCODE_F7: return Key::F7;
    case SDL_SCANCODE_F8: return Key::F8;
    case SDL_SCANCODE_F9: return Key::F9;
    case SDL_SCANCODE_F10: return Key::F10;
    // SDL has one code for this place: Num Lock on a PC keyboard, Clear on a Mac's.
    case SDL_SCANCODE_NUMLOCKCLEAR: return Key::NumLock;
    case SDL_SCANCODE_SCROLLLOCK: return Key::ScrollLock;
    // Keypad keys have scancodes of their own, which do not depend on Num Lock: this one stays
    // Keypad7 and does not become Home when the lock is off.
    case SDL_SCANCODE_KP_7: return Key::Keypad7;
    case SDL_SCANCODE_KP_8: return Key::Keypad8;
    case SDL_SCANCODE_KP_9: return Key::Keypad9;
    case SDL_SCANCODE_KP_MINUS: return Key::KeypadMinus;
    case SDL_SCANCODE_KP_4: return Key::Keypad4;
    case SDL_SCANCODE_KP_5: return Key::Keypad5;
    case SDL_SCANCODE_KP_6: return Key::Keypad6;
    case SDL_SCANCODE_KP_PLUS: return Key::KeypadPlus;
    case SDL_SCANCODE_KP_1: return Key::Keypad1;
    case SDL_SCANCODE_KP_2: return Key::Keypad2;
    case SDL_SCANCODE_KP_3: return Key::Keypad3;
    case SDL_SCANCODE_KP_0: return Key::Keypad0;
    case SDL_SCANCODE_KP_PERIOD: return Key::KeypadPeriod;
    // The extra key that European keyboards have between the left Shift and Z. The ordinary
    // backslash key is a different scancode, handled above.
    case SDL_SCANCODE_NONUSBACKSLASH: return Key::NonUsBackslash;
    case SDL_SCANCODE_F11: return Key::F11;
    case SDL_SCANCODE_F12: return Key::F12;
    case SDL_SCANCODE_KP_ENTER: return Key::KeypadEnter;
    case SDL_SCANCODE_RCTRL: return Key::RightCtrl;
    case SDL_SCANCODE_KP_DIVIDE: return Key::KeypadDivide;
    case SDL_SCANCODE_PRINTSCREEN: return Key::PrintScreen;
    case SDL_SCANCODE_RALT: return Key::RightAlt;
    case SDL_SCANCODE_PAUSE: return Key::Pause;
    case SDL_SCANCODE_HOME: return Key::Home;
    case SDL_SCANCODE_UP: return Key::Up;
    case SDL_SCANCODE_PAGEUP: return Key::PageUp;
    case SDL_SCANCODE_LEFT: return Key::Left;
    case SDL_SCANCODE_RIGHT: return Key::Right;
    case SDL_SCANCODE_END: return Key::End;
    case SDL_SCANCODE_DOWN: return Key::Down;
    case SDL_SCANCODE_PAGEDOWN: return Key::PageDown;
    case SDL_SCANCODE_INSERT: return Key::Insert;
    case SDL_SCANCODE_DELETE: return Key::Delete;
    // SDL's GUI keys are the Windows keys on a PC keyboard and the Command keys on a Mac's.
    case SDL_SCANCODE_LGUI: return Key::LeftSuper;
    case SDL_SCANCODE_RGUI: return Key::RightSuper;
    // The key that opens a context menu, not to be confused with Alt, which has its own two
    // entries.
    case SDL_SCANCODE_APPLICATION: return Key::Menu;
    default: return Key::None;
    }
}

// Nothing for further buttons, such as the side buttons of a mouse, so that PostButton posts no
// event for them.
std::optional<MouseButton> ButtonOf(Uint8 button)
{
    switch (button)
    {
    case SDL_BUTTON_LEFT: return MouseButton::Left;
    case SDL_BUTTON_MIDDLE: return MouseButton::Middle;
    case SDL_BUTTON_RIGHT: return MouseButton::Right;
    default: return std::nullopt;
    }
}

// Serves presses and releases alike, with the state telling them apart. Repeats from a held key
// are posted too, marked by the last field, so a receiver that wants single presses has to check
// it.
void PostKey(const SDL_KeyboardEvent& event)
{
    const Key key = KeyOf(event.keysym.scancode);
    if (key != Key::None)
        PostEvent(KeyEvent{key, event.state == SDL_PRESSED, event.repeat != 0});
}

// SDL numbers quick clicks in a row 1, 2, 3, 4, of which the even ones count as double clicks: 2
// and 4 do, 1 and 3 do not. Zero is even as well and has to be ruled out by itself. A release is
// handled in the same way as a press, so the flag is worked out for both.
void PostButton(const SDL_MouseButtonEvent& event)
{
    // The third of three quick clicks begins a new pair.
    const bool doubleClick = event.clicks != 0 && event.clicks % 2 == 0;
    if (const auto button = ButtonOf(event.button))
        PostEvent(MouseButtonEvent{*button, event.state == SDL_PRESSED, {event.x, event.y}, doubleClick});
}

void PostWindowNews(const SDL_WindowEvent& event)
{
    switch (event.event)
    {
    case SDL_WINDOWEVENT_FOCUS_GAINED: PostEvent(FocusEvent{true}); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: PostEvent(FocusEvent{false}); break;
    // For this event SDL puts the new x into data1 and the new y into data2.
    case SDL_WINDOWEVENT_MOVED: PostEvent(WindowMovedEvent{{event.data1, event.data2}}); break;
    case SDL_WINDOWEVENT_MINIMIZED: PostEvent(MinimizeEvent{true}); break;
    // A minimized window can come back maximized as well as restored, so both report that it is no
    // longer minimized. Maximizing a window that was visible all along posts the same event, which
    // receivers have to tolerate.
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED: PostEvent(MinimizeEvent{false}); break;
    // Posted as an event like the other window changes, while SDL_QUIT in PostTranslated calls
    // RequestQuit directly.
    case SDL_WINDOWEVENT_CLOSE: PostEvent(CloseEvent{}); break;
    default: break;
    }
}

// SDL_Event is a union, and its type tells which member holds data. Each case may therefore read
// only the member that belongs to its type.
void PostTranslated(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_KEYDOWN:
    case SDL_KEYUP: PostKey(event.key); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: PostButton(event.button); break;
    case SDL_MOUSEMOTION: PostEvent(MouseMoveEvent{{event.motion.x, event.motion.y}}); break;
    case SDL_MOUSEWHEEL:
        // Sideways scrolling comes with y = 0 and is left out. Otherwise y counts notches with a
        // sign: -2 gives -2 * kWheelNotch.
        if (event.wheel.y != 0)
            PostEvent(WheelEvent{event.wheel.y * kWheelNotch});
        break;
    // Finished text, which may hold several characters at once, for instance when an input method
    // commits a word.
    case SDL_TEXTINPUT: PostEvent(TextEvent{cp949::FromUtf8(event.text.text)}); break;
    // Text still being composed in an input method. It is provisional and kept apart from
    // TextEvent, so that it is not entered twice.
    case SDL_TEXTEDITING: PostEvent(CompositionEvent{cp949::FromUtf8(event.edit.text)}); break;
    case SDL_WINDOWEVENT: PostWindowNews(event.window); break;
    case SDL_QUIT: RequestQuit(); break;  // a signal, such as Ctrl+C in the terminal: not to be argued with
    default: break;
    }
}

}  // namespace

void PostSystemEvents()
{
    // Without SDL's event subsystem there is no queue to read, so a program that runs without a
    // window can call this too.
    if (!SDL_WasInit(SDL_INIT_EVENTS))
        return;

    SDL_Event event;
    // Goes on until the queue is empty, so that nothing waits for the next call. SDL_PollEvent
    // also collects new input from the system, which SDL wants done on the thread that started
    // video.
    while (SDL_PollEvent(&event))
        PostTranslated(event);
}

}  // namespace platform
