#pragma once

#include "ui/Pending.h"
#include "ui/Question.h"
#include "windows/items/ItemGrid.h"
#include "windows/items/UIItemWndBase.h"

#include <span>

class CJ8UIButton;
class CJ8UIImage;

// An NPC's shop: two tabs of goods from the tables, and one with what the player has sold, which the server
// keeps and which can be bought back. The player buys with a right press or by dragging goods into the bag,
// and sells by dropping an item here.
class CUIItemShop : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kTabShape{.columns = 6, .rows = 10};
    static constexpr SlotRange kGoods{0, 119};
    static constexpr SlotRange kBuyBack{120, 131};

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;
    void SetCellsEnabled(bool enabled) override;

    void OpenShop(int32_t shopId);
    bool IsOnBuyBackTab() const { return m_tab == kBuyBackTab; }
    void RefreshSlots();

    // Without a bag slot the goods go into the first empty one.
    void BuyItem(const CUIItemIcon& icon, std::optional<int> bagSlot = {});
    void AskBuyBack(const CUIItemIcon& icon, std::optional<int> bagSlot = {});
    // When the player has agreed. False when the request is held back.
    bool SendPurchase(const ItemInstance& goods, int count) const;
    static bool SendSale(const ItemInstance& item, int count);

    // The server's list; each item's slot counts from the tab's first cell.
    void OnBuyBackList(std::span<const ItemInstance> items);
    void OnBuyBackRemoved(int cell);

    // About a sale or a purchase: it closes with the shop.
    void Ask(int32_t messageId, const std::string& price, const ItemTableRow& goods,
             std::function<void()> onYes);

private:
    static constexpr int kBuyBackTab = 2;

    void ShowTab(int tab);
    void AskToBuy(const ItemInstance& goods, const ItemTableRow& row);
    void SetSlotItem(const ItemInstance& item);
    CUIItemIcon* FindShownIcon(const CJ8UIBase* control) const;
    void DropPickedItem() const;
    void SendBuyBack(const ItemInstance& item) const;
    // The page of the shop's table that has the goods; 0 for none.
    int32_t FindPageOfItem(int32_t itemId) const;

    UIPtr<CUIItemIcon>& IconAt(int slot) { return m_icons[static_cast<size_t>(slot)]; }

    ItemGrid m_grid{kTabShape, kGoods.first};
    std::array<UIPtr<CUIItemIcon>, kBuyBack.last + 1> m_icons;
    std::array<CJ8UIButton*, 3> m_tabs{};
    CJ8UIImage* m_background = nullptr;
    CJ8UIBase* m_warning = nullptr;
    int m_tab = 0;
    int32_t m_shopId = 0;
    int32_t m_npcId = 0;  // the row of whom the player buys from
    Pending m_buyBackRequest;
    bool m_buyBackKnown = false;  // the server sends every later change by itself
};
