#include "ui/J8UITrackBar.h"

#include "ui/J8UIManager.h"

bool CJ8UITrackBar::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    PlaceThumb();
    return true;
}

void CJ8UITrackBar::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* trackBar = dynamic_cast<CJ8UITrackBar*>(&target))
    {
        trackBar->m_pageStep = m_pageStep;
        trackBar->SetRange(m_minimum, m_maximum);
        trackBar->SetCurrentPos(m_position);
    }
}

void CJ8UITrackBar::SetRegion(const Rect& region)
{
    const Rect old = GetRegion();
    CJ8UIBase::SetRegion(region);
    // The track keeps its margins.
    if (CJ8UIBase* track = FindPart(UIType::Image, kTrack))
    {
        const Rect& now = GetRegion();
        const Rect& was = track->GetRegion();
        track->SetRegion({was.left + now.left - old.left, was.top + now.top - old.top,
                          was.right + now.right - old.right, was.bottom + now.bottom - old.bottom});
    }
    PlaceThumb();
}

void CJ8UITrackBar::SetRange(int minimum, int maximum)
{
    m_minimum = minimum;
    m_maximum = std::max(minimum, maximum);
    SetCurrentPos(m_position);
}

bool CJ8UITrackBar::SetCurrentPos(int64_t position)
{
    const int old = m_position;
    m_position = static_cast<int>(std::clamp<int64_t>(position, m_minimum, m_maximum));
    PlaceThumb();
    return m_position != old;
}

int CJ8UITrackBar::Travel(const CJ8UIBase& thumb) const
{
    return std::max(0, IsVertical() ? GetHeight() - thumb.GetHeight() : GetWidth() - thumb.GetWidth());
}

void CJ8UITrackBar::PlaceThumb()
{
    CJ8UIBase* thumb = FindPart(UIType::Image, kThumb);
    if (!thumb)
        return;

    const int64_t span = int64_t{m_maximum} - m_minimum;
    const int along =
        span > 0 ? static_cast<int>((int64_t{m_position} - m_minimum) * Travel(*thumb) / span) : 0;
    const Point offset = IsVertical() ? Point{(GetWidth() - thumb->GetWidth()) / 2, along}
                                      : Point{along, (GetHeight() - thumb->GetHeight()) / 2};
    const Point by = GetPos() + offset - thumb->GetPos();
    thumb->MoveOffset(by.x, by.y, true);
}

MouseResult CJ8UITrackBar::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const CJ8UIBase* thumb = FindPart(UIType::Image, kThumb);
    if (!thumb || !TakesMouse() || !g_pJ8UIManager)
        return CJ8UIBase::MouseProc(flags, point, previous);

    bool moved = false;
    if (g_pJ8UIManager->GetCapture() == this)
        moved = point != previous && DragThumb(*thumb, point);
    else if ((flags & mouse::kLeftPress) && IsHit(point))
        moved = Press(*thumb, point);
    else
        return CJ8UIBase::MouseProc(flags, point, previous);

    if (moved)
        Notify(UIMessage::Scrolled);
    return kMouseTaken;
}

bool CJ8UITrackBar::Press(const CJ8UIBase& thumb, Point point)
{
    const int offset = Along(point - thumb.GetPos());
    if (offset < 0)
        return SetCurrentPos(int64_t{m_position} - m_pageStep);
    if (offset > Along({thumb.GetWidth(), thumb.GetHeight()}))
        return SetCurrentPos(int64_t{m_position} + m_pageStep);

    m_grabOffset = offset;
    g_pJ8UIManager->SetCapture(this);
    return false;
}

bool CJ8UITrackBar::DragThumb(const CJ8UIBase& thumb, Point point)
{
    const int travel = Travel(thumb);
    if (travel == 0)
        return false;

    const int along = std::clamp(Along(point - GetPos()) - m_grabOffset, 0, travel);
    const int64_t span = int64_t{m_maximum} - m_minimum;
    return SetCurrentPos(m_minimum + (along * span + travel / 2) / travel);
}
