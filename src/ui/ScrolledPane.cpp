/*
 * Scrolls a tall content window behind a fixed area by moving the content itself. The scroll
 * position is not stored but read from the distance between the tops of the two, so rows move
 * along with their parent. Attach must come first, as the other methods use the area, content and
 * scroll bar without checking them.
 */
#include "ui/ScrolledPane.h"

#include "ui/J8UIScrollBar.h"
#include "ui/Wheel.h"

namespace
{
// Nothing of its own: the gaps between its rows take no clicks, and rows out of view cost no drawing.
class PaneContent : public CJ8UIBase
{
public:
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override
    {
        return MouseProcChildren(flags, point, previous);
    }

    void Render() override
    {
        const Rect view = GetClipRect().value_or(GetRegion());
        for (CJ8UIBase* row : GetChildren())
            if (row->GetRegion().bottom > view.top && row->GetRegion().top < view.bottom)
                RenderChild(*row);
    }
};
}  // namespace

void ScrolledPane::Attach(CJ8UIBase& window, CJ8UIBase& area, CJ8UIScrollBar& scrollBar, int step)
{
    m_area = &area;
    m_scrollBar = &scrollBar;
    m_content = &window.CreateChild<PaneContent>();
    // Content and area become siblings, so the content is not a child of the area it slides
    // behind.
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
    m_scrollBar->SetPageStep(m_area->GetHeight());
    SetContentHeight(0);
}

void ScrolledPane::SetContentHeight(int height)
{
    m_content->SetSize(m_area->GetWidth(), std::max(0, height));
    m_scrollBar->SetRange(0, LastPosition());
    if (m_bar == Bar::WhenNeeded)
        m_scrollBar->SetVisible(LastPosition() > 0);
    // Shorter content may have put the old position out of range; this clamps it and updates the
    // bar.
    ScrollTo(GetPosition());
}

void ScrolledPane::CutOffTop(int height)
{
    Rect region = m_content->GetRegion();
    // The top moves down while the bottom stays. At position 100, cutting off 40 leaves position
    // 60 with the remaining rows unmoved.
    region.top += height;
    m_content->SetRegion(region);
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
    // Scrolling down moves the content up: from position 30 to 50 the offset is -20.
    m_content->MoveOffset(0, GetPosition() - position, true);
}

bool ScrolledPane::TakeWheel(Point point)
{
    const int step = m_area->IsIn(point) || m_scrollBar->IsIn(point) ? TakeWheelStep() : 0;
    ScrollTo(GetPosition() + step * m_scrollBar->GetStep());
    return step != 0;
}
