#pragma once

#include "windows/items/ItemGrid.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemWndBase.h"

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;

// The trade between two players. Each offers items and money and locks its side. The server accepts every
// step, asks both once more when both sides are locked, and then exchanges what lies here. What the player
// offers is held back in the bag from the request on, until the trade is over or the item has been taken out
// again.
class CUIItemExchange : public CUIItemWndBase
{
public:
    static constexpr ItemGrid::Shape kSideShape{.columns = 6, .rows = 4};
    static constexpr size_t kCellCount = 24;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void TakeItem(const CUIItemIcon& icon) override;

    // From the opening until the server has ended the trade, even while the window is hidden.
    bool IsTrading() const { return m_trading; }
    void EnableMoneyButton();

    // ---- The server's replies. The SID tells whose side it is.

    void AddItem(int sid, const ItemInstance& item, size_t cell);
    void RefuseOffer(int sid, const ItemInstance& item);
    void RemoveItem(int sid, size_t cell);
    void SetMoney(int sid, int64_t amount);
    void SetLock(int sid, bool locked);
    void AskConfirm();
    // The player's side has gone to the partner.
    void DeleteTradedItems();
    void EndTrade();

private:
    struct Side
    {
        ItemGrid grid{kSideShape, 0};
        CJ8UIBase* area = nullptr;
        CJ8UIBase* overlay = nullptr;  // shown while it is locked
        CJ8UIString* name = nullptr;
        CJ8UIString* money = nullptr;
    };

    static void BindSide(const ChildBinder& bind, Side& side, std::string_view who);
    Side& SideOf(int sid);
    bool HoldBack(const ItemInstance& item, size_t cell, bool accepted);
    static bool IsAccepted(const PlacedItem& cell);
    std::optional<size_t> FindEmptyCell() const;
    void DropPickedItem();
    void Offer(const ItemInstance& item, size_t cell);
    void TakeOutAt(Point point) const;
    void RequestLock(bool lock) const;
    void TakeBackLock() const;
    void OpenMoneyEntry();
    void Clear();
    void UpdateNames();

    Side m_own;
    Side m_partner;
    std::array<PlacedItem, kCellCount> m_ownItems;
    std::array<UIPtr<CUIItemIcon>, kCellCount> m_partnerItems;
    CJ8UIButton* m_lockButton = nullptr;
    CJ8UIButton* m_unlockButton = nullptr;
    CJ8UIButton* m_moneyButton = nullptr;
    bool m_trading = false;
};
