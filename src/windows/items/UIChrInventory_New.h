#pragma once

#include "base/TimePoint.h"
#include "data/BoxStyle.h"
#include "ui/Pending.h"
#include "ui/WindowId.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/UIItemWndBase.h"

#include <map>
#include <span>

class CJ8UIButton;
class CJ8UIImage;
enum class ItemSub : uint8_t;

// The item requests that wait for their reply.
struct PendingItemRequests
{
    Pending move;
    Pending swap;
    Pending merge;
    Pending buy;
    Pending sell;
    Pending use;

    bool Any() const { return move || swap || merge || buy || sell || use; }
};

// The bag: two tabs of item cells, the quick strip and the money. The icons are the player's; the window
// places them and turns what is done to them into requests. Nothing changes until the server replies.
class CUIChrInventory_New : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kTabShape{.columns = 7, .rows = 8, .lastColumnFillsArea = true};
    static constexpr ItemGrid::Shape kQuickStripShape{.columns = 7, .rows = 2, .lastColumnFillsArea = true};

    CUIChrInventory_New() : CUIItemWndBase(WindowId::Inventory) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;
    void OnScreenResized() override;

    // Does nothing while the window is hidden.
    void RefreshSlots();
    void SetWasteBasketButtons(bool filled);
    void OnSecondTabState(ByteReader& in);
    bool IsSecondTabSlotUsable(int slot) const;
    bool IsOnClosedTab(int slot) const;
    // Puts a window to the left of the bag.
    void Dock(CJ8UIBase& window);
    // At the middle of the screen's right edge, or higher where it would cover the buttons at the bottom.
    void PlaceAtEdge();

    // ---- Queries (UIChrInventory_NewQueries.cpp). A slot that is not found is item_slot::kNone.

    int CountEmptySlots() const;
    int FindEmptyQuickSlot() const;
    int FindSlotOfItem(int32_t itemId, int first, int last) const;
    int CountItemById(int32_t itemId, bool evenDisabledTab) const;
    // Sub-kind 0 stands for any.
    int CountItemsOfKind(int kind, int subKind = 0) const;
    // The equipment counts too.
    bool IsItemKindInBag(int kind) const;
    bool HasDisabledBagItem() const;
    // The first; null without one.
    const ItemInstance* FindBagItemByKind(int kind) const;
    // The icon, when it is in the bag or worn and its state lets it be used.
    CUIItemIcon* FindOwnIcon(CJ8UIBase* control) const;
    // Tells the player which premium items run.
    void ScanActiveItems();

    // ---- Requests and questions (UIChrInventory_NewRequests.cpp). True when a request went out.

    // From the item's slot to its toSlot.
    bool RequestMove(const ItemInstance& item, bool merge = false);
    bool RequestSwap(const ItemSwap& swap);
    // One at a time: `reply` tells whether the answer to another is awaited.
    static bool SendOnce(Pending& reply, ItemSub request, const ItemInstance& item);
    bool SendUse(const ItemInstance& item);
    void ConfirmBuy(const ItemInstance& item);
    bool IsInDestroyMode() const { return m_destroyMode; }
    void LeaveDestroyMode() { m_destroyMode = false; }
    // For a click into the world with an item picked up.
    void ConfirmThrowAway();

    // ---- Picking up and dropping (UIChrInventory_NewDrop.cpp)

    // Asks to move the item into the first empty slot.
    bool ReturnToBag(const CUIItemIcon& icon);

    // ---- Using (UIChrInventory_NewUse.cpp)

    bool OnRightPress(CUIItemIcon& icon);
    // The two things that a right press with Shift may do.
    bool OpenBottleWindow(CUIItemIcon& icon);
    bool OpenSocketWindow(CUIItemIcon& icon);
    // False when no shop is open.
    bool ConfirmSell(const CUIItemIcon& icon);
    // False when the waste basket is not open.
    bool ConfirmDiscard(const CUIItemIcon& icon);
    // Takes the first such item out of the quick strip.
    bool UseFirstItemOfKind(int kind);
    void OnQuickItemLock(uint16_t dropId, uint16_t slot, bool unlocked);

    // ---- Cool-downs (UIChrInventory_NewDelays.cpp)

    void StartSharedDelay(float seconds);
    // Carry the running cool-downs and periods over a sort, which makes new icons.
    void SaveTimedItems();
    void RestoreTimedItems();

    PendingItemRequests pending;
    Pending sortPending;  // until the last item of the sorted bag has come: the bag is "loading"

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
    void OpenPersonShop();
    void Sort();
    void OpenCube();
    void ToggleWasteBasket();
    // A click during an appraisal only cancels that.
    static bool InterruptsAppraisal();

    bool MaySwap(const ItemSwap& swap) const;
    // The first empty slot of the bag. Tells the player when the bag is full.
    std::optional<int> RequireEmptySlot() const;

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
    Drop DropFromItemWindow(const ItemInstance& item, int slotToShow);
    Drop DropFromBottle(const ItemInstance& item);
    void DropJewel(const ItemInstance& item);
    void SplitDrop(int target);

    void RestorePeriods();
    void ActivateItem(CUIItemIcon& icon);
    bool OfferToOpenWindows(CUIItemIcon& icon, const ItemTableRow& row);
    void SendBackToBag(const CUIItemIcon& icon);
    void AskToLeaveQuickStrip(const CUIItemIcon& icon);

    ItemGrid m_tab{kTabShape, item_slot::kFirstTab.first};
    ItemGrid m_quickStrip{kQuickStripShape, item_slot::kQuickStrip.first};
    std::array<CJ8UIButton*, kButtonCount> m_buttons{};
    std::array<CJ8UIIcon*, 2> m_tabAreas{};
    std::array<CJ8UIBase*, 2> m_tabImages{};
    CJ8UIImage* m_background = nullptr;
    CJ8UIString* m_money = nullptr;
    CJ8UIString* m_secondTabState = nullptr;

    int m_shownTab = 0;
    bool m_destroyMode = false;  // the next press on an item asks whether to destroy it
    std::optional<int64_t> m_moneyShown;
    std::optional<TimePoint> m_firstUseTime;
    std::vector<SavedDelay> m_savedDelays;
    std::multimap<int32_t, int32_t> m_savedPeriods;  // what was left, by the item's id
};
