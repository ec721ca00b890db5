#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

struct CashGoodsRow;
struct ItemTableRow;

struct CashGoods
{
    // Whether there is a stock to ask for, however little is left of it.
    bool IsLimited() const;
    // Today as yyyymmdd.
    bool IsOnSale(uint32_t today) const;

    const CashGoodsRow* row;
    const ItemTableRow* item;
    uint32_t stock;
};

// What the cash shop's tabs offer: two with picks in an order of their own, and one for each range of ids.
class CashGoodsLists
{
public:
    static constexpr int kTabCount = 9;

    // Once; what is built stays where it is.
    void Build(uint32_t today);
    bool IsBuilt() const { return !m_goods.empty(); }

    std::span<CashGoods* const> Tab(int tab) const { return m_tabs[static_cast<size_t>(tab)]; }
    // Goods whose sale is over leave the tab for good.
    void DropExpired(int tab, uint32_t today);
    void SetStock(int32_t itemId, int count);

private:
    std::vector<CashGoods> m_goods;
    std::array<std::vector<CashGoods*>, kTabCount> m_tabs;
};
