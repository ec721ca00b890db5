#pragma once

#include "base/Geometry.h"
#include "ui/UIPtr.h"

#include <functional>
#include <optional>

class CJ8UIScrollBar;

// A fixed number of rows that show a longer list through a scroll bar, with wheel and selection.
// It is a member of a window, which draws the rows in its `fill` function.
class RowList
{
public:
    // Shows an item in a row, or empties the row when there is none for it.
    using FillRow = std::function<void(int row, std::optional<int> item)>;

    RowList() = default;
    RowList(const RowList&) = delete;
    RowList& operator=(const RowList&) = delete;

    // For the window's Load; it fills no row yet. The window must let Scrolled reach its base ReceiveMessage.
    void Attach(CJ8UIBase& window, CJ8UIScrollBar& scrollBar, int rowCount, FillRow fill);

    // Keeps the scroll position and the selection as far as they still exist, and refills the rows.
    void SetItemCount(int count);
    // A new list: at the top, with nothing selected.
    void Reset(int count);
    void Refresh() const;

    int GetItemCount() const { return m_itemCount; }
    int GetFirstItem() const { return m_firstItem; }
    std::optional<int> ItemInRow(int row) const;
    std::optional<int> RowOfItem(int item) const;

    void ScrollTo(int firstItem);
    // For the window's MouseProc: takes the wheel over `area` or the scroll bar; true when it had turned.
    bool TakeWheel(const CJ8UIBase& area, Point point);

    std::optional<int> GetSelection() const { return m_selection; }
    void Select(std::optional<int> item);
    // False, and no change, for an empty row.
    bool SelectRow(int row);

private:
    void MoveTo(int firstItem);

    UIRef<CJ8UIScrollBar> m_scrollBar;
    FillRow m_fill;
    int m_rowCount = 0;
    int m_itemCount = 0;
    int m_firstItem = 0;
    std::optional<int> m_selection;
};
