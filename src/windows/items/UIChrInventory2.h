#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/SavedPeriods.h"
#include "windows/items/UIItemWndBase.h"

class CJ8UIButton;
enum class KeypadMode;

// The second inventory: four pages of the player's item slots, and a balance of its own.
class CUIChrInventory2 : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kPageShape{.columns = 6, .rows = 10};

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    bool Refuses(Point point) const override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // Does nothing while the window is hidden.
    void RefreshSlots();
    void ShowPage(int page);
    // Moves a bag item onto a stack of the shown page, or else into its first empty cell.
    void ReceiveFromBag(const CUIItemIcon& icon);

    // The last item has come.
    void OnSorted();

private:
    void OpenMoneyWindow(KeypadMode mode);
    void Sort();
    void PickUpFromSlot(CUIItemIcon* icon);
    void DropPickedItem();
    // True when the server has been asked.
    bool DropOnSlot(const ItemInstance& item);
    bool MayStore(const ItemInstance& item, const ItemTableRow& row) const;
    // Tells the player when it is not.
    bool IsUsable(int slot) const;
    void StoreOnShownPage(const ItemInstance& item);

    ItemGrid m_grid{kPageShape, item_slot::kSecondInventory.first};
    std::array<CJ8UIButton*, 4> m_tabs{};
    CJ8UIString* m_moneyText = nullptr;
    int m_page = 0;
    Pending m_sorting;
    SavedPeriods m_savedPeriods;
    bool m_open = false;
    // Whoever stores one item after the other does not wait for the answers: the next goes behind the last.
    Pending m_storing{1};
    int m_lastStored = 0;
    std::optional<int64_t> m_moneyShown;
};
