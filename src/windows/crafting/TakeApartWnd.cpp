/*
 * Sorts items into the cells of a window that takes things apart, and shows what came out.
 * FindCell picks the main or the tool cell, Put fills it, and ShowResults lays the results into
 * the cells behind them. As long as one of those is filled, FindCell takes nothing new.
 */
#include "windows/crafting/TakeApartWnd.h"

#include "data/CommonMessages.h"
#include "data/rows/ItemRows.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"

bool TakeApartWnd::HasResults() const
{
    return std::any_of(m_cells.begin() + kFirstResult, m_cells.end(), std::mem_fn(&PlacedItem::Icon));
}

bool TakeApartWnd::CheckNoResults() const
{
    return !HasResults() || Refuse(m_resultsMessage);
}

bool TakeApartWnd::HasRoomForResults()
{
    return CountEmptyBagSlots() >= static_cast<int>(kResultCount);
}

int TakeApartWnd::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    if (!CheckNoResults() || !RequireUnlocked(icon.item))
        return kNoCell;
    if (icon.GetRow())
    {
        // Without an area each free cell will do, otherwise only the one that the area belongs to.
        const auto isFree = [&](int cell) {
            return !ItemIn(cell) && (!area || area == m_areas[static_cast<size_t>(cell)]);
        };
        if (isFree(kMain) && IsFitting(*icon.GetRow()))
            return kMain;
        if (isFree(kTool) && icon.GetItemKind() == item_kind::kExtractionTool)
            return kTool;
    }
    return kNoCell;
}

bool TakeApartWnd::Put(const CUIItemIcon& icon, int cell)
{
    if (!PutInCell(icon, cell))
        return false;
    if (cell == kMain && IsItemPicked())
        PlayOwnItemSound(icon.item.itemId);
    return true;
}

void TakeApartWnd::ShowResults(const Results& results)
{
    for (int i = 0; i < std::ssize(results); ++i)
    {
        const ItemInstance& item = results[static_cast<size_t>(i)];
        // Result 0 goes to cell 2 and result 3 to cell 5. One that cannot be placed is reported,
        // and the rest still follow.
        const CJ8UIBase& area = *m_areas[static_cast<size_t>(kFirstResult + i)];
        if (item.itemId != 0 && !Cell(kFirstResult + i).Put(area, item, PlacedItem::Hold::Hidden))
            Refuse(kMessageNotInBag);
    }
}
