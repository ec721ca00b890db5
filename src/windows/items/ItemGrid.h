#pragma once

#include "base/Geometry.h"
#include "world/items/ItemSlots.h"

#include <optional>

class CJ8UIBase;
class CUIItemIcon;

// Rows of square cells over an area of a window, showing a range of slots. It owns no icons: it places
// them, finds the slot under the pointer and highlights it.
//
//     m_grid.Bind(*bind.Area("Area_Inven"));
//     for (const int slot : slots)
//         m_grid.Place(IconOf(slot), slot);
//     if (const std::optional<int> slot = m_grid.SlotAt(pointer))
//         DropOn(*slot);
class ItemGrid
{
public:
    static constexpr int kCellSize = 38;

    struct Shape
    {
        int columns;
        int rows;
        int cellSize = kCellSize;
        bool lastColumnFillsArea = false;  // else there is no cell to the right of it
    };

    ItemGrid(Shape shape, int firstSlot) : m_shape(shape), m_firstSlot(firstSlot) {}

    // The area's top left corner is that of the first cell.
    void Bind(CJ8UIBase& area) { m_area = &area; }
    bool IsArea(const CJ8UIBase* control) const { return control == m_area; }
    bool IsIn(Point point) const;

    // Turns to another page. Its icons still have to be placed.
    void ShowFrom(int firstSlot);
    SlotRange ShownSlots() const { return {m_firstSlot, m_firstSlot + m_shape.columns * m_shape.rows - 1}; }
    // Nothing outside the cells, even where the area reaches further.
    std::optional<int> SlotAt(Point point) const;
    // Of a shown slot.
    Point PosOf(int slot) const;

    // Puts an icon into the cell of its slot, or hides it when that is on another page. Null is ignored.
    void Place(CUIItemIcon* icon, int slot) const;

    void SetHighlight(std::optional<int> slot) { m_highlight = slot; }
    // Highlights the player's slot under the pointer, if the picked-up item may be put there.
    void HighlightFreeSlot();
    // Draws only while an item is picked up.
    void RenderHighlight() const;

private:
    Shape m_shape;
    int m_firstSlot;
    CJ8UIBase* m_area = nullptr;
    std::optional<int> m_highlight;
};
