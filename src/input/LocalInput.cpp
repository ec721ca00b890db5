/*
 * Collects keyboard and mouse events as they arrive and applies them frame by frame. Queue appends
 * to m_pending; Tick clears what belonged to the last frame and then applies events in order until
 * one has to wait. A key that comes up takes the next number of m_releases as its latch, and
 * comparing that with m_releasesBefore tells whether it happened in this frame. The methods that
 * clear keys or buttons also remove waiting events, or old input would come back at the next Tick.
 */
#include "input/LocalInput.h"

#include "platform/Window.h"

#include <algorithm>

using namespace platform;

namespace
{

struct ButtonFlags
{
    MouseFlags press;
    MouseFlags release;
    MouseFlags held;
    MouseFlags doubleClick;
};

// In the order of platform::MouseButton.
constexpr ButtonFlags kButtons[] = {
    {mouse::kLeftPress, mouse::kLeftRelease, mouse::kLeftHeld, mouse::kLeftDoubleClick},
    {mouse::kMiddlePress, mouse::kMiddleRelease, mouse::kMiddleHeld, mouse::kMiddleDoubleClick},
    {mouse::kRightPress, mouse::kRightRelease, mouse::kRightHeld, mouse::kRightDoubleClick},
};

constexpr MouseFlags kAnyHeld = mouse::kLeftHeld | mouse::kMiddleHeld | mouse::kRightHeld;

template <class... Kinds>
bool IsOneOf(const Event& event)
{
    return (std::holds_alternative<Kinds>(event) || ...);
}

}  // namespace

CLocalInput::CLocalInput()
{
    g_pLocalInput = this;
}

CLocalInput::~CLocalInput()
{
    g_pLocalInput = nullptr;
}

void CLocalInput::Init()
{
    m_subscription = Subscription([this](const Event& event) { Queue(event); });
}

void CLocalInput::Queue(const Event& event)
{
    // Tick takes whatever is not a key, move or wheel event for a button event, so std::get would
    // throw if another kind got in.
    if (IsOneOf<KeyEvent, MouseMoveEvent, MouseButtonEvent, WheelEvent>(event))
        m_pending.push_back(event);
}

void CLocalInput::Tick()
{
    BeginFrame();
    while (!m_pending.empty() && !MustWait(m_pending.front()))
    {
        const Event event = std::move(m_pending.front());
        m_pending.pop_front();

        if (const auto* key = std::get_if<KeyEvent>(&event))
            Apply(*key);
        else if (const auto* move = std::get_if<MouseMoveEvent>(&event))
            m_mousePos = move->position;
        else if (const auto* wheel = std::get_if<WheelEvent>(&event))
            m_wheel += static_cast<float>(wheel->delta);
        else
        {
            Apply(std::get<MouseButtonEvent>(event));
            // If a press, a move and a release wait together, the press keeps its own position for
            // this frame, and the other two come in the next.
            break;
        }
    }
}

// A press takes the latch away, which nobody has seen yet when the key came up in this very frame.
bool CLocalInput::MustWait(const Event& event) const
{
    const auto* key = std::get_if<KeyEvent>(&event);
    // With m_releasesBefore at 5, a release gives the latch 6, and a new press of that key must
    // wait. The next frame starts from 6, which the latch no longer exceeds.
    return key && key->down && State(key->key).latched > m_releasesBefore;
}

bool CLocalInput::TakeNewEnter()
{
    // Compared before the latch is taken, since taking it resets it to 0. An old latch is taken
    // too, though the answer is then false.
    const bool isNew =
        std::max(State(Key::Enter).latched, State(Key::KeypadEnter).latched) > m_releasesBefore;
    return TakeEnterLatch() && isNew;
}

void CLocalInput::BeginFrame()
{
    m_releasesBefore = m_releases;
    for (KeyState& key : m_keys)
        key.pressed = false;
    m_pressedKeys.clear();
    // Held flags last until the release; all other flags live for one frame.
    m_mouseFlags &= kAnyHeld;
    m_prevMousePos = m_mousePos;
    m_wheel = 0.0f;
}

void CLocalInput::Apply(const KeyEvent& event)
{
    if (event.repeat || event.key == Key::None)
        return;

    KeyState& key = State(event.key);
    key.down = event.down;
    const bool cleared = std::exchange(key.cleared, false);
    // After ClearKey or KeepOnlyHeld the next release leaves no latch, unless a new press comes
    // first.
    key.latched = event.down || cleared ? 0 : ++m_releases;
    if (!event.down)
        return;

    key.pressed = true;
    if (m_pressedKeys.size() < kMaxPressedKeys)
        m_pressedKeys.push_back(event.key);
}

void CLocalInput::Apply(const MouseButtonEvent& event)
{
    const ButtonFlags& button = kButtons[static_cast<size_t>(event.button)];
    m_mousePos = event.position;
    if (event.doubleClick)
        m_mouseFlags |= mouse::kSecondPress;
    if (event.down)
    {
        m_mouseFlags |= button.press | button.held;
        return;
    }

    m_mouseFlags = (m_mouseFlags & ~button.held) | button.release;
    if (event.doubleClick)
        m_mouseFlags |= button.doubleClick;
}

void CLocalInput::SetMousePos(int x, int y)
{
    m_mousePos = {x, y};
    if (const Window* window = Window::Current())
    {
        const Size size = window->ClientSize();
        // A window 800 wide allows 0 to 799, so an x of 900 becomes 799.
        m_mousePos = {std::clamp(x, 0, size.width - 1), std::clamp(y, 0, size.height - 1)};
    }
}

bool CLocalInput::IsHeldNow(Key key) const
{
    // From the newest to the oldest, so the first match is the key's latest state.
    for (auto event = m_pending.rbegin(); event != m_pending.rend(); ++event)
        if (const auto* stroke = std::get_if<KeyEvent>(&*event); stroke && stroke->key == key)
            return stroke->down;
    return IsKeyDown(key);
}

bool CLocalInput::TakeKeyDown(Key key)
{
    // Apply ignores repeats, so the key counts as up until it is really pressed again.
    State(key).down = false;
    return std::exchange(State(key).pressed, false);
}

void CLocalInput::ClearKey(Key key)
{
    State(key) = {.cleared = true};
    std::erase_if(m_pending, [key](const Event& event) {
        const auto* keyEvent = std::get_if<KeyEvent>(&event);
        return keyEvent && keyEvent->key == key;
    });
}

void CLocalInput::ClearAllKeys()
{
    m_keys = {};
    std::erase_if(m_pending, IsOneOf<KeyEvent>);
}

void CLocalInput::KeepOnlyHeld()
{
    // This ends because each Tick takes at least one event: right after BeginFrame no latch
    // exceeds m_releasesBefore.
    while (!m_pending.empty())
        Tick();
    // Drops the presses, wheel turn and mouse movement that the last of those Ticks left.
    BeginFrame();
    for (KeyState& key : m_keys)
        key = {.down = key.down, .cleared = true};
}

void CLocalInput::ReleaseButtons()
{
    m_mouseFlags = 0;
    // A press still waiting here would set the held flag again.
    std::erase_if(m_pending, IsOneOf<MouseButtonEvent>);
}
