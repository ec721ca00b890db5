#pragma once

#include "base/Geometry.h"
#include "ui/UIPtr.h"

class CJ8UIScrollBar;

// Content that is scrolled pixel by pixel behind an area and clipped to it. It is a member of a window,
// which calls Clear, puts its rows under Content() from the area's top down, and calls SetContentHeight.
class ScrolledPane
{
public:
    enum class Bar
    {
        WhenNeeded,  // hidden while there is nothing to scroll
        Always,
    };

    explicit ScrolledPane(Bar bar = Bar::WhenNeeded) : m_bar(bar) {}
    ScrolledPane(const ScrolledPane&) = delete;
    ScrolledPane& operator=(const ScrolledPane&) = delete;

    // For the window's Load. `step` is the pixels of a wheel notch or a scroll button. The window must
    // let Scrolled reach its base ReceiveMessage.
    void Attach(CJ8UIBase& window, CJ8UIBase& area, CJ8UIScrollBar& scrollBar, int step);

    // The parent of the rows. Its top is where the first row belongs, however far it is scrolled.
    CJ8UIBase& Content() const;
    // Deletes the rows and goes back to the top. Also due when the area has changed its size.
    void Clear();
    // Sets the scroll range.
    void SetContentHeight(int height);
    // After the first rows have been deleted, and before SetContentHeight: the others stay where they are.
    void CutOffTop(int height);

    int GetPosition() const;
    bool IsAtEnd() const { return GetPosition() == LastPosition(); }
    void ScrollTo(int position);
    void ScrollToEnd() { ScrollTo(LastPosition()); }
    // For the window's MouseProc: takes the wheel over the area or the scroll bar; true when it had turned.
    bool TakeWheel(Point point);

private:
    int LastPosition() const;

    Bar m_bar;
    UIRef<> m_area;
    UIRef<> m_content;
    UIRef<CJ8UIScrollBar> m_scrollBar;
};
