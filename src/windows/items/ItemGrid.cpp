/*
 * Converts between slot numbers and positions in a grid that shows one page of slots, and places
 * icons and the highlight by that. SlotAt and PosOf undo each other for shown slots. Bind has to
 * come first, since both work from the area's position.
 */
#include "windows/items/ItemGrid.h"

#include "engine/core/ScreenDraw.h"
#include "input/LocalInput.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemWndBase.h"

namespace
{
constexpr Color kHighlightColor = 0x22FFFFFF;
constexpr Size kHighlightSize{32, 32};
}  // namespace

bool ItemGrid::IsIn(Point point) const
{
    return m_area->IsIn(point);
}

void ItemGrid::ShowFrom(int firstSlot)
{
    m_firstSlot = firstSlot;
    // The highlight names a slot of the old page, for which PosOf would give a place outside the
    // cells.
    m_highlight.reset();
}

std::optional<int> ItemGrid::SlotAt(Point point) const
{
    if (!IsIn(point))
        return std::nullopt;

    const Point offset = point - m_area->GetPos();
    const int row = offset.y / m_shape.cellSize;
    int column = offset.x / m_shape.cellSize;
    // With five columns of 38, an offset of 195 gives column 5, which is pulled back to 4.
    if (m_shape.lastColumnFillsArea)
        column = std::min(column, m_shape.columns - 1);
    if (row >= m_shape.rows || column >= m_shape.columns)
        return std::nullopt;
    // With first slot 10 and five columns, row 1 and column 2 give 17. PosOf goes back from there:
    // 17 - 10 is 7, which is column 7 % 5 = 2 and row 7 / 5 = 1.
    return m_firstSlot + row * m_shape.columns + column;
}

Point ItemGrid::PosOf(int slot) const
{
    const int cell = slot - m_firstSlot;
    return m_area->GetPos() +
           Point{cell % m_shape.columns * m_shape.cellSize, cell / m_shape.columns * m_shape.cellSize};
}

void ItemGrid::Place(CUIItemIcon* icon, int slot) const
{
    if (!icon)
        return;

    const bool shown = ShownSlots().Holds(slot) && !PlacedItem::IsHidden(*icon);
    icon->SetSelected(false);
    if (shown)
        icon->SetPos(PosOf(slot));
    icon->SetDisabled(icon->IsDisabled());  // a window may have changed its alpha
    icon->SetEnabled(shown && !icon->IsDisabled());
    icon->SetVisible(shown);
}

void ItemGrid::HighlightFreeSlot()
{
    const std::optional<int> slot = SlotAt(g_pLocalInput->MousePos());
    m_highlight = slot && CanPutItem(*slot) ? slot : std::nullopt;
}

void ItemGrid::RenderHighlight() const
{
    if (m_highlight && CUIItemWndBase::IsItemPicked())
        DrawRectOutline(Rect::At(PosOf(*m_highlight), kHighlightSize), kHighlightColor);
}
