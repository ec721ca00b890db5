#pragma once

#include "base/Geometry.h"
#include "input/MouseFlags.h"
#include "platform/Events.h"
#include "platform/Key.h"

#include <array>
#include <deque>
#include <span>
#include <vector>

using platform::Key;

// The keyboard and the mouse as they stand for this frame.
class CLocalInput
{
public:
    static constexpr size_t kMaxPressedKeys = 8;

    // Sets g_pLocalInput.
    CLocalInput();
    ~CLocalInput();
    CLocalInput(const CLocalInput&) = delete;
    CLocalInput& operator=(const CLocalInput&) = delete;

    // Starts listening to the window's events.
    void Init();
    // Takes in what happened since the last frame. A frame sees one press or release of a mouse
    // button, at the place where it happened, and no second press of a key; what came after it waits
    // for the next frame.
    void Tick();

    MouseFlags GetMouseFlags() const { return m_mouseFlags; }
    bool IsSecondPress() const { return m_mouseFlags & mouse::kSecondPress; }
    Point MousePos() const { return m_mousePos; }
    Point PrevMousePos() const { return m_prevMousePos; }
    // Changes the recorded position, not the pointer; it is kept inside the window.
    void SetMousePos(int x, int y);

    // This frame's turn of the wheel: 120 a notch, positive away from the player.
    float Wheel() const { return m_wheel; }
    float TakeWheel() { return std::exchange(m_wheel, 0.0f); }
    void SetWheel(float amount) { m_wheel = amount; }

    // "Down" follows the key, until a reader uses the press up.
    bool IsKeyDown(Key key) const { return State(key).down; }
    bool TakeKeyDown(Key key);
    bool IsShiftDown() const { return IsKeyDown(Key::LeftShift) || IsKeyDown(Key::RightShift); }
    bool IsCtrlDown() const { return IsKeyDown(Key::LeftCtrl) || IsKeyDown(Key::RightCtrl); }

    // As the last event has left it, which no frame may have seen yet.
    bool IsHeldNow(Key key) const;

    // The latch is set when a key comes up and stays until it is taken or the key goes down again.
    bool IsKeyLatched(Key key) const { return State(key).latched > 0; }
    bool TakeKeyLatch(Key key) { return std::exchange(State(key).latched, 0) > 0; }
    // Either Enter key. The keypad's latch is left alone when the main key's was set.
    bool TakeEnterLatch() { return TakeKeyLatch(Key::Enter) || TakeKeyLatch(Key::KeypadEnter); }
    // Only one that has come up in this frame: an older one was meant for something else.
    bool TakeNewEnter();

    // True in the frame in which the key went down, even if it is already up again.
    bool WasKeyPressed(Key key) const { return State(key).pressed; }
    // The first keys that went down in this frame.
    std::span<const Key> PressedKeys() const { return m_pressedKeys; }
    bool NoKeyPressed() const { return m_pressedKeys.empty(); }

    // Forgets all about a key, also what has not been taken in yet. If it is still held, its coming
    // up sets no latch.
    void ClearKey(Key key);
    void ClearAllKeys();
    // For when nothing can be seen: whatever has happened until now does nothing, but what is held stays so.
    void KeepOnlyHeld();
    // For when the window is left: a button that comes up elsewhere may never be reported.
    void ReleaseButtons();

    // Makes skills and attacks report to the server first. Nothing in the client sets it.
    bool ReportFlag() const { return false; }

private:
    struct KeyState
    {
        bool down = false;
        bool pressed = false;
        bool cleared = false;  // since it last went down
        uint64_t latched = 0;  // how many keys had come up by then; 0 without a latch
    };

    KeyState& State(Key key) { return m_keys[static_cast<size_t>(key)]; }
    const KeyState& State(Key key) const { return m_keys[static_cast<size_t>(key)]; }

    void Queue(const platform::Event& event);
    void BeginFrame();
    bool MustWait(const platform::Event& event) const;
    void Apply(const platform::KeyEvent& event);
    void Apply(const platform::MouseButtonEvent& event);

    platform::Subscription m_subscription;
    std::deque<platform::Event> m_pending;

    std::array<KeyState, platform::kKeyCodeCount> m_keys;
    uint64_t m_releases = 0;
    uint64_t m_releasesBefore = 0;  // this frame
    std::vector<Key> m_pressedKeys;
    MouseFlags m_mouseFlags = 0;
    Point m_mousePos;
    Point m_prevMousePos;
    float m_wheel = 0.0f;
};

inline CLocalInput* g_pLocalInput = nullptr;

// Drives an indicator beside the chat line. The system does not tell us which input method is on.
inline bool IsChineseImeActive()
{
    return false;
}
