/*
 * Works out the places of nested boxes in two passes. The constructor builds the children first
 * and then derives the box's own size from theirs, so sizes rise from the leaves to the root.
 * Arrange then goes down from the root: it fixes the box's rectangle, checks that the contents fit
 * and hands each child its place. Children with an edge option are pinned and take no part in the
 * flow; the others are set as a stack, row, column or grid.
 */
#include "sandbox/builder/LayoutBox.h"

#include "base/CodePage.h"
#include "platform/FontFace.h"
#include "ui/TextStyle.h"

#include <fmt/format.h>

namespace
{
constexpr int kDefaultGap = 4;

Size MeasureText(const Node& node)
{
    const int pixels = text_style::PixelsOf(node.Int("size", text_style::kDefaultPoints));
    const platform::FontFace face({node.Text("face"), pixels, node.Has("bold"), node.Has("italic")});
    // Measured in the client's code page, in which one character can take more than one byte;
    // hence the step by CharSize below.
    const std::vector<std::string> lines = Split(cp949::FromUtf8(node.Argument(1, "")), '\n');

    // Empty text still has the height of one line.
    Size size = {0, face.LineHeight() * std::max(1, static_cast<int>(lines.size()))};
    for (const std::string& line : lines)
    {
        int width = 0;
        for (size_t i = 0; i < line.size(); i += cp949::CharSize(line, i))
            width += face.Advance(cp949::CodePoint(line, i));
        // Wrapped text asks for no width of its own, so the width has to come from `w` or from the
        // room. The height counts only the line breaks in the text.
        size.width = std::max(size.width, node.Has("wrap") ? 0 : width);
    }
    return size;
}

// The two ends of a box along one axis: held by one edge, stretched between both, or centred.
std::pair<int, int> Pin(const Node& node, const char* nearEdge, const char* farEdge, int size, bool sized,
                        int from, int to)
{
    // In a room from 0 to 100 with size 20, a near edge of 10 gives 10 to 30 and a far edge of 10
    // gives 70 to 90. Both give 10 to 90, or 40 to 60 if the size was asked for. Neither gives the
    // whole room, or the middle of it if sized.
    const bool hasNear = node.Has(nearEdge);
    const bool hasFar = node.Has(farEdge);
    from += node.Int(nearEdge, 0);
    to -= node.Int(farEdge, 0);
    if (hasNear == hasFar && !sized)
        return {from, to};
    const int start = hasNear == hasFar ? from + (to - from - size) / 2 : hasNear ? from : to - size;
    return {start, start + size};
}
}  // namespace

LayoutBox::LayoutBox(const Node& source) : node(source)
{
    // The keyword goes before the option. The names in the list must keep the order of the values
    // in Flow, as the index is cast.
    m_flow = node.keyword == "row"      ? Flow::Row
             : node.keyword == "column" ? Flow::Column
             : node.keyword == "grid"
                 ? Flow::Grid
                 : static_cast<Flow>(node.Choice("flow", {"stack", "row", "column", "grid"}));
    m_pinned =
        node.Has("fill") || node.Has("left") || node.Has("top") || node.Has("right") || node.Has("bottom");
    m_grows = node.Has("grow");
    m_gap = node.Int("gap", kDefaultGap);
    const std::vector<float> pad = node.Numbers("pad", 4);
    m_padding = {ToInt(pad[0]), ToInt(pad[1]), ToInt(pad[2]), ToInt(pad[3])};

    for (const Node& child : node.children)
    {
        // The child is complete, size included, once emplace_back returns. Indices are kept
        // because the vector may move its elements as it grows.
        if (!children.emplace_back(child).m_pinned)
            m_flowing.push_back(children.size() - 1);
    }

    const Size contents = MeasureContents();
    // `w` and `h` stand for the outer size, so the padding is not added to them.
    size = {node.Int("w", contents.width + m_padding.left + m_padding.right),
            node.Int("h", contents.height + m_padding.top + m_padding.bottom)};
}

Size LayoutBox::GridCell() const
{
    Size cell;
    for (const size_t i : m_flowing)
        cell = {std::max(cell.width, children[i].size.width), std::max(cell.height, children[i].size.height)};
    return cell;
}

Size LayoutBox::MeasureContents() const
{
    if (node.keyword == "String" || node.keyword == "Edit")
        return MeasureText(node);

    const int count = static_cast<int>(m_flowing.size());
    const Size largest = GridCell();
    // Without this, no children would give a length of minus one gap.
    if (count == 0 || m_flow == Flow::Stack)
        return largest;
    if (m_flow == Flow::Grid)
    {
        const int columns = std::max(1, node.Int("columns", 1));
        // Rounds up: 5 children in 2 columns need 3 rows. In the next line the gap after the last
        // cell is taken off again.
        const int rows = (count + columns - 1) / columns;
        return {columns * (largest.width + m_gap) - m_gap, rows * (largest.height + m_gap) - m_gap};
    }

    int length = (count - 1) * m_gap;
    for (const size_t i : m_flowing)
        length += m_flow == Flow::Row ? children[i].size.width : children[i].size.height;
    return m_flow == Flow::Row ? Size{length, largest.height} : Size{largest.width, length};
}

Rect LayoutBox::PinnedIn(const Rect& room) const
{
    // An explicit `w` or `h` keeps a box from being stretched along that axis.
    const auto across = Pin(node, "left", "right", size.width, node.Has("w"), room.left, room.right);
    const auto down = Pin(node, "top", "bottom", size.height, node.Has("h"), room.top, room.bottom);
    return {across.first, down.first, across.second, down.second};
}

void LayoutBox::Arrange(const Rect& room)
{
    rect = room;
    const Rect inner = {rect.left + m_padding.left, rect.top + m_padding.top, rect.right - m_padding.right,
                        rect.bottom - m_padding.bottom};
    const Size needed = MeasureContents();
    // Pinned children are not part of the sum and may reach out of the box without an error.
    if (!node.Has("overflow") && (needed.width > inner.Width() || needed.height > inner.Height()))
    {
        node.Fail(fmt::format("its contents need {} x {} pixels but have {} x {}", needed.width,
                              needed.height, inner.Width(), inner.Height()));
    }

    for (LayoutBox& child : children)
    {
        // Pinned children measure from the outer edge and ignore the padding; those of a stack lie
        // inside it, over each other.
        if (child.m_pinned || m_flow == Flow::Stack)
            child.Arrange(child.PinnedIn(child.m_pinned ? rect : inner));
    }
    if (m_flow == Flow::Grid)
        ArrangeGrid(inner);
    else if (m_flow != Flow::Stack)
        ArrangeLine(inner);
}

void LayoutBox::ArrangeLine(const Rect& inner)
{
    const bool isRow = m_flow == Flow::Row;
    const Size needed = MeasureContents();
    // Contents larger than the room, which `overflow` allows, leave nothing to share out rather
    // than a negative amount.
    int spare = std::max(0, isRow ? inner.Width() - needed.width : inner.Height() - needed.height);
    auto growing =
        std::count_if(m_flowing.begin(), m_flowing.end(), [this](size_t i) { return children[i].m_grows; });

    const int halves = node.Choice("pack", {"start", "center", "end"});
    // The choice counts halves of the spare room: none, one or two. Growing children use up the
    // spare room, so `pack` then has no effect.
    int position = (isRow ? inner.left : inner.top) + (growing > 0 ? 0 : spare * halves / 2);
    for (const size_t i : m_flowing)
    {
        LayoutBox& child = children[i];
        // Divides what is left among the growing children still to come, so no pixel is lost: 10
        // spare pixels among three become 3, 3 and 4.
        const int extra = child.m_grows ? spare / static_cast<int>(growing--) : 0;
        spare -= extra;

        // This settles the place across the line; both ends along the line are then overwritten.
        Rect place = child.PinnedIn(inner);
        (isRow ? place.left : place.top) = position;
        position += (isRow ? child.size.width : child.size.height) + extra;
        (isRow ? place.right : place.bottom) = position;
        position += m_gap;
        child.Arrange(place);
    }
}

void LayoutBox::ArrangeGrid(const Rect& inner)
{
    const int columns = std::max(1, node.Int("columns", 1));
    // The columns share the width of the room, whatever the children measure: 100 pixels, 3
    // columns and a gap of 4 give cells of 30, with 2 pixels left at the right. The height is that
    // of the tallest child.
    const Size cell = {(inner.Width() + m_gap) / columns - m_gap, GridCell().height};
    int n = 0;
    for (const size_t i : m_flowing)
    {
        // Fills row by row. With 3 columns, n = 4 lands in column 1 of row 1, counted from 0.
        const Point offset = {n % columns * (cell.width + m_gap), n / columns * (cell.height + m_gap)};
        children[i].Arrange(children[i].PinnedIn(Rect::At(inner.TopLeft() + offset, cell)));
        ++n;
    }
}
