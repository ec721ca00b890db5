#pragma once

#include "base/Geometry.h"
#include "platform/Key.h"

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <variant>

// One queue carries the player's input, the window's news, timers and the program's own messages.
// It needs no window: a test posts the same events that the system would.
namespace platform
{

enum class MouseButton : uint8_t
{
    Left,
    Middle,
    Right,
};

constexpr int kWheelNotch = 120;

struct KeyEvent
{
    Key key = Key::None;
    bool down = false;
    bool repeat = false;  // a further "down" of a key that is being held
};

struct MouseMoveEvent
{
    Point position;
};

struct MouseButtonEvent
{
    MouseButton button = MouseButton::Left;
    bool down = false;
    Point position;
    bool doubleClick = false;  // on both the press and the release of the second click
};

struct WheelEvent
{
    int delta = 0;  // kWheelNotch for each notch turned away from the player
};

// Finished text in code page 949. It also ends a composition.
struct TextEvent
{
    std::string text;
};

// What the input method is still composing, in code page 949; empty when it has stopped.
struct CompositionEvent
{
    std::string text;
};

struct FocusEvent
{
    bool focused = false;
};

struct WindowMovedEvent
{
    Point position;
};

struct MinimizeEvent
{
    bool minimized = false;
};

// The player asked to close the window. Nothing closes until a handler calls RequestQuit.
struct CloseEvent
{};

struct TimerEvent
{
    int id = 0;
};

// A notice from one part of the program to another, which agree on what the values mean.
struct MessageEvent
{
    int id = 0;
    int64_t first = 0;
    int64_t second = 0;
};

using Event =
    std::variant<KeyEvent, MouseMoveEvent, MouseButtonEvent, WheelEvent, TextEvent, CompositionEvent,
                 FocusEvent, WindowMovedEvent, MinimizeEvent, CloseEvent, TimerEvent, MessageEvent>;

// Keeps a handler registered for as long as it lives. It may end inside any handler, even its own.
class [[nodiscard]] Subscription
{
public:
    Subscription() = default;
    explicit Subscription(std::function<void(const Event&)> handler);
    Subscription(Subscription&& other) noexcept : m_id(std::exchange(other.m_id, 0)) {}
    Subscription& operator=(Subscription other) noexcept
    {
        std::swap(m_id, other.m_id);
        return *this;
    }
    ~Subscription();

private:
    uint64_t m_id = 0;
};

// Handles one kind of event:  m_keys = Subscribe<KeyEvent>([this](const KeyEvent& event) { ... });
template <class Kind, class Handler>
Subscription Subscribe(Handler handler)
{
    return Subscription([handler = std::move(handler)](const Event& event) {
        if (const Kind* wanted = std::get_if<Kind>(&event))
            handler(*wanted);
    });
}

// Queues an event for the next PumpEvents.
void PostEvent(Event event);

// Gathers the system's events and the timers that are due, and hands everything queued to every handler,
// oldest handler first. What a handler posts waits for the next call.
void PumpEvents();

// Posts a TimerEvent every interval on the program's clock. Starting an id again restarts it.
void StartTimer(int id, int64_t intervalMilliseconds);
void StopTimer(int id);

// Asks the main loop to end. The first exit code given is kept.
void RequestQuit(int exitCode = 0);
bool QuitRequested();
int QuitExitCode();

// Drops queued events, timers and the quit request, so that a process can start the client afresh.
void ResetEvents();

}  // namespace platform
