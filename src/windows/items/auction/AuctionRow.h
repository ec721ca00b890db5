#pragma once

#include "windows/items/UIItemIcon.h"
#include "windows/items/auction/AuctionEntry.h"

#include <array>

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;

// A row of the auction house's list. It remembers which entry it shows, as the list may change at any time.
class AuctionRow
{
public:
    void Bind(const ChildBinder& window, const std::string& id, const std::function<void()>& onAction);

    // The entry's item must have a row in the item table.
    void Show(const AuctionEntry& entry);
    void ShowEmpty();
    void Hide();
    void SetUsable(bool usable);

    CJ8UIBase& Control() const { return *m_row; }
    int32_t GetEntryId() const { return m_entryId; }

private:
    // The cells, by their numbers in the layout.
    enum Cell
    {
        Name,
        Seller,
        Count,
        TimeLeft,
        Price,
        PiecePrice,
        Outcome,
        Period,
    };
    static constexpr size_t kCellCount = 8;

    void Clear();
    void Write(Cell cell, const std::string& text, Color colour = kWhite);
    void WriteMoney(Cell cell, int64_t amount, std::string_view label = "");
    void ShowOffer(const AuctionEntry& entry, const ItemTableRow& row);

    CJ8UIBase* m_row = nullptr;
    CJ8UIBase* m_iconPlace = nullptr;
    CJ8UIButton* m_action = nullptr;
    std::array<CJ8UIString*, kCellCount> m_cells{};
    UIPtr<CUIItemIcon> m_icon;
    int32_t m_entryId = 0;
};
