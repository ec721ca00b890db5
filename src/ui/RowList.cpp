/*
 * Maps a fixed set of rows onto a longer list and keeps the scroll position, scroll bar and
 * selection in step. Changes of position go through MoveTo, which clamps it and updates the bar;
 * ScrollTo then refills the rows through the window's fill function.
 */
#include "ui/RowList.h"

#include "ui/J8UIScrollBar.h"
#include "ui/Wheel.h"

void RowList::Attach(CJ8UIBase& window, CJ8UIScrollBar& scrollBar, int rowCount, FillRow fill)
{
    m_scrollBar = &scrollBar;
    m_rowCount = rowCount;
    m_fill = std::move(fill);
    scrollBar.SetPageStep(rowCount);
    window.Listen(scrollBar, UIMessage::Scrolled, [this] { ScrollTo(m_scrollBar->GetCurrentPos()); });
    // A reloaded layout brings a new scroll bar for the same list.
    MoveTo(m_firstItem);
}

void RowList::SetItemCount(int count)
{
    m_itemCount = std::max(0, count);
    // An empty optional compares less than any number, so no selection passes untouched.
    if (m_selection >= m_itemCount)
        m_selection.reset();
    ScrollTo(m_firstItem);
}

void RowList::Reset(int count)
{
    m_firstItem = 0;
    m_selection.reset();
    SetItemCount(count);
}

void RowList::Refresh() const
{
    // Before Attach the row count is 0, so the empty m_fill is not called.
    for (int row = 0; row < m_rowCount; ++row)
        m_fill(row, ItemInRow(row));
}

std::optional<int> RowList::ItemInRow(int row) const
{
    // With 10 rows and 3 items from the top, rows 3 to 9 are empty.
    if (row < 0 || row >= std::min(m_rowCount, m_itemCount - m_firstItem))
        return std::nullopt;
    return m_firstItem + row;
}

std::optional<int> RowList::RowOfItem(int item) const
{
    if (item < m_firstItem || !ItemInRow(item - m_firstItem))
        return std::nullopt;
    return item - m_firstItem;
}

void RowList::ScrollTo(int firstItem)
{
    MoveTo(firstItem);
    Refresh();
}

void RowList::MoveTo(int firstItem)
{
    // 25 items in 10 rows can start at 15 at the latest; a list that fits stays at 0.
    const int last = std::max(0, m_itemCount - m_rowCount);
    m_firstItem = std::clamp(firstItem, 0, last);
    if (m_scrollBar)
    {
        m_scrollBar->SetRange(0, last);
        m_scrollBar->SetCurrentPos(m_firstItem);
    }
}

bool RowList::TakeWheel(const CJ8UIBase& area, Point point)
{
    const int step = area.IsIn(point) || (m_scrollBar && m_scrollBar->IsIn(point)) ? TakeWheelStep() : 0;
    if (step != 0)
        ScrollTo(m_firstItem + step);
    return step != 0;
}

void RowList::Select(std::optional<int> item)
{
    // An empty item fails the first comparison and clears the selection.
    m_selection = item >= 0 && item < m_itemCount ? item : std::nullopt;
    Refresh();
}

bool RowList::SelectRow(int row)
{
    const std::optional<int> item = ItemInRow(row);
    if (item)
        Select(item);
    return item.has_value();
}
