/*
 * Serves both as the player's own stall, to be filled and priced, and as the view of another
 * player's stall; m_visiting tells which. The items are in m_cells and their prices in m_prices.
 * ShowCells joins the two and compares them with m_shown, so that UpdateCell rewrites only the
 * cells that differ. SetVisible reads m_visiting and m_bPremium to build the window, so both must
 * be set before it is shown. Hiding it is the way out of both uses: it stops the sale or leaves
 * the visited stall, and then empties everything.
 */
#include "windows/items/UIPersonShop.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/StallTexts.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UICalculation2.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/VisitedStall.h"

namespace
{
constexpr int32_t kTextCount = 79;
constexpr int32_t kTextStart = 195;
constexpr int32_t kTextTitle = 285;
constexpr int32_t kTextGoods = 286;
constexpr int32_t kTextStop = 291;
constexpr int32_t kTextDefaultTitle = 765;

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
}  // namespace

CUIPersonShop::CUIPersonShop() : ItemPlacingWnd(kCellCount) {}

bool CUIPersonShop::Load(LoadContext& file)
{
    if (!ItemPlacingWnd::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPersonShop");
    m_apArea = bind.Areas<kCellCount>("Area_Inven%d");
    m_apBrakImage = bind.Images<kCellCount>("Image_Item_Brak%d");
    m_apNameText = bind.Texts<kCellCount>("Text_ItemName%d");
    m_apPriceText = bind.Texts<kCellCount>("Text_Price%d");
    m_apCountText = bind.Texts<kCellCount>("Text_Num%d");
    m_apPercentText = bind.Texts<kCellCount>("Text_Item_Pct%d");
    m_apCountLabel = bind.Texts<kCellCount>("String_count_%d");
    m_apPercentLabel = bind.Texts<kCellCount>("String_percent_%d");
    for (size_t i = 0; i < kCellCount; ++i)
    {
        m_apCountLabel[i]->SetString(GetUIString(kTextCount));
        m_apPercentLabel[i]->SetString(GetUIString(kTextPieces));
    }
    // The order of the pieces matters: Layout takes the window's right and bottom edges from
    // pieces 0 and 2 of this frame, and from 2 and 5 of the premium one.
    m_apFrameNormal = bind.Controls<4>("img_0_%d");
    m_apFramePremium = bind.Controls<34>("img_1_%d");

    m_pTitleLabel = bind.Text("String_0").Caption(GetUIString(kTextTitle));
    bind.Text("String_1").Caption(GetUIString(kTextGoods));
    m_pBtnStart =
        bind.Button("Button_Start").Caption(GetUIString(kTextStart)).OnClick([this] { StartSelling(); });
    m_pBtnStop =
        bind.Button("Button_Stop").Caption(GetUIString(kTextStop)).OnClick([this] { SetVisible(false); });
    m_pBtnClose = bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    m_pEditTitle = bind.Edit("Edit_Title").On(UIMessage::EditEscape, [this] { m_pEditTitle->KillFocus(); });
    m_pEditTitle->SetMaxLength(kLongestStallTitle);
    return true;
}

// ---- Opening and closing

void CUIPersonShop::SetVisible(bool visible)
{
    // Kept because the window may already be on show: closing the other windows is for a real
    // opening, and leaving a shop for a real closing.
    const bool wasVisible = IsVisible();
    // While CUIItemServerMove is open, a call to show the stall goes on to the part below and
    // closes it instead.
    if (visible && !g_pUIHandler->IsAnyVisible<CUIItemServerMove>())
    {
        // The visited stall's goods are shown anew whenever somebody has bought some.
        if (!wasVisible)
        {
            g_pUIHandler->CloseOpenWindows(this);
            // What changed during the last visit needs no time for reading any more.
            g_Attention.Renew(*this, false, false);
        }
        m_pBtnStart->SetVisible(!m_visiting);
        m_pBtnStop->SetVisible(m_visiting);
        m_pEditTitle->SetString(m_visiting ? g_VisitedStall.title : GetUIString(kTextDefaultTitle));
        // Each showing starts the time anew, also when the goods are shown again after a purchase.
        // The player's own stall has no start time and so no limit.
        m_openTime = m_visiting ? std::optional(GetElapsedTime()) : std::nullopt;
        Layout();
        ShowCells();
        return ItemPlacingWnd::SetVisible(true);
    }

    // These flags decide how to leave, so this comes before ClearAll, which resets m_bSelling.
    if (m_bSelling)
        StopSelling();
    else if (m_visiting && wasVisible)
        LeaveShop();
    m_openTime.reset();
    ClearAll();
    ItemPlacingWnd::SetVisible(false);
}

void CUIPersonShop::ClearAll()
{
    // The cells are emptied first, so that ShowCells finds no icons and blanks the texts.
    GiveAllBack();
    m_prices.fill(0);
    ShowCells();
    m_pEditTitle->SetString("");
    m_pEditTitle->KillFocus();
    m_bSelling = false;
    // The next opening is narrow unless the flag is set again before it.
    m_bPremium = false;
}

void CUIPersonShop::Layout()
{
    for (CJ8UIBase* image : m_apFrameNormal)
        image->SetVisible(!m_bPremium);
    for (CJ8UIBase* image : m_apFramePremium)
        image->SetVisible(m_bPremium);
    // The second half of the cells belongs to the premium stall alone.
    for (size_t i = kCellCount / 2; i < kCellCount; ++i)
    {
        m_apArea[i]->SetVisible(m_bPremium);
        m_apBrakImage[i]->SetVisible(m_bPremium);
        for (const CellTexts& texts :
             {m_apNameText, m_apPriceText, m_apCountText, m_apPercentText, m_apCountLabel, m_apPercentLabel})
            texts[i]->SetVisible(m_bPremium);
    }

    const CJ8UIBase& right = m_bPremium ? *m_apFramePremium[2] : *m_apFrameNormal[0];
    const CJ8UIBase& bottom = m_bPremium ? *m_apFramePremium[5] : *m_apFrameNormal[2];
    // The window takes the size of the frame in use. This has to come before the drag area is set,
    // which reads the new right edge.
    SetRegion({GetPos().x, GetPos().y, right.GetRegion().right, bottom.GetRegion().bottom});
    // The bag beside a narrow stall takes its own clicks.
    const Rect handle = GetDragRect();
    SetDragRect({handle.left, handle.top, GetRegion().right, handle.bottom});

    const Places& places = m_bPremium ? kPremiumPlaces : kPlaces;
    // Moves a control sideways only and keeps its height. In a premium window at x = 300 the close
    // button goes to 300 + 529 = 829, in a narrow one to 300 + 260 = 560.
    const auto place = [this](CJ8UIBase& control, int x) {
        control.SetPos(GetPos().x + x, control.GetPos().y);
    };
    place(*m_pBtnClose, places.close);
    place(*m_pBtnStart, places.startAndStop);
    place(*m_pBtnStop, places.startAndStop);
    place(*m_pTitleLabel, places.title);
}

// ---- The cells

std::optional<int> CUIPersonShop::CellAt(Point point) const
{
    // Stops at the usable cells, so the point cannot hit one beyond them.
    for (int i = 0; i < CountUsableCells(); ++i)
        if (m_apArea[static_cast<size_t>(i)]->IsIn(point))
            return i;
    return std::nullopt;
}

int CUIPersonShop::CountCells() const
{
    return static_cast<int>(std::ranges::count_if(m_cells, &PlacedItem::Icon));
}

// Brings back the icon that a pick from a visited stall has hidden; RefreshSourceWindows calls it
// when that pick ends.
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
        CUIItemIcon* icon = m_cells[i].Icon();
        if (icon)
            icon->item.price = m_prices[i];  // for its tooltip; the item in the bag has none
        // The price is already in the item here, so a new price alone is enough to renew the cell.
        // A cell without an icon counts as a default item, which makes a cell that has just lost
        // its icon differ and go blank.
        if (Changed(m_shown[i], icon ? icon->item : ItemInstance{}))
            UpdateCell(i);
    }
}

void CUIPersonShop::UpdateCell(size_t cell)
{
    // Reads what ShowCells has just stored, so it must not be called before that. An item that the
    // table does not know has no row and leaves the texts blank, like an empty cell.
    const ItemInstance& item = m_shown[cell];
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    const std::optional<uint64_t> percent = row ? GetStallPercent(item, *row) : std::nullopt;
    m_apNameText[cell]->SetString(row ? FormatStallName(item, *row) : "");
    m_apCountText[cell]->SetString(row ? std::to_string(CountStallPieces(item, *row)) : "");
    m_apPriceText[cell]->SetString(row ? FormatMoney(item.price) : "");
    SetMoneyColor(m_apPriceText[cell], item.price);
    m_apPercentText[cell]->SetString(percent ? std::to_string(*percent) + "%" : "");
    // Stands in for the percentage, also in an empty cell. In the second half it needs the premium
    // stall, or it would show outside the narrow window.
    m_apBrakImage[cell]->SetVisible(!percent && (cell < kCellCount / 2 || m_bPremium));
}

void CUIPersonShop::Tick()
{
    if (IsVisible())
    {
        // The keypad may have been closed without an answer, or the item may be gone.
        if (m_unpriced && !(Cell(*m_unpriced).Icon() && g_pUIHandler->IsAnyVisible<CUICalculation>()))
            RemoveCell(*m_unpriced);
        // Compared at each Tick, because the items can change while they lie in the cells.
        ShowCells();
        if (m_openTime && GetElapsedTime() - *m_openTime > kLongestVisit)
            SetVisible(false);
    }
    // Called for a hidden window too, as the base also moves the dragged icon.
    ItemPlacingWnd::Tick();
}

void CUIPersonShop::Render()
{
    ItemPlacingWnd::Render();
    // The outline marks where a drop would go, so it is left out where nothing can be put in:
    // during a visit and while the sale runs.
    if (!IsVisible() || m_visiting || m_bSelling || !IsItemPicked())
        return;
    // The middle of the dragged icon decides, not the pointer. A cell that is already taken gets
    // no outline.
    const std::optional<int> cell = CellAt(s_pPickedIcon->GetRegion().Center());
    if (!cell || m_cells[static_cast<size_t>(*cell)].Icon())
        return;
    const Point corner = m_apArea[static_cast<size_t>(*cell)]->GetPos();
    DrawRectOutline(Rect::At(corner, {kOutlineSize, kOutlineSize}), kWhite);
}

// ---- Input

bool CUIPersonShop::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!m_visiting)
        return ItemPlacingWnd::ReceiveMessage(sender, message);
    // A visitor puts nothing in, so nothing of that gets in the way of a click.
    if (message != UIMessage::IconLeftPress)
        return CUIItemWndBase::ReceiveMessage(sender, message);  // NOLINT(bugprone-parent-virtual-call)

    // The test for an icon keeps an empty cell from matching a sender that is null.
    const auto cell = std::ranges::find_if(
        m_cells, [sender](const PlacedItem& placed) { return placed.Icon() && placed.Icon() == sender; });
    // A second press anywhere in the stall puts the item back, even if it hits another one, which
    // then needs a press of its own.
    if (IsItemPicked())
        CancelPickedItem();
    else if (cell != m_cells.end())
        PickUpItem(cell->Icon(), PickMode::VisitedPersonShop);
    return true;
}

MouseResult CUIPersonShop::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While an item is carried, the rules for the title and the right button below do not apply.
    if (!TakesMouse() || IsItemPicked())
        return ItemPlacingWnd::MouseProc(flags, point, previous);
    // Swallowed, so that a right press on a visited stall has no effect.
    if ((flags & mouse::kRightPress) && m_visiting && IsIn(point))
        return kMouseTaken;
    if ((flags & mouse::kLeftPress) && m_pEditTitle->IsIn(point))
    {
        // Taking the press here keeps it from the edit field, so the title cannot be changed
        // during a visit, during the sale or while a number is asked for.
        if (m_visiting || m_bSelling || IsAnyOpen(while_open::kTakesNumber))
            return kMouseTaken;
        // What the player has typed stays, to be corrected.
        if (m_pEditTitle->GetString() == GetUIString(kTextDefaultTitle))
            m_pEditTitle->SetString("");
    }
    return ItemPlacingWnd::MouseProc(flags, point, previous);
}
