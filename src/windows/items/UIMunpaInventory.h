#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/UIItemWndBase.h"

#include <set>

class CJ8UIButton;
enum class KeypadMode;

// The storehouse of the player's guild: four pages of items, and money. The server sends its contents when it
// opens, and they are forgotten when the window is hidden.
class CUIMunpaInventory : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kPageShape{.columns = 6, .rows = 10, .cellSize = 32};

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    bool Refuses(Point point) const override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // Does nothing while the window is hidden.
    void RefreshSlots();
    // Asks for the contents anew. An answer that finds the window closed does not open it again.
    void RequestContents();
    bool TakesContents();
    // Asks for an item of the storehouse to be put into the bag, at its toSlot.
    void TakeOut(const ItemInstance& item);

private:
    static constexpr int kPageCount = 4;

    void OpenMoneyWindow(KeypadMode mode);
    void ShowPage(int page);
    void PickUpFromSlot(const CJ8UIBase* icon);
    void DropPickedItem();
    // The one under the dragged icon.
    std::optional<int> PointedSlot() const;

    ItemGrid m_grid{kPageShape, 0};
    std::array<CJ8UIButton*, kPageCount> m_tabs{};
    CJ8UIString* m_moneyText = nullptr;
    int m_page = 0;
    std::set<int> m_takenOut;  // slots whose items the server has been asked for
    Pending m_contentsRequest;
    bool m_shown = false;
    std::optional<int64_t> m_moneyShown;
};
