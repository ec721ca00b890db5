/*
 * Shows one auction entry as an icon, a set of text cells and a button. Bind has to come first,
 * since the other methods use the controls that it finds. Show empties the row, writes the name
 * and then goes by the entry's status: sold and unsold entries are finished within their case,
 * while the others go on to ShowOffer. The statuses share cells but place them differently, so
 * each path also moves the cells that it needs elsewhere.
 */
#include "windows/items/auction/AuctionRow.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "ui/ChildBinder.h"
#include "windows/items/ItemCell.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextPeriod = 296;
constexpr int32_t kTextDaysLeft = 427;
constexpr int32_t kTextBuy = 796;
constexpr int32_t kTextTakeBack = 861;
constexpr int32_t kTextEach = 863;
constexpr int32_t kTextSeller = 864;
constexpr int32_t kTextSold = 916;
constexpr int32_t kTextOver = 917;
constexpr int32_t kTextCollect = 918;
constexpr int32_t kTextUnsold = 1045;

constexpr Color kSoldColour = 0xFFFFFF00;
constexpr Color kUnsoldColour = 0xFFFF8040;

std::string FormatCount(const ItemInstance& item, const ItemTableRow& row)
{
    // Such an item shows how much of its charge is left instead of a number of pieces.
    const bool charged = row.equipPos == equip_pos::kCounter && row.kind != item_kind::kTeleportBook &&
                         item.state != ItemState::QuickLocked;
    // The product is formed in 64 bits, as 50'000'000 * 100 no longer fits in 32. With a base
    // value of 200, a first option of 50 shows 25%.
    if (IsCountedInPieces(row) && charged && row.baseValue > 0)
        return fmt::format("{}%", uint64_t{item.OptionU32(0)} * 100 / row.baseValue);
    return fmt::format("{} {}", IsCountedInPieces(row) ? item.count : 1, GetUIString(kTextPieces));
}

// What is left of an item that lasts for a time only.
std::string FormatPeriod(const ItemInstance& item, const ItemTableRow& row)
{
    // For an item with a period the count holds the time left, not a number of pieces.
    if (item.count == 0)
        return GetUIString(kTextOver);

    std::string text = GetUIString(kTextPeriod) + " : ";
    const auto add = [&text](uint32_t number, int32_t unit) {
        // Parts that are zero are left out, so one day and five minutes are shown without hours.
        if (number > 0)
            text += fmt::format("{} {} ", number, GetTableString(unit));
    };
    if (row.periodType == item_period::kMinutes)
    {
        add(item.count, time_unit::kMinutes);
        return text;
    }
    const DaysAndHours left(item.count);
    add(left.days, time_unit::kDays);
    add(left.hours, time_unit::kHours);
    add(left.minutes, time_unit::kMinutes);
    return text;
}

void PutAbove(CJ8UIBase& control, const CJ8UIBase& other)
{
    // The lower edge of the control meets the upper edge of the other: a height of 14 above a y of
    // 40 gives 26.
    control.SetPos(control.GetPos().x, other.GetPos().y - control.GetHeight());
}
}  // namespace

void AuctionRow::Bind(const ChildBinder& window, const std::string& id, const std::function<void()>& onAction)
{
    m_row = window.Control(id).Hide();
    // The ids below are looked up inside this row, so other rows can use the same ones.
    const ChildBinder bind = window.Within(*m_row);
    m_iconPlace = bind.Control("area_item").Hide();
    m_action = bind.Button("btn_decision").OnClick(onAction);
    m_cells = bind.Texts<kCellCount>("sz_%d");
}

void AuctionRow::Clear()
{
    m_icon.reset();
    // An empty or hidden row reports entry 0.
    m_entryId = 0;
    for (CJ8UIString* cell : m_cells)
    {
        cell->SetString("");
        cell->SetVisible(false);
    }
    m_action->SetVisible(false);
}

void AuctionRow::Hide()
{
    Clear();
    m_row->SetVisible(false);
}

void AuctionRow::ShowEmpty()
{
    Clear();
    m_row->SetVisible(true);
}

void AuctionRow::SetUsable(bool usable)
{
    m_action->SetUsable(usable);
}

void AuctionRow::Write(Cell cell, const std::string& text, Color colour)
{
    m_cells[cell]->SetString(text);
    m_cells[cell]->SetColor(colour);
    m_cells[cell]->SetVisible(true);
}

void AuctionRow::WriteMoney(Cell cell, int64_t amount, std::string_view label)
{
    Write(cell, std::string(label) + FormatMoney(amount));
    // This has to follow Write, which sets the cell to its default colour.
    SetMoneyColor(m_cells[cell], amount);
}

void AuctionRow::Show(const AuctionEntry& entry)
{
    const ItemTableRow& row = *ItemTable::Find(entry.item.itemId);
    // Each status writes only some of the cells, so whatever the last entry left must go first.
    ShowEmpty();
    m_entryId = entry.entryId;
    m_icon = ShowItemIn(*m_iconPlace, entry.item);
    UpdateAppraisalMark(*m_icon);

    const auto act = [this](int32_t text, Color colour) {
        m_action->SetText(GetUIString(text));
        m_action->SetTextColor(colour);
        m_action->SetVisible(true);
    };
    const auto putBesideCount = [this](Cell cell) {
        // Only the height changes; the cell keeps its own column.
        m_cells[cell]->SetPos(m_cells[cell]->GetPos().x, m_cells[Count]->GetPos().y);
    };

    Write(Name, entry.GetName(), GetGradeColour(row.nameGrade));
    if (entry.status == AuctionEntry::Status::Found)
    {
        Write(Seller, GetUIString(kTextSeller) + ": " + entry.sellerName);
        PutAbove(*m_cells[Name], *m_cells[Seller]);
    }
    else
        putBesideCount(Name);

    // Sold and Unsold return from here, as count, time left and piece price don't concern them.
    // The button stays hidden until act is called.
    switch (entry.status)
    {
    case AuctionEntry::Status::Sold:
        WriteMoney(Price, entry.price);
        putBesideCount(Price);
        Write(Outcome, GetUIString(kTextSold), kSoldColour);
        return act(kTextCollect, kSoldColour);
    case AuctionEntry::Status::Unsold:
        Write(Price, GetUIString(kTextUnsold), kUnsoldColour);
        PutAbove(*m_cells[Price], *m_cells[PiecePrice]);
        // There is no piece price to show here, so its cell holds the fee for the entry's price.
        WriteMoney(PiecePrice, AuctionFee(entry.price));
        Write(Outcome, GetUIString(kTextOver), kUnsoldColour);
        return act(kTextTakeBack, kUnsoldColour);
    case AuctionEntry::Status::OnSale: act(kTextCancel, kWhite); break;
    default: act(kTextBuy, kWhite);
    }
    ShowOffer(entry, row);
}

void AuctionRow::ShowOffer(const AuctionEntry& entry, const ItemTableRow& row)
{
    // At least 1, because the price is divided by it below. A price of 1000 for 3 pieces shows 333
    // for each.
    const int64_t pieces = IsCountedInPieces(row) ? std::max<int64_t>(entry.item.count, 1) : 1;
    Write(Count, FormatCount(entry.item, row));
    Write(TimeLeft,
          entry.daysLeft > 0 ? fmt::format("{} {}", entry.daysLeft, GetUIString(kTextDaysLeft)) : "");
    WriteMoney(Price, entry.price);
    WriteMoney(PiecePrice, entry.price / pieces, GetUIString(kTextEach) + " ");
    // The price may still stand where a sold or unsold entry put it, so both its column and its
    // height are set again.
    m_cells[Price]->SetPos(m_cells[PiecePrice]->GetPos().x, m_cells[Price]->GetPos().y);
    PutAbove(*m_cells[Price], *m_cells[PiecePrice]);
    if (row.periodType != item_period::kPermanent)
        Write(Period, FormatPeriod(entry.item, row));
}
