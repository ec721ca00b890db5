/*
 * Scrolls one text through a view as two copies that take turns. WakeUp shows the line and asks
 * the derived class for a message through NextMessage, and StartText places both copies beyond the
 * right edge. After that TakeStep says when a step is due and Scroll makes it. Hiding the line
 * clears the width and the showing flag, which stops the scrolling and lets the next WakeUp start
 * afresh.
 */
#include "windows/shell/AlarmTicker.h"

#include "base/Clock.h"
#include "ui/ChildBinder.h"
#include "ui/TextWrap.h"

namespace
{
constexpr int kStepPixels = 5;
constexpr float kStepSeconds = 0.1f;
constexpr int kViewMargin = 15;

// The clip rectangle stays on the view.
void SlideTo(CJ8UIString& copy, Point place)
{
    const Point by = place - copy.GetPos();
    copy.MoveOffset(by.x, by.y, true);
}
}  // namespace

bool AlarmTicker::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, m_className);
    m_view = bind.Control("area_View");
    m_copies = bind.Texts<kCopyCount>("sz_msg_%d");
    SetEnabled(false);  // clicks go to what lies behind it
    return true;
}

Rect AlarmTicker::GetView() const
{
    // Without a region of its own for the view, the whole line less 15 pixels on each side serves.
    if (!m_view->GetRegion().IsEmpty())
        return m_view->GetRegion();
    const Rect& all = GetRegion();
    return {all.left + kViewMargin, all.top, all.right - kViewMargin, all.bottom};
}

void AlarmTicker::SetPos(int x, int y)
{
    CJ8UIBase::SetPos(x, y);
    for (CJ8UIString* copy : m_copies)
        copy->SetClipRect(GetView());
}

void AlarmTicker::SetVisible(bool visible)
{
    if (!visible)
    {
        m_textWidth = 0;
        m_showing = false;
    }
    CJ8UIBase::SetVisible(visible);
}

void AlarmTicker::WakeUp()
{
    // A message queued while the line is showing doesn't disturb the current one.
    if (m_showing)
        return;
    SetVisible(true);
    m_showing = true;
    NextMessage();
}

void AlarmTicker::StartText(const std::string& message)
{
    const std::string text = OnOneLine(message);
    m_textWidth = m_copies[0]->GetFont().GetTextWidth(text);
    Point place{GetView().right, GetView().top};
    for (CJ8UIString* copy : m_copies)
    {
        copy->SetString(text);
        SlideTo(*copy, place);
        // With a right edge of 500 and a text 200 wide, the copies start at 500 and 750.
        place.x += m_textWidth + kGap;
    }
    m_lastStep = m_shownAt = GetElapsedTime();
}

float AlarmTicker::SecondsShown() const
{
    return GetElapsedTime() - m_shownAt;
}

bool AlarmTicker::TakeStep()
{
    if (!IsScrolling() || GetElapsedTime() - m_lastStep < kStepSeconds)
        return false;
    // Adds one step instead of taking the present time, so a late frame is made up for: after 0.35
    // seconds the next three calls return true.
    m_lastStep = m_lastStep + kStepSeconds;
    return true;
}

void AlarmTicker::Scroll(const std::function<bool(size_t copy)>& mayWrap)
{
    const Rect view = GetView();
    std::array x = {m_copies[0]->GetPos().x - kStepPixels, m_copies[1]->GetPos().x - kStepPixels};
    for (size_t i = 0; i < kCopyCount; ++i)
    {
        // In a view from 100 to 500 with a text 200 wide, a copy at -101 ends at 99 and is out.
        // The other is at 149 and ends at 349, so this one goes to max(349, 500) + 50 = 550. If
        // mayWrap refuses, the copy moves on to the left and is asked about again at the next
        // step.
        if (x[i] + m_textWidth < view.left && mayWrap(i))
            x[i] = std::max(x[1 - i] + m_textWidth, view.right) + kGap;
        SlideTo(*m_copies[i], {x[i], m_copies[i]->GetPos().y});
    }
}
