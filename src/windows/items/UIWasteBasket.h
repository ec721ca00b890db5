#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/UIItemWndBase.h"

// What the player has thrown away last. The server keeps it, and gives it back for a fee.
class CUIWasteBasket : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kShape{.columns = 6, .rows = 2};
    static constexpr int kCellCount = kShape.columns * kShape.rows;

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

    // Until they have come; the server sends every later change by itself.
    void RequestContents();
    // Into the bag's slot, or into its first free one for 0. Asks the player first.
    void ConfirmRestore(const CUIItemIcon* icon, int bagSlot);
    // Gives all icons their usual look.
    void ShowAll();

    // ---- For the replies. An item's slot is its cell; the cells behind the last item become empty.

    // False, and nothing changes, without items or with too many.
    bool SetContents(const std::vector<ItemInstance>& items);
    void DeleteCell(size_t cell);
    void DeleteAll();
    bool IsFilled() const;

private:
    void AskClear();
    void SendRestore(const ItemInstance& item, int bagSlot) const;
    void DropPickedItem();

    ItemGrid m_grid{kShape, 0};
    std::array<UIPtr<CUIItemIcon>, kCellCount> m_cells;
    Pending m_contentsRequest;
    bool m_contentsKnown = false;
};
