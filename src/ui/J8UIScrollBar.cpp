#include "ui/J8UIScrollBar.h"

#include "base/CodeSet.h"
#include "ui/J8UITrackBar.h"

void CJ8UIScrollBar::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* scrollBar = dynamic_cast<CJ8UIScrollBar*>(&target))
        scrollBar->m_step = m_step;
}

void CJ8UIScrollBar::SetRegion(const Rect& region)
{
    const Rect old = GetRegion();
    CJ8UIBase::SetRegion(region);
    const Point start = GetPos() - old.TopLeft();
    const Point end{GetRegion().right - old.right, GetRegion().bottom - old.bottom};

    for (CJ8UIBase* child : GetChildren())
    {
        const bool isButton = child->GetType() == UIType::Button;
        const Point near = isButton && child->GetSubRole() == kForwardButton ? end : start;
        const Point far = isButton && child->GetSubRole() == kBackButton ? start : end;
        const Rect& was = child->GetRegion();
        if (near == far)
            child->MoveOffset(near.x, near.y, true);  // with its pictures
        else
            child->SetRegion({was.left + near.x, was.top + near.y, was.right + far.x, was.bottom + far.y});
    }
}

bool CJ8UIScrollBar::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!sender || sender->GetParent() != this)
        return CJ8UIBase::ReceiveMessage(sender, message);

    bool moved = message == UIMessage::Scrolled;
    if (IsOneOf(message, UIMessage::Click, UIMessage::SecondClick))
        moved = MoveBySteps(sender->GetSubRole() == kBackButton ? -1 : 1);
    if (moved)
        Notify(UIMessage::Scrolled);
    return true;
}

CJ8UITrackBar* CJ8UIScrollBar::GetTrackBar() const
{
    return static_cast<CJ8UITrackBar*>(FindPart(UIType::TrackBar));
}

void CJ8UIScrollBar::SetRange(int minimum, int maximum)
{
    if (CJ8UITrackBar* track = GetTrackBar())
        track->SetRange(minimum, maximum);
}

bool CJ8UIScrollBar::SetCurrentPos(int64_t position)
{
    CJ8UITrackBar* track = GetTrackBar();
    return track && track->SetCurrentPos(position);
}

void CJ8UIScrollBar::SetPageStep(int step)
{
    if (CJ8UITrackBar* track = GetTrackBar())
        track->SetPageStep(step);
}

int CJ8UIScrollBar::GetCurrentPos() const
{
    const CJ8UITrackBar* track = GetTrackBar();
    return track ? track->GetCurrentPos() : 0;
}

int CJ8UIScrollBar::GetMaxPos() const
{
    const CJ8UITrackBar* track = GetTrackBar();
    return track ? track->GetMaxPos() : 0;
}

bool CJ8UIScrollBar::MoveBySteps(int steps)
{
    return SetCurrentPos(GetCurrentPos() + int64_t{steps} * m_step);
}
