/*
 * Passes mouse events to the windows from front to back and draws them from back to front, both by
 * the order of the child list, whose last window is frontmost. MouseProc clears what the previous
 * event recorded, RouteMouse picks who may receive the new one, and MouseProcWindow delivers it;
 * controls announce hovering and tooltips during that walk. The press records kept between events
 * decide who gets a later release or second press. Sorting is put off while the list is being
 * walked.
 */
#include "ui/J8UIManager.h"

#include "ui/Attention.h"
#include "ui/J8UITooltip.h"
#include "ui/UIDraw.h"
#include "ui/UIEventScope.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"

#include <algorithm>

namespace
{
// A higher layer number lies farther back. Of two equal windows neither is behind the other, so
// the stable sort keeps their order.
bool IsBehind(const CJ8UIBase* a, const CJ8UIBase* b)
{
    if (a->GetLayer() != b->GetLayer())
        return a->GetLayer() > b->GetLayer();

    // Within a layer: plain windows, then those in front, then modal ones.
    constexpr uint32_t kRank = ui_style::kInFront | ui_style::kModal;
    // The masked flags are compared as numbers, so this order rests on kModal being a higher bit
    // than kInFront.
    return (a->GetStyle() & kRank) < (b->GetStyle() & kRank);
}

// Growth is the difference in screen size: from 800x600 to 1024x768 it is 224 and 168, so a Right
// window at x 700 moves to 924, and a Middle one shifts by 112 and 84. The centred coordinates
// ignore the old position.
Point AnchoredPos(const CJ8UIBase& window, Size oldScreen, Size screen)
{
    const Point pos = window.GetPos();
    const Point growth{screen.width - oldScreen.width, screen.height - oldScreen.height};
    const Point centred{(screen.width - window.GetWidth()) / 2, (screen.height - window.GetHeight()) / 2};
    switch (window.GetAnchor())
    {
    case UIAnchor::None: break;
    case UIAnchor::Right: return {pos.x + growth.x, pos.y};
    case UIAnchor::Bottom: return {pos.x, pos.y + growth.y};
    case UIAnchor::BottomRight: return pos + growth;
    case UIAnchor::Centre: return centred;
    case UIAnchor::Middle: return {pos.x + growth.x / 2, pos.y + growth.y / 2};
    case UIAnchor::BottomLeftCorner: return {0, screen.height - window.GetHeight()};
    case UIAnchor::BottomCentre: return {centred.x, pos.y + growth.y};
    case UIAnchor::CentreX: return {centred.x, pos.y};
    case UIAnchor::RightCentre: return {pos.x + growth.x, centred.y};
    }
    return pos;
}

// Whether the window, which may be null, lies in front of the one that holds the control.
bool IsCoveredBy(const CJ8UIBase* window, const CJ8UIBase& control)
{
    const std::vector<CJ8UIBase*>& windows = g_pJ8UIManager->GetChildren();
    const auto holder = std::ranges::find(windows, &control.GetWindow());
    // Windows after the holder lie in front of it. A null window is not found there, and a control
    // whose window is no child of the manager counts as uncovered.
    return holder != windows.end() && std::find(std::next(holder), windows.end(), window) != windows.end();
}

// `last` offered its text for the event before this one, and `source` for this one, which `window` took. Each
// may be null.
void UpdateTooltip(CJ8UITooltip& tooltip, const CJ8UIBase* last, CJ8UIBase* source, const CJ8UIBase* window)
{
    // The pointer may still be inside the owner, but on a child of it or on a window that covers it.
    const CJ8UIBase* owner = tooltip.GetOwner();
    // The owner offered its text last time, but now another control or none does. Hiding comes
    // first, so that the new source can show its text within the same event.
    const bool isOnChild = last && last != source && owner == last;
    if (owner && !tooltip.IsPinned() && (isOnChild || IsCoveredBy(window, *owner)))
        tooltip.SetVisible(false);
    if (source && source->IsShown() && !tooltip.IsVisible())
        tooltip.ShowFor(*source, source->GetTooltipText());
}

// A modal window that asks a question must not keep the mouse from the answer.
CJ8UIBase* ModalOrItsQuestion(CJ8UIBase* modal, Point point)
{
    const bool onQuestion = modal && IsMessageShown() && g_pMsgBox->IsIn(point);
    return onQuestion ? g_pMsgBox : modal;
}
}  // namespace

CJ8UIManager::CJ8UIManager()
{
    SetID("J8UIManager");
    g_pJ8UIManager = this;
    g_Attention.Reset();
}

CJ8UIManager::~CJ8UIManager()
{
    DeleteChildren();
    // A newer manager may have taken over the global pointer, and must keep it.
    if (g_pJ8UIManager == this)
        g_pJ8UIManager = nullptr;
}

MouseResult CJ8UIManager::MouseProc(MouseFlags flags, Point point, Point previous)
{
    Relayer();
    m_pointer = point;
    m_hovered = m_underPointer = nullptr;
    const UIRef<> lastTooltipSource = std::exchange(m_tooltipSource, nullptr);
    if (flags & mouse::kLeftPress)
        m_pressed = nullptr;

    const bool isForWindow = (flags & mouse::kSecondPress) && m_wasPressed;
    // After a right press on the world, the windows get the later event without that button's
    // release.
    const MouseResult result = RouteMouse(flags & ~m_worldReleases, point, previous);
    if (!(flags & mouse::kSecondPress))
        NoteWhoseClickItIs(flags, result != kMouseIgnored);

    // Cleared only after routing, so that a control handling the release can still ask IsPressed.
    if (!(flags & (mouse::kLeftPress | mouse::kLeftHeld)))
        m_pressed = m_captured = nullptr;
    if (g_pUITooltip)
        UpdateTooltip(*g_pUITooltip, lastTooltipSource, m_tooltipSource, m_underPointer);
    // If the first press closed its window, the second may find nothing there; it still counts as
    // taken.
    return isForWindow && !result ? kMouseTaken : result;
}

// A turn of the camera may end over a window, and is no click there.
void CJ8UIManager::NoteWhoseClickItIs(MouseFlags flags, bool taken)
{
    constexpr std::pair<MouseFlags, MouseFlags> kButtons[] = {
        {mouse::kLeftPress, mouse::kLeftRelease | mouse::kLeftDoubleClick},
        {mouse::kMiddlePress, mouse::kMiddleRelease | mouse::kMiddleDoubleClick},
        {mouse::kRightPress, mouse::kRightRelease | mouse::kRightDoubleClick}};
    // A press settles only its own button's bits: taken clears them, not taken sets them, and the
    // other buttons keep theirs.
    for (const auto& [press, releases] : kButtons)
        if (flags & press)
            m_worldReleases = taken ? m_worldReleases & ~releases : m_worldReleases | releases;
    if (flags & mouse::kAnyPress)
    {
        m_wasPressed = taken;
        m_lastPressed = taken ? m_underPointer : nullptr;
    }
}

MouseResult CJ8UIManager::RouteMouse(MouseFlags flags, Point point, Point previous)
{
    UIEventScope event(*this);
    if (g_pUITooltip)
        if (const MouseResult result = MouseProcWindow(*g_pUITooltip, flags, point, previous))
            return result;

    // A captured control that was hidden or taken out of the manager would otherwise go on
    // swallowing the mouse.
    if (m_captured && !(m_captured->IsWithin(*this) && m_captured->IsShown()))
        m_captured = nullptr;
    // Capture goes before a modal window. The added bit makes the result nonzero even if the
    // receiver ignores the event, so it still counts as the interface's.
    if (CJ8UIBase* only = m_captured ? m_captured.Get() : ModalOrItsQuestion(GetVisibleModal(), point))
        return MouseProcWindow(*only, flags, point, previous) | kMouseHandled;

    while (CJ8UIBase* window = event.NextFromFront())
    {
        if (!window->TakesMouse() || window->IsClippedAt(point))
            continue;
        if (const MouseResult result = MouseProcWindow(*window, flags, point, previous))
            return result;
    }
    return kMouseIgnored;
}

MouseResult CJ8UIManager::MouseProcWindow(CJ8UIBase& window, MouseFlags flags, Point point, Point previous)
{
    // Raised beforehand, so that a window which the press opens ends up in front of it. There it stays when
    // the press is repeated.
    if ((flags & mouse::kAnyPress) && !(flags & mouse::kSecondPress) && window.IsHit(point))
        Raise(window);

    // Both presses of a double click are meant for the same window, or for the world, whatever the first has
    // closed or opened.
    const bool isSecondElsewhere = (flags & mouse::kSecondPress) && m_lastPressed != &window;
    const bool isRead = g_Attention.CouldRead(window);
    if (!isRead && (flags & mouse::kAnyPress) && window.IsHit(point))
        g_Attention.ReadLater(window);
    const bool isMeant = !isSecondElsewhere && isRead;
    const UIEventScope event(window);
    // A window for which the press is not meant still gets the event, but without buttons, so it
    // can follow the pointer and sees no click.
    const MouseResult result = window.MouseProc(isMeant ? flags : 0, point, previous);
    // The window may have been deleted by its own handler, and must not be recorded then.
    if (result && event.IsAlive())
        m_underPointer = &window;
    return result;
}

void CJ8UIManager::ResetPointerState(bool visibleOnly)
{
    m_pressed = m_captured = nullptr;

    // Unlike RouteMouse, this walk does not stop at the first taker. Both positions are the same,
    // so no window sees a movement.
    UIEventScope event(*this);
    while (CJ8UIBase* window = event.NextFromFront())
        if (!visibleOnly || window->IsVisible())
            MouseProcWindow(*window, 0, m_pointer, m_pointer);
}

void CJ8UIManager::OfferHover(CJ8UIBase& control)
{
    if (!m_hovered)
        m_hovered = &control;
}

void CJ8UIManager::OfferTooltip(CJ8UIBase& control)
{
    if (!m_tooltipSource)
        m_tooltipSource = &control;
}

void CJ8UIManager::Render()
{
    if (!IsVisible())
        return;

    Relayer();
    const UIDrawState state;
    UIEventScope event(*this);
    CJ8UIBase* tooltip = g_pUITooltip;
    while (CJ8UIBase* window = event.NextFromBack())
    {
        // Layer numbers fall towards the front, so the tooltip is drawn just before the first
        // window with a lower number than its own. The exchange empties the pointer, so that this
        // happens once; if no window lies in front, the tooltip follows after the loop.
        if (tooltip && window->GetLayer() < tooltip->GetLayer())
            RenderChild(*std::exchange(tooltip, nullptr));
        RenderChild(*window);
    }
    if (tooltip)
        RenderChild(*tooltip);
}

void CJ8UIManager::Relayer()
{
    // The order must hold while the windows are being walked.
    if (!m_needsRelayering || UIEventScope::IsOpenOn(*this))
        return;

    std::stable_sort(m_children.begin(), m_children.end(), IsBehind);
    // Cleared only here, so a sort that was put off is made up for by a later call.
    m_needsRelayering = false;
}

// Compares the windows by IsBehind instead of relying on the list order, since a sort may be
// pending. Among equals the later one in the list wins.
CJ8UIBase* CJ8UIManager::GetVisibleModal() const
{
    CJ8UIBase* frontmost = nullptr;
    for (CJ8UIBase* window : m_children)
        if (window->IsVisible() && (window->GetStyle() & ui_style::kModal) &&
            !(frontmost && IsBehind(window, frontmost)))
            frontmost = window;
    return frontmost;
}

bool CJ8UIManager::IsCovered(const CJ8UIBase& window, const Rect& area) const
{
    return std::ranges::any_of(m_children, [&](const CJ8UIBase* other) {
        return other->TakesMouse() && other != g_pUITooltip &&
               !other->GetRegion().Intersection(area).IsEmpty() && IsCoveredBy(other, window);
    });
}

void CJ8UIManager::Raise(CJ8UIBase& window)
{
    if (window.IsWindow() && window.GetLayer() == kWindowLayer)
        window.SetParent(this);
}

void CJ8UIManager::SetScreen(Size size, bool windowed)
{
    // The global holds the new size before any window is moved, so the calls below already find it
    // there. A change of `windowed` alone moves nothing.
    const Size oldSize = std::exchange(g_UIScreen, {size, windowed}).size;
    if (oldSize == size)
        return;

    UIEventScope event(*this);
    while (CJ8UIBase* window = event.NextFromBack())
    {
        const UIEventScope windowEvent(*window);
        window->SetPos(window->OnScreenPos(AnchoredPos(*window, oldSize, size)));
        window->OnScreenResized();
    }
}

void CJ8UIManager::PlaceOver(CJ8UIBase& window, const Rect& rect)
{
    window.SetSize(rect.Width(), rect.Height());
    window.SetPos(rect.TopLeft());
}
