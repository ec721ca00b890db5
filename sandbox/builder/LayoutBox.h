#pragma once

#include "base/Geometry.h"
#include "sandbox/builder/Outline.h"

// A line of a layout and the rectangle that it gets. Sizes are measured from the leaves up, then
// room is handed out from the window down.
struct LayoutBox
{
    explicit LayoutBox(const Node& source);

    // Places the box and everything in it; fails when the contents do not fit.
    void Arrange(const Rect& room);

    const Node& node;
    std::vector<LayoutBox> children;
    Size size;  // what it asks for
    Rect rect;

private:
    enum class Flow
    {
        Stack,
        Row,
        Column,
        Grid,
    };

    Size MeasureContents() const;
    Size GridCell() const;
    void ArrangeLine(const Rect& inner);
    void ArrangeGrid(const Rect& inner);
    Rect PinnedIn(const Rect& room) const;

    Flow m_flow;
    bool m_pinned;  // placed against its parent's edges, outside the flow
    bool m_grows;
    int m_gap;
    Rect m_padding;
    std::vector<size_t> m_flowing;  // the children that are not pinned
};
