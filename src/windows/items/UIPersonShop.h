#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

#include <map>

class CJ8UIButton;
class CJ8UIEdit;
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
    void Clear();

    // ---- The player's own stall

    // Asks the server for a stall where the player stands.
    static void AskForStall();
    // With all the cells, or with half of them.
    void OpenOwn(bool premium);
    // The keypad's answer for the item that was put in last.
    void SetPrice(int cell, int64_t price);
    void TakeBack(int cell);
    // Takes what was sold off the bag, also when the stall has been closed meanwhile. Gives the item's id, or
    // 0.
    int32_t OnSold(int cell);
    void CloseIfEmpty();

    // ---- Another player's

    // False while the answer to an earlier visit is awaited.
    bool Visit(int keeperSid, const std::string& title);
    void VisitPlayer(int sid);
    void EndVisitRequest() { m_visit.End(); }
    // The goods have their cell in toSlot.
    void ShowGoods(const std::vector<ItemInstance>& goods);
    void Buy(ItemInstance item, int bagSlot);
    // Puts what was bought into the bag.
    void OnBought(int cell, int bagSlot);
    void LeaveShop();
    void ShowAllCells();

private:
    struct Controls
    {
        CJ8UIBase* area = nullptr;
        CJ8UIString* name = nullptr;
        CJ8UIString* count = nullptr;
        CJ8UIString* price = nullptr;
        CJ8UIString* percent = nullptr;
        CJ8UIBase* noPercent = nullptr;
        std::array<CJ8UIString*, 2> labels{};
    };

    // What a cell's texts say at present.
    struct Shown
    {
        ItemInstance item;
        int64_t price = 0;

        bool operator==(const Shown&) const = default;
    };

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    void OnTakenOut() override;
    bool IsBusy() const override { return m_visiting || m_selling || m_unpriced; }
    bool HasSmallCellAt(Point point) const override { return CellAt(point).has_value(); }

    std::optional<int> CellAt(Point point) const;
    int CountUsedCells() const;
    int CountUsableCells() const { return static_cast<int>(m_premium ? kCellCount : kCellCount / 2); }
    void ShowCells();
    void ShowCell(size_t cell);
    void LayOut();
    void StartSelling();
    bool MayStartHere() const;
    void StopSelling();

    std::array<Controls, kCellCount> m_controls;
    std::array<Shown, kCellCount> m_shown;
    std::array<int64_t, kCellCount> m_prices{};
    std::array<CJ8UIBase*, 4> m_frame{};
    std::array<CJ8UIBase*, 34> m_premiumFrame{};
    CJ8UIButton* m_start = nullptr;
    CJ8UIButton* m_stop = nullptr;
    CJ8UIButton* m_close = nullptr;
    CJ8UIBase* m_titleLabel = nullptr;
    CJ8UIEdit* m_title = nullptr;

    bool m_premium = false;
    bool m_visiting = false;
    bool m_selling = false;
    std::optional<int> m_unpriced;         // the cell that the keypad is open for
    std::map<int, ItemInstance> m_onSale;  // by cell, and kept for a sale that is told late

    Pending m_visit{5};
    std::optional<float> m_visitedSince;
    std::map<int, ItemInstance> m_wanted;  // by cell: asked for, and not in the bag yet
};
