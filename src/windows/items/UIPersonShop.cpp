#include "windows/items/UIPersonShop.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "ui/ChildBinder.h"
#include "ui/WindowId.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/StallTexts.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/Money.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UICalculation2.h"
#include "windows/shell/UIHandler.h"
#include "world/VisitedStall.h"

namespace
{
constexpr int32_t kTextCount = 79;
constexpr int32_t kTextPieces = 81;
constexpr int32_t kTextStart = 195;
constexpr int32_t kTextTitle = 285;
constexpr int32_t kTextGoods = 286;
constexpr int32_t kTextStop = 291;
constexpr int32_t kTextDefaultTitle = 765;

constexpr int kLongestTitle = 40;  // bytes
constexpr int kOutlineSize = 32;
constexpr float kLongestVisit = 120;

// Where the window's controls lie with half the cells and with all, from its left edge.
struct Places
{
    int close;
    int startAndStop;
    int title;
};
constexpr Places kPlaces{260, 215, 84};
constexpr Places kPremiumPlaces{529, 483, 213};

bool IsKeypadOpen()
{
    return g_pUIHandler->IsAnyVisible<CUICalculation, CUICalculation2>();
}
}  // namespace

CUIPersonShop::CUIPersonShop() : ItemPlacingWnd(WindowId::PersonShop, kCellCount) {}

bool CUIPersonShop::Load(LoadContext& file)
{
    if (!ItemPlacingWnd::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPersonShop");
    for (size_t i = 0; i < kCellCount; ++i)
    {
        const auto id = [i](std::string_view pattern) {
            return ChildBinder::NumberedID(pattern, static_cast<int>(i));
        };
        m_controls[i] = {.area = bind.Area(id("Area_Inven%d")),
                         .name = bind.Text(id("Text_ItemName%d")),
                         .count = bind.Text(id("Text_Num%d")),
                         .price = bind.Text(id("Text_Price%d")),
                         .percent = bind.Text(id("Text_Item_Pct%d")),
                         .noPercent = bind.Image(id("Image_Item_Brak%d")),
                         .labels = {bind.Text(id("String_count_%d")).Caption(GetUIString(kTextCount)),
                                    bind.Text(id("String_percent_%d")).Caption(GetUIString(kTextPieces))}};
    }
    m_frame = bind.Controls<4>("img_0_%d");
    m_premiumFrame = bind.Controls<34>("img_1_%d");

    m_titleLabel = bind.Text("String_0").Caption(GetUIString(kTextTitle));
    bind.Text("String_1").Caption(GetUIString(kTextGoods));
    m_start =
        bind.Button("Button_Start").Caption(GetUIString(kTextStart)).OnClick([this] { StartSelling(); });
    m_stop =
        bind.Button("Button_Stop").Caption(GetUIString(kTextStop)).OnClick([this] { SetVisible(false); });
    m_close = bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    m_title = bind.Edit("Edit_Title").On(UIMessage::EditEscape, [this] { m_title->KillFocus(); });
    m_title->SetMaxLength(kLongestTitle);
    return true;
}

// ---- Opening and closing

void CUIPersonShop::SetVisible(bool visible)
{
    const bool wasVisible = IsVisible();
    if (visible && !g_pUIHandler->IsAnyVisible<CUIItemServerMove>())
    {
        CloseAllButBag(*this);
        m_start->SetVisible(!m_visiting);
        m_stop->SetVisible(m_visiting);
        m_title->SetString(m_visiting ? g_VisitedStall.title : GetUIString(kTextDefaultTitle));
        m_visitedSince = m_visiting ? std::optional(GetElapsedTime()) : std::nullopt;
        LayOut();
        ShowCells();
        return ItemPlacingWnd::SetVisible(true);
    }

    if (m_selling)
        StopSelling();
    else if (m_visiting && wasVisible)
        LeaveShop();
    m_visitedSince.reset();
    Clear();
    ItemPlacingWnd::SetVisible(false);
}

void CUIPersonShop::Clear()
{
    GiveAllBack();
    m_prices.fill(0);
    ShowCells();
    m_title->SetString("");
    m_title->KillFocus();
    m_selling = false;
    m_premium = false;
}

void CUIPersonShop::LayOut()
{
    for (CJ8UIBase* image : m_frame)
        image->SetVisible(!m_premium);
    for (CJ8UIBase* image : m_premiumFrame)
        image->SetVisible(m_premium);
    for (size_t i = kCellCount / 2; i < kCellCount; ++i)
    {
        const Controls& cell = m_controls[i];
        for (CJ8UIBase* control : {cell.area, cell.noPercent})
            control->SetVisible(m_premium);
        for (CJ8UIString* text :
             {cell.name, cell.count, cell.price, cell.percent, cell.labels[0], cell.labels[1]})
            text->SetVisible(m_premium);
    }

    const CJ8UIBase& right = m_premium ? *m_premiumFrame[2] : *m_frame[0];
    const CJ8UIBase& bottom = m_premium ? *m_premiumFrame[5] : *m_frame[2];
    SetRegion({GetPos().x, GetPos().y, right.GetRegion().right, bottom.GetRegion().bottom});

    const Places& places = m_premium ? kPremiumPlaces : kPlaces;
    const auto place = [this](CJ8UIBase& control, int x) {
        control.SetPos(GetPos().x + x, control.GetPos().y);
    };
    place(*m_close, places.close);
    place(*m_start, places.startAndStop);
    place(*m_stop, places.startAndStop);
    place(*m_titleLabel, places.title);
}

// ---- The cells

std::optional<int> CUIPersonShop::CellAt(Point point) const
{
    for (int i = 0; i < CountUsableCells(); ++i)
        if (m_controls[static_cast<size_t>(i)].area->IsIn(point))
            return i;
    return std::nullopt;
}

int CUIPersonShop::CountUsedCells() const
{
    return static_cast<int>(std::ranges::count_if(m_cells, &PlacedItem::Icon));
}

void CUIPersonShop::ShowAllCells()
{
    for (const PlacedItem& cell : m_cells)
        if (cell.Icon())
            cell.Icon()->SetVisible(true);
}

void CUIPersonShop::ShowCells()
{
    for (size_t i = 0; i < kCellCount; ++i)
    {
        const CUIItemIcon* icon = m_cells[i].Icon();
        if (Changed(m_shown[i], Shown{icon ? icon->item : ItemInstance{}, icon ? m_prices[i] : 0}))
            ShowCell(i);
    }
}

void CUIPersonShop::ShowCell(size_t index)
{
    const Controls& cell = m_controls[index];
    const auto& [item, price] = m_shown[index];
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const std::optional<uint64_t> percent = row ? GetStallPercent(item, *row) : std::nullopt;
    cell.name->SetString(row ? FormatStallName(item, *row) : "");
    cell.count->SetString(row ? std::to_string(CountStallPieces(item, *row)) : "");
    cell.price->SetString(row ? FormatMoney(price) : "");
    SetMoneyColor(cell.price, price);
    cell.percent->SetString(percent ? std::to_string(*percent) + "%" : "");
    cell.noPercent->SetVisible(!percent && (index < kCellCount / 2 || m_premium));
}

void CUIPersonShop::Tick()
{
    if (IsVisible())
    {
        // The keypad may have been closed without an answer.
        if (m_unpriced && !g_pUIHandler->IsAnyVisible<CUICalculation>())
            TakeBack(*m_unpriced);
        ShowCells();
        if (m_visitedSince && GetElapsedTime() - *m_visitedSince > kLongestVisit)
            SetVisible(false);
    }
    ItemPlacingWnd::Tick();
}

void CUIPersonShop::Render()
{
    ItemPlacingWnd::Render();
    if (!IsVisible() || m_visiting || m_selling || !IsItemPicked())
        return;
    const std::optional<int> cell = CellAt(s_pPickedIcon->GetRegion().Center());
    if (!cell || m_cells[static_cast<size_t>(*cell)].Icon())
        return;
    const Point corner = m_controls[static_cast<size_t>(*cell)].area->GetPos();
    DrawRectOutline(Rect::At(corner, {kOutlineSize, kOutlineSize}), kWhite);
}

// ---- Input

bool CUIPersonShop::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!m_visiting)
        return ItemPlacingWnd::ReceiveMessage(sender, message);
    if (message != UIMessage::IconLeftPress)
        return CUIItemWndBase::ReceiveMessage(sender, message);

    const auto cell = std::ranges::find_if(
        m_cells, [sender](const PlacedItem& placed) { return placed.Icon() && placed.Icon() == sender; });
    if (IsItemPicked())
        CancelPickedItem();
    else if (cell != m_cells.end())
        PickUpItem(cell->Icon(), PickMode::VisitedPersonShop);
    return true;
}

MouseResult CUIPersonShop::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || IsItemPicked())
        return ItemPlacingWnd::MouseProc(flags, point, previous);
    if ((flags & mouse::kRightPress) && m_visiting && IsIn(point))
        return kMouseTaken;
    if ((flags & mouse::kLeftPress) && m_title->IsIn(point))
    {
        if (m_visiting || m_selling || IsKeypadOpen())
            return kMouseTaken;
        m_title->SetString("");
    }
    return ItemPlacingWnd::MouseProc(flags, point, previous);
}
