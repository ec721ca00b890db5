// Where a control is, and how large.
#include "ui/J8UIBase.h"

#include "base/Math.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

namespace
{
// Positions come from projections and packets too. Within this range their sums cannot overflow.
constexpr int kFarthest = 1 << 24;

// Takes 64 bits so that a caller can add two ints first and clamp the sum afterwards.
int InRange(int64_t coordinate)
{
    return static_cast<int>(std::clamp<int64_t>(coordinate, -kFarthest, kFarthest));
}

Rect InRange(const Rect& rect)
{
    return {InRange(rect.left), InRange(rect.top), InRange(rect.right), InRange(rect.bottom)};
}

// Each edge is scaled by itself, so two rectangles that share an edge still share it afterwards.
// An edge at 10 scaled by 1.5 lands on 15 in both.
Rect Scaled(const Rect& rect, float scaleX, float scaleY)
{
    const auto scaled = [](int coordinate, float scale) {
        return ToInt(static_cast<float>(coordinate) * scale);
    };
    return InRange({scaled(rect.left, scaleX), scaled(rect.top, scaleY), scaled(rect.right, scaleX),
                    scaled(rect.bottom, scaleY)});
}

// What is larger than the screen starts at its edge.
int OnScreen(int start, int length, int screenLength)
{
    // On a screen of 800, a length of 300 wanted at 600 starts at 500. A length of 1000 gives
    // -200, which becomes 0.
    return std::max(0, std::min(start, screenLength - length));
}
}  // namespace

bool CJ8UIBase::IsIn(int x, int y) const
{
    // The right and bottom edges count as inside, so even an empty region contains its own corner.
    // That is why IsHit also asks for IsEmpty.
    return x >= m_region.left && x <= m_region.right && y >= m_region.top && y <= m_region.bottom;
}

bool CJ8UIBase::IsHit(Point point) const
{
    return IsIn(point) && !m_region.IsEmpty() && !IsClippedAt(point);
}

void CJ8UIBase::SetPos(int x, int y)
{
    // Goes through MoveOffset so that the drag rectangle, the clip rectangle and the children come
    // along. SetRegion changes the region alone.
    MoveOffset(InRange(x) - m_region.left, InRange(y) - m_region.top);
}

void CJ8UIBase::SetCenter(int x, int y)
{
    SetPos(InRange(x) - GetWidth() / 2, InRange(y) - GetHeight() / 2);
}

void CJ8UIBase::SetRegion(const Rect& region)
{
    m_region = InRange(region);
}

void CJ8UIBase::SetRegionWithChildren(const Rect& region)
{
    // Names the base version because an override of SetRegion may call this method, as the
    // button's does, and a virtual call would then never return.
    CJ8UIBase::SetRegion(region);
    for (CJ8UIBase* child : m_children)
        child->SetRegion(m_region);
}

void CJ8UIBase::SetSize(int width, int height)
{
    SetRegion(Rect::At(GetPos(), {InRange(width), InRange(height)}));
}

void CJ8UIBase::SetClipRect(const Rect& rect)
{
    m_clipRect = InRange(rect);
    for (CJ8UIBase* child : m_children)
        child->SetClipRect(rect);
}

bool CJ8UIBase::MoveOffset(int dx, int dy, bool keepClip)
{
    Point to{InRange(int64_t{m_region.left} + dx), InRange(int64_t{m_region.top} + dy)};
    // Only a visible window with a region of some size is held on the screen. Its children are not
    // checked again; they follow the step it really makes.
    if (m_keptOnScreen && m_visible && IsWindow() && !m_region.IsEmpty())
        to = OnScreenPos(to);

    // On a screen of 800, a window 300 wide at 450 that is moved by 100 stops at 500, so it and
    // its children move by 50.
    const Point by = to - GetPos();
    if (by == Point{})
        return false;

    m_region = m_region.Moved(by);
    m_dragRect = m_dragRect.Moved(by);
    if (m_clipRect && !keepClip)
        m_clipRect = InRange(m_clipRect->Moved(by));
    for (CJ8UIBase* child : m_children)
        child->MoveOffset(by.x, by.y, keepClip);
    return true;
}

Point CJ8UIBase::OnScreenPos(Point wanted) const
{
    return {OnScreen(wanted.x, GetWidth(), g_UIScreen.size.width),
            OnScreen(wanted.y, GetHeight(), g_UIScreen.size.height)};
}

void CJ8UIBase::Rescale(float scaleX, float scaleY)
{
    // The placeholder is replaced before the recursion, so the children are handed the factors
    // themselves.
    if (scaleX == kUIScale)
        scaleX = g_UIScreen.ScaleX();
    if (scaleY == kUIScale)
        scaleY = g_UIScreen.ScaleY();

    // Scales about the screen's origin, so the distance from it changes as well as the size.
    m_region = Scaled(m_region, scaleX, scaleY);
    m_dragRect = Scaled(m_dragRect, scaleX, scaleY);
    if (m_clipRect)
        m_clipRect = Scaled(*m_clipRect, scaleX, scaleY);
    for (CJ8UIBase* child : m_children)
        child->Rescale(scaleX, scaleY);
}

void CJ8UIBase::PlaceNextTo(CJ8UIBase& other, uint32_t sides, bool keepOnScreen)
{
    // A copy, because other may be moved below while the vertical placement still needs its old
    // edges.
    const Rect beside = other.m_region;
    const int width = GetWidth();
    Point to = GetPos();

    if (sides & ui_side::kLeft)
    {
        to.x = beside.left - width;
        // Without room on the left, other gives way. With other at 100 and a width of 150, to.x is
        // -50, other moves to 150 and OnScreenPos puts this control at 0, so they touch.
        if (keepOnScreen && to.x <= 0)
            other.SetPos(width, beside.top);
    }
    else if (sides & ui_side::kRight)
    {
        to.x = beside.right;
        // The same on the right: on a screen of 800, with other 150 wide and this control 100
        // wide, other moves to 550 and this control ends up at 700.
        if (keepOnScreen && to.x + width > g_UIScreen.size.width)
            other.SetPos(g_UIScreen.size.width - width - beside.Width(), beside.top);
    }
    else if (sides & ui_side::kCentreX)
        to.x = beside.left + (beside.Width() - width) / 2;

    if (sides & ui_side::kTop)
        to.y = beside.top;
    else if (sides & ui_side::kCentreY)
        to.y = beside.top + (beside.Height() - GetHeight()) / 2;
    else if (sides & ui_side::kBottom)
        to.y = beside.bottom - GetHeight();

    SetPos(keepOnScreen ? OnScreenPos(to) : to);
}
