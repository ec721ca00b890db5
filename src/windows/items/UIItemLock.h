#pragma once

#include "windows/items/ItemGrid.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemWndBase.h"

class CUIItemPopup;

// Lists the player's locked items, of which some can be marked for release, and takes others that are to be
// locked. Nothing is sent before the password has been typed into the popup.
class CUIItemLock : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kShape{.columns = 7, .rows = 8, .lastColumnFillsArea = true};

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;
    void TakeItem(const CUIItemIcon& icon) override;

    bool IsPopupShown() const;
    bool HoldsSlot(int slot) const;
    // In the order in which the player has added them.
    std::vector<uint16_t> GetSlotsToLock() const;
    std::vector<uint16_t> GetSlotsToRelease() const;
    // The server has locked them.
    void OnLockReply();
    // The server has refused the password.
    void AskAgain();

private:
    static constexpr int kCellCount = kShape.columns * kShape.rows;

    struct Cell
    {
        // Whether the item was locked when the window was opened.
        bool IsLocked() const;

        PlacedItem placed;
        bool released = false;  // a locked item that is to be released
    };

    void Clear();
    void ListLockedItems();
    // Both are false for an occupied cell.
    bool Put(int cell, const ItemInstance& item, PlacedItem::Hold hold);
    bool Add(int cell, const ItemInstance& item);
    // Nothing for an item that cannot be listed, or when all cells are full.
    std::optional<int> FindFreeCell(const CUIItemIcon& icon) const;
    void AddEquippedItems();
    void DropPickedItem();

    Cell* FindCell(const CJ8UIBase* icon);
    static void SetReleased(Cell& cell, bool released);
    void ReleaseAll();
    void Confirm();

    ItemGrid m_grid{kShape, 0};
    std::array<Cell, kCellCount> m_cells;
    std::vector<int> m_added;  // cells, in order; some may have been emptied since
    CJ8UIBase* m_area = nullptr;
    CUIItemPopup* m_popup = nullptr;
};
