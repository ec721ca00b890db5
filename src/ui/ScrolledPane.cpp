#include "ui/ScrolledPane.h"

#include "ui/J8UIScrollBar.h"
#include "ui/Wheel.h"

void ScrolledPane::Attach(CJ8UIBase& window, CJ8UIBase& area, CJ8UIScrollBar& scrollBar, int step)
{
    m_area = &area;
    m_scrollBar = &scrollBar;
    m_content = &window.CreateChild<CJ8UIBase>();
    if (area.GetParent())
        m_content->SetParent(area.GetParent());

    scrollBar.SetStep(step);
    window.Listen(scrollBar, UIMessage::Scrolled, [this] { ScrollTo(m_scrollBar->GetCurrentPos()); });
    Clear();
}

CJ8UIBase& ScrolledPane::Content() const
{
    return *m_content;
}

void ScrolledPane::Clear()
{
    m_content->DeleteChildren();
    m_content->SetRegion(m_area->GetRegion());
    m_content->SetClipRect(m_area->GetRegion());
    SetContentHeight(0);
}

void ScrolledPane::SetContentHeight(int height)
{
    m_content->SetSize(m_area->GetWidth(), std::max(0, height));
    m_scrollBar->SetRange(0, LastPosition());
    m_scrollBar->SetPageStep(m_area->GetHeight());
    m_scrollBar->SetVisible(LastPosition() > 0);
    ScrollTo(GetPosition());
}

int ScrolledPane::GetPosition() const
{
    return m_area->GetPos().y - m_content->GetPos().y;
}

int ScrolledPane::LastPosition() const
{
    return std::max(0, m_content->GetHeight() - m_area->GetHeight());
}

void ScrolledPane::ScrollTo(int position)
{
    position = std::clamp(position, 0, LastPosition());
    m_scrollBar->SetCurrentPos(position);
    m_content->MoveOffset(0, GetPosition() - position, true);
}

bool ScrolledPane::TakeWheel(Point point)
{
    const int step = m_area->IsIn(point) || m_scrollBar->IsIn(point) ? TakeWheelStep() : 0;
    ScrollTo(GetPosition() + step * m_scrollBar->GetStep());
    return step != 0;
}
