/*
 * Shows a value as a bar by clipping its image children to a fraction of their size. SetValues
 * stores the target, Tick lets the shown value follow it after the delay, UpdateBar turns it into
 * a fill from 0 to 1, and Render clips by that fill. The second value has a bar of its own and is
 * not animated.
 */
#include "ui/J8UIProgress.h"

#include "base/Clock.h"
#include "ui/UIDraw.h"

bool J8UIProgress::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_direction = static_cast<Direction>(file.I32());
    // The number from the file is cast unchecked above, so one outside the four directions fails
    // the load here.
    return !file.Failed() && m_direction >= Direction::Rightwards && m_direction <= Direction::Downwards;
}

void J8UIProgress::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* progress = dynamic_cast<J8UIProgress*>(&target))
    {
        progress->m_direction = m_direction;
        // The range goes first, because SetValues clamps to it. With no delay or speed the copy
        // shows the target at once.
        progress->SetRange(m_minimum, m_maximum);
        progress->SetValues(m_value, 0, 0, m_second);
    }
}

void J8UIProgress::SetRange(int64_t minimum, int64_t maximum)
{
    m_minimum = minimum;
    m_maximum = std::max(minimum, maximum);
    UpdateBar();
}

void J8UIProgress::SetValues(int64_t value, float delay, float speed, int64_t second)
{
    m_value = std::clamp(value, m_minimum, m_maximum);
    m_second = second;
    m_delay = delay;
    m_speed = speed;
    // With a delay but no speed, the shown value waits and then jumps in Tick.
    if (!(delay > 0) && !(speed > 0))
        m_shownValue = static_cast<double>(m_value);
    UpdateBar();
}

void J8UIProgress::UpdateBar()
{
    m_fill = FillOf(m_shownValue);
    m_secondFill = m_second == kSecondAtMaximum ? 1 : FillOf(static_cast<double>(m_second));
}

float J8UIProgress::FillOf(double value) const
{
    const double minimum = static_cast<double>(m_minimum);
    const double span = static_cast<double>(m_maximum) - minimum;
    // From 100 to 300, a value of 150 gives 50 / 200 = 0.25. An empty range gives 0 and avoids the
    // division.
    return span > 0 ? static_cast<float>(std::clamp((value - minimum) / span, 0.0, 1.0)) : 0;
}

void J8UIProgress::Tick()
{
    const double gap = static_cast<double>(m_value) - m_shownValue;
    if (m_delay > 0)
        m_delay -= g_fFrameTime;
    else if (gap != 0)
    {
        const double stride = static_cast<double>(m_speed) * g_fFrameTime;
        // The stride caps the step in both directions: at speed 50 and 0.1 seconds it is 5, so a
        // gap of 12 shrinks to 7, while a gap of 3 closes exactly without overshooting.
        m_shownValue += m_speed > 0 ? std::clamp(gap, -stride, stride) : gap;
        UpdateBar();
    }
    CJ8UIBase::Tick();
}

// The edge from which the bar grows stays fixed: Leftwards, a 200 wide bar at 0.25 keeps its
// rightmost 50.
Rect J8UIProgress::FilledPart(const Rect& bar, float fill) const
{
    const int width = ToInt(static_cast<float>(bar.Width()) * fill);
    const int height = ToInt(static_cast<float>(bar.Height()) * fill);
    switch (m_direction)
    {
    case Direction::Leftwards: return {bar.right - width, bar.top, bar.right, bar.bottom};
    case Direction::Upwards: return {bar.left, bar.bottom - height, bar.right, bar.bottom};
    case Direction::Downwards: return {bar.left, bar.top, bar.right, bar.top + height};
    default: return {bar.left, bar.top, bar.left + width, bar.bottom};
    }
}

void J8UIProgress::Render()
{
    if (!IsVisible())
        return;

    for (CJ8UIBase* child : GetChildren())
    {
        const int role = child->GetType() == UIType::Image ? child->GetSubRole() : kBackground;
        // Lives for one pass of the loop, so the clip of one child does not reach the next.
        std::optional<UIClipScope> clip;
        if (role == kBar || role == kSecondBar)
            clip.emplace(FilledPart(child->GetRegion(), role == kBar ? m_fill : m_secondFill));
        if (!clip || !clip->IsEmpty())
            RenderChild(*child);
    }
}
