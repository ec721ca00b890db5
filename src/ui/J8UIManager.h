#pragma once

#include "ui/J8UIBase.h"

// Of the windows that the player opens: the one that was shown or clicked last lies in front of the others.
inline constexpr int kWindowLayer = kDefaultLayer - 1;
// In front of those, and behind whatever asks or announces something.
inline constexpr int kTooltipLayer = kWindowLayer - 1;

// The parent of all windows: it keeps them in ten layers, routes the mouse to them and draws them.
// It owns none of them, and forgets a control as soon as that is deleted.
class CJ8UIManager : public CJ8UIBase
{
public:
    CJ8UIManager();
    ~CJ8UIManager() override;

    // The tooltip first, then the captured control, then the first modal window (or the message box over
    // it), then the layers. Not zero when the interface took the mouse.
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;
    // Hands every window an event without buttons at the last mouse position.
    void ResetPointerState(bool visibleOnly);
    Point GetPointer() const { return m_pointer; }
    // The window that took the last event, or null.
    CJ8UIBase* GetUnderPointer() const { return m_underPointer; }

    // Sets g_UIScreen and moves every window by its anchor.
    void SetScreen(Size size, bool windowed);
    // Makes a window cover a screen rectangle.
    static void PlaceOver(CJ8UIBase& window, const Rect& rect);

    // For a window that is shown or clicked. One that is not of that layer stays where it is.
    void Raise(CJ8UIBase& window);
    void MarkForRelayering() { m_needsRelayering = true; }

    // The frontmost visible window of modal style, or null.
    CJ8UIBase* GetVisibleModal() const;
    // Whether the player could press a window in front of this one somewhere in the area.
    bool IsCovered(const CJ8UIBase& window, const Rect& area) const;

    // The captured control gets all mouse input until the left button is up.
    void SetCapture(CJ8UIBase* control) { m_captured = control; }
    CJ8UIBase* GetCapture() const { return m_captured; }

    // Controls announce themselves while an event passes them, front to back; the first one counts.
    void OfferHover(CJ8UIBase& control);
    void OfferTooltip(CJ8UIBase& control);
    bool IsHovered(const CJ8UIBase& control) const { return m_hovered == &control; }
    // The control on which the left button went down and has not come up yet.
    void SetPressed(CJ8UIBase& control) { m_pressed = &control; }
    bool IsPressed(const CJ8UIBase& control) const { return m_pressed == &control; }

private:
    MouseResult RouteMouse(MouseFlags flags, Point point, Point previous);
    void NoteWhoseClickItIs(MouseFlags flags, bool taken);
    MouseResult MouseProcWindow(CJ8UIBase& window, MouseFlags flags, Point point, Point previous);
    void Relayer();

    UIRef<> m_captured;
    UIRef<> m_pressed;
    UIRef<> m_hovered;
    UIRef<> m_tooltipSource;
    UIRef<> m_underPointer;  // the window that took the last event
    Point m_pointer;
    MouseFlags m_worldReleases = 0;  // of buttons that went down where no window took them
    UIRef<> m_lastPressed;           // the window that took the last press, if any did
    bool m_wasPressed = false;
    bool m_needsRelayering = false;
};

inline CJ8UIManager* g_pJ8UIManager = nullptr;
