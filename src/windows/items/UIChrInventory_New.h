#pragma once

#include "base/TimePoint.h"
#include "data/BoxStyle.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/SavedPeriods.h"
#include "windows/items/UIItemWndBase.h"

class CJ8UIButton;
class CJ8UIImage;

// The bag: two tabs of item cells, the quick strip and the money. The icons are the player's; the window
// places them and turns what is done to them into requests. Nothing changes until the server replies.
class CUIChrInventory_New : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kTabShape{.columns = 7, .rows = 8, .lastColumnFillsArea = true};
    static constexpr ItemGrid::Shape kQuickStripShape{.columns = 7, .rows = 2, .lastColumnFillsArea = true};

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    bool Refuses(Point point) const override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;
    void OnScreenResized() override;

    // Does nothing while the window is hidden.
    void RefreshSlots();
    void SetWasteBasketButtons(bool filled);
    // `until` says when it closes.
    void ShowSecondTabState(const std::string& until);
    // Puts a window to the left of the bag, or to the right if there is room only there. `height` is one of
    // the vertical ui_side bits, or 0.
    void Dock(CJ8UIBase& window, uint32_t height = ui_side::kCentreY);
    // At the middle of the screen's right edge, or higher where it would cover the buttons at the bottom.
    void PlaceAtEdge();

    bool IsInDestroyMode() const { return m_destroyMode; }
    void LeaveDestroyMode() { m_destroyMode = false; }
    // For a click into the world with an item picked up.
    void ConfirmThrowAway();

    // ---- Using (UIChrInventory_NewUse.cpp)

    bool OnRightPress(CUIItemIcon& icon);
    // The two things that a right press with Shift may do.
    bool OpenBottleWindow(CUIItemIcon& icon);
    bool OpenSocketWindow(CUIItemIcon& icon);
    // False when no shop is open.
    bool ConfirmSell(const CUIItemIcon& icon);
    // False when the waste basket is not open.
    bool ConfirmDiscard(const CUIItemIcon& icon);

    // ---- Cool-downs (UIChrInventory_NewDelays.cpp)

    void StartSharedDelay(float seconds);
    // Carry the running cool-downs and periods over a sort, which makes new icons.
    void SaveTimedItems();
    void RestoreTimedItems();

private:
    enum class Button
    {
        Close,
        CashShop,
        PersonShop,
        Sort,
        Cube,
        Destroy,
        EmptyBasket,
        FilledBasket,
        Lock,
    };
    static constexpr size_t kButtonCount = 9;

    // Whether the item stays on the pointer after a drop.
    enum class Drop
    {
        Done,
        Keep,
    };

    struct SavedDelay
    {
        int32_t itemId;
        float elapsed;
        TimePoint savedAt;
    };

    CJ8UIButton& GetButton(Button button) const { return *m_buttons[static_cast<size_t>(button)]; }
    void ShowTab(int tab);
    void UpdateTabBackground();
    void OnHover(const CJ8UIBase* sender);
    void OnButton(Button button);
    void RunButton(Button button);
    void Sort();
    void OpenCube();
    void ToggleWasteBasket();
    // A click during an appraisal only cancels that.
    static bool InterruptsAppraisal();

    void OnLeftPress(CUIItemIcon* icon);
    void OnPressWithEmptyHand(CUIItemIcon* icon);
    void DropAt(Point pointer);
    void DropOnQuickStrip(int target);
    void AskDestroy(const CUIItemIcon& icon);
    void PickUpFromSlot(CUIItemIcon& icon);
    bool MayDropOn(int target) const;
    void DropPickedItem(int target);
    Drop DropByMode(int target);
    Drop DropOwnItem(const ItemInstance& item);
    Drop DropOnOccupied(const ItemInstance& item);
    Drop DropFromBottle(const ItemInstance& item);
    void DropJewel(const ItemInstance& item);
    void SplitDrop(int target);

    void ActivateItem(CUIItemIcon& icon);
    bool OfferToOpenWindows(CUIItemIcon& icon, const ItemTableRow& row);

    ItemGrid m_tab{kTabShape, item_slot::kFirstTab.first};
    ItemGrid m_quickStrip{kQuickStripShape, item_slot::kQuickStrip.first};
    std::array<CJ8UIButton*, kButtonCount> m_buttons{};
    std::array<CJ8UIBase*, 2> m_tabAreas{};
    std::array<CJ8UIBase*, 2> m_tabImages{};
    CJ8UIImage* m_background = nullptr;
    CJ8UIString* m_money = nullptr;
    CJ8UIString* m_secondTabState = nullptr;

    int m_shownTab = 0;
    bool m_destroyMode = false;  // the next press on an item asks whether to destroy it
    std::optional<int64_t> m_moneyShown;
    std::vector<SavedDelay> m_savedDelays;
    SavedPeriods m_savedPeriods;
};
