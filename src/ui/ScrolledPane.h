#pragma once

#include "base/Geometry.h"
#include "ui/UIPtr.h"

class CJ8UIScrollBar;

// Content that is scrolled pixel by pixel behind an area and clipped to it. It is a member of a window,
// which calls Clear, puts its rows under Content() from the area's top down, and calls SetContentHeight.
class ScrolledPane
{
public:
    ScrolledPane() = default;
    ScrolledPane(const ScrolledPane&) = delete;
    ScrolledPane& operator=(const ScrolledPane&) = delete;

    // For the window's Load. `step` is the pixels of a wheel notch or a scroll button. The window must
    // let Scrolled reach its base ReceiveMessage.
    void Attach(CJ8UIBase& window, CJ8UIBase& area, CJ8UIScrollBar& scrollBar, int step);

    // The parent of the rows. Its top is where the first row belongs, however far it is scrolled.
    CJ8UIBase& Content() const;
    // Deletes the rows and goes back to the top.
    void Clear();
    // Sets the scroll range; the scroll bar is shown only when there is something to scroll.
    void SetContentHeight(int height);

    int GetPosition() const;
    void ScrollTo(int position);
    // For the window's MouseProc: takes the wheel over the area or the scroll bar; true when it had turned.
    bool TakeWheel(Point point);

private:
    int LastPosition() const;

    UIRef<> m_area;
    UIRef<> m_content;
    UIRef<CJ8UIScrollBar> m_scrollBar;
};
