#pragma once

#include "windows/items/ItemGrid.h"
#include "windows/items/ItemPlacingWnd.h"

// A box that turns what is put into it into something else. The server opens and closes it. While it is open,
// the bag's items that cannot go in are dimmed.
class CUIItemCube : public ItemPlacingWnd
{
public:
    CUIItemCube();

    // The server has closed it.
    void OnClosed();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

protected:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    // What is not from the bag is refused with a message.
    bool TakesPick(PickMode) const override { return true; }
    bool HasSmallCellAt(Point) const override { return true; }

private:
    static constexpr ItemGrid::Shape kShape{.columns = 7, .rows = 4, .cellSize = 33};
    static constexpr size_t kCellCount = 28;

    static void DimUnusable(bool dim);
    static void AskToClose();
    void OnAccept();
    void SendRequest();

    ItemGrid m_grid{kShape, 0};
    CJ8UIBase* m_area = nullptr;
    bool m_isOpenAtServer = false;
};
