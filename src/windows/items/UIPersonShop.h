#pragma once

#include "base/TimePoint.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

#include <map>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIImage;
class CJ8UIString;

// A stall: the player's own, filled from the bag and closed to changes while it sells; or that of another
// player, out of which goods are dragged into the bag to buy them.
class CUIPersonShop : public ItemPlacingWnd
{
public:
    static constexpr size_t kCellCount = 12;

    CUIPersonShop();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;
    void TakeItem(const CUIItemIcon& icon) override;

    bool IsVisitorView() const { return m_visiting; }
    void ClearAll();

    // ---- The player's own stall

    // Asks the server for a stall where the player stands, or says that there is no room. False when it may
    // not have one at all, and while it keeps one already.
    static bool AskForStall();
    // With all the cells, or with half of them.
    void OpenOwn(bool premium);
    bool IsSelling() const { return m_bSelling; }
    // The keypad's answer for the item that was put in last.
    void SetCellPrice(int cell, int64_t price);
    void RemoveCell(int cell);
    // Takes what was sold off the bag, also when the stall has been closed meanwhile. Gives the item's id, or
    // 0.
    int32_t OnSold(int cell);
    void CloseIfEmpty();

    // ---- Another player's

    // False while the answer to an earlier visit is awaited.
    bool Visit(int keeperSid, const std::string& title);
    void VisitPlayer(int sid);
    void EndVisitRequest() { m_visitPending.End(); }
    // The goods have their cell in toSlot.
    void ShowGoods(const std::vector<ItemInstance>& goods);
    void Buy(const ItemInstance& item, int bagSlot);
    // Puts what was bought into the bag.
    void OnBought(int cell, int bagSlot);
    void LeaveShop();
    // The server has ended the visit, so nobody asks it to.
    void OnLeft();
    void ShowAllCells();

private:
    using CellTexts = std::array<CJ8UIString*, kCellCount>;

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    void OnTakenOut() override;
    bool IsBusy() const override { return m_visiting || m_bSelling; }
    bool HasSmallCellAt(Point point) const override { return CellAt(point).has_value(); }

    std::optional<int> CellAt(Point point) const;
    int CountCells() const;
    int CountUsableCells() const { return static_cast<int>(m_bPremium ? kCellCount : kCellCount / 2); }
    void ShowCells();
    void UpdateCell(size_t cell);
    void Layout();
    void ShowGood(size_t cell, const ItemInstance& item);
    void StartSelling();
    bool MayStartHere() const;
    void StopSelling();

    std::array<CJ8UIIcon*, kCellCount> m_apArea{};
    std::array<CJ8UIImage*, kCellCount> m_apBrakImage{};  // in place of a percentage
    CellTexts m_apNameText{};
    CellTexts m_apPriceText{};
    CellTexts m_apCountText{};
    CellTexts m_apPercentText{};
    CellTexts m_apCountLabel{};
    CellTexts m_apPercentLabel{};
    std::array<ItemInstance, kCellCount> m_shown{};  // what the texts say at present
    std::array<int64_t, kCellCount> m_prices{};
    std::array<CJ8UIBase*, 4> m_apFrameNormal{};
    std::array<CJ8UIBase*, 34> m_apFramePremium{};
    CJ8UIButton* m_pBtnStart = nullptr;
    CJ8UIButton* m_pBtnStop = nullptr;
    CJ8UIButton* m_pBtnClose = nullptr;
    CJ8UIBase* m_pTitleLabel = nullptr;
    CJ8UIEdit* m_pEditTitle = nullptr;

    bool m_bPremium = false;
    bool m_visiting = false;
    bool m_bSelling = false;
    std::optional<int> m_unpriced;                // the cell that the keypad is open for
    std::array<PlacedItem, kCellCount> m_onSale;  // followed on, for a sale that is told late

    Pending m_visitPending;
    std::optional<TimePoint> m_openTime;
    std::map<int, ItemInstance> m_wanted;  // by cell: asked for, and not in the bag yet
};
