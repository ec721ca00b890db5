/*
 * Builds the cash shop's tabs from the goods table and keeps the stock of each entry. Build fills
 * m_goods and then gives the tabs pointers into it, so a stock set by SetStock shows in whichever
 * tabs list the goods.
 */
#include "windows/items/CashGoods.h"

#include "data/TableMgr.h"

#include <algorithm>

namespace
{
constexpr int kLastGoods = 7999;
constexpr int kIdsPerTab = 1000;
constexpr int kNewGoodsTab = 0;
constexpr int kPicksTab = 1;
constexpr int kFirstRangeTab = 2;
}  // namespace

bool CashGoods::IsLimited() const
{
    return row->stockCount != 0;
}

bool CashGoods::IsOnSale(uint32_t today) const
{
    if (row->onSale == 0)
        return false;
    // No dates at all means no limit; otherwise the first and the last day both count.
    return (row->saleStart == 0 && row->saleEnd == 0) || (today >= row->saleStart && today <= row->saleEnd);
}

void CashGoodsLists::Build(uint32_t today)
{
    for (int id = 1; id <= kLastGoods; ++id)
    {
        const CashGoodsRow* row = std::as_const(g_pTableMgr->cashGoods).Find(id);
        if (const ItemTableRow* item = row ? ItemTable::Find(row->itemId) : nullptr)
            m_goods.push_back({row, item, row->stockCount});
    }

    // A separate pass, because adding to m_goods may move its elements and leave the tabs with
    // dangling pointers.
    for (CashGoods& goods : m_goods)
    {
        // Id 3250 gives 3 + 2 = tab 5. Ids from 7000 give 9, past the last tab, so they can appear
        // only among the picks.
        const auto range = static_cast<size_t>(goods.row->id / kIdsPerTab + kFirstRangeTab);
        if (range < m_tabs.size() && (goods.row->saleEnd == 0 || goods.IsOnSale(today)))
        {
            if (goods.row->tab0Key != 0)
                m_tabs[kNewGoodsTab].push_back(&goods);
            m_tabs[range].push_back(&goods);
        }
        if (goods.row->tab1Key != 0)
            m_tabs[kPicksTab].push_back(&goods);
    }
    // Goods with equal keys stay in order of id.
    std::ranges::stable_sort(m_tabs[kNewGoodsTab], {},
                             [](const CashGoods* goods) { return goods->row->tab0Key; });
    std::ranges::stable_sort(m_tabs[kPicksTab], {},
                             [](const CashGoods* goods) { return goods->row->tab1Key; });
}

void CashGoodsLists::DropExpired(int tab, uint32_t today)
{
    std::erase_if(m_tabs.at(static_cast<size_t>(tab)),
                  [today](const CashGoods* goods) { return !goods->IsOnSale(today); });
}

void CashGoodsLists::SetStock(int32_t itemId, int count)
{
    for (CashGoods& goods : m_goods)
        if (goods.row->itemId == itemId)
            goods.stock = static_cast<uint32_t>(std::max(count, 0));
}
