#pragma once

#include "windows/items/AgreedItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemWndBase.h"

struct ItemTableRow;

// A window with cells for items of the bag. The player drops them there or sends them by a right press in the
// bag, and takes them out by a right press on them. Hiding the window gives everything back.
//
//     int CUIExample::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
//     {
//         const bool fits = !Cell(0).Icon() && (!area || area == m_area) && icon.GetItemKind() == kStone;
//         return fits ? 0 : kNoCell;
//     }
//     bool CUIExample::Put(const CUIItemIcon& icon, int cell)
//     {
//         return Cell(cell).Put(*m_area, icon.item, PlacedItem::Hold::Units);
//     }
class ItemPlacingWnd : public CUIItemWndBase
{
public:
    explicit ItemPlacingWnd(size_t cellCount) : m_cells(cellCount) {}

    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void SetCellsEnabled(bool enabled) override;
    void TakeItem(const CUIItemIcon& icon) override;

    // The request that is out, if any, will get no reply any more.
    virtual void ForgetRequest() {}

protected:
    static constexpr int kNoCell = -1;
    static constexpr int kKeepPicked = -2;

    // kNoCell, after saying why, for an item that is not wanted, which then goes back to the bag; kKeepPicked
    // leaves it on the pointer. `area` is what it was dropped on, or null.
    virtual int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) = 0;
    // False leaves the item with the player.
    virtual bool Put(const CUIItemIcon& icon, int cell) = 0;
    // The player has taken an item out, or the window is being hidden.
    virtual void OnTakenOut() {}
    // Nothing can be put in or taken out meanwhile.
    virtual bool IsBusy() const { return false; }
    // Whether it takes what was picked up there.
    virtual bool TakesPick(PickMode mode) const { return mode == PickMode::Bag; }
    // Where a dragged item is drawn small.
    virtual bool HasSmallCellAt(Point) const { return false; }
    // For areas that a layout may make of plain controls, which tell of no press.
    virtual CJ8UIBase* AreaAt(Point) const { return nullptr; }
    template <class Areas>
    static CJ8UIBase* FindAreaAt(const Areas& areas, Point point)
    {
        for (CJ8UIBase* area : areas)
            if (area->IsShown() && area->IsIn(point))
                return area;
        return nullptr;
    }

    PlacedItem& Cell(int index) { return m_cells.at(static_cast<size_t>(index)); }
    // Null for an empty cell.
    const ItemInstance* ItemIn(int cell) const;
    const ItemTableRow* RowIn(int cell) const;
    // As a request names it: 0 for an empty cell.
    uint16_t SlotIn(int cell) const;
    void GiveAllBack();

    std::vector<PlacedItem> m_cells;

private:
    bool Drop(const CJ8UIBase& area);
    bool TakeOutAt(Point point);
};
