/*
 * Runs the cash shop: tabs of goods, a list of cells, a panel for the selected goods, a preview
 * character and the purchase. Showing the window builds the goods once and opens tab 0. ShowTab
 * refills m_cells in the order of m_goods.Tab(m_tab), so one index serves both the cell and its
 * goods. A press on a cell goes from MouseProc to SelectGoods, and Preview and Buy then work on
 * m_selected. Close only asks the server, and Tick ends the wait if no answer comes in time.
 */
#include "windows/items/UIZazaCashNew.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/SubWindow.h"
#include "ui/Tabs.h"
#include "windows/character/UIChr_View.h"
#include "windows/items/CashGoodsCell.h"
#include "windows/items/CashPurchase.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIZazaSaveCash.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WebAddress.h"
#include "world/ServerClock.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
// UI strings
constexpr int32_t kTextReset = 78;
constexpr int32_t kTextNotice = 138;
constexpr int32_t kTextTitle = 148;
constexpr int32_t kTextCurrency = 149;
constexpr int32_t kTextBalance = 151;
constexpr int32_t kTextBuy = 152;
constexpr int32_t kTextCharge = 153;
constexpr int32_t kTextSelected = 713;
constexpr int32_t kTextPreview = 716;
constexpr int32_t kTextBalanceLabels[] = {147, 150, 149, 149};
constexpr int32_t kTextDescriptions[] = {714, 715};
constexpr int32_t kTextTabs[] = {574, 575, 566, 180, 72, 567, 568, 569, 570};

// Texts of the string table
constexpr int32_t kTextAskPieces = 235;
constexpr int32_t kTextAskCurrency = 236;
constexpr int32_t kTextAskFor = 50001;
constexpr int32_t kTextCannotTryOn = 3027;

constexpr int32_t kMessageTooLittleCash = 20011;
constexpr int32_t kMessageAskBuy = 30000;
constexpr int32_t kMessageNothingSelected = 30001;

constexpr Color kBalanceLabelColor = 0xFFFF8000;
constexpr Color kBalanceColor = 0xFF8B8040;
constexpr Color kBalanceMessageColor = 0xFFEA0202;
constexpr Color kStockColor = 0xFFB1B618;

constexpr int kChargeLayer = 2;
constexpr int kCellGap = 10;
constexpr int kTextStep = 18;
constexpr int kNoticeLine = 20;
constexpr int32_t kNoticeRow = 0;

// As yyyymmdd: the server's day, or that of this machine until the server has told the time.
uint32_t Today()
{
    const ServerTime server = g_ServerClock.Now();
    if (server.year != 0 && server.month != 0 && server.day != 0)
        return static_cast<uint32_t>(server.year * 10000 + server.month * 100 + server.day);
    const std::tm local = Clock::LocalTime();
    // tm_year counts from 1900 and tm_mon from 0, so 99, 11 and 31 give 19991231.
    return static_cast<uint32_t>((local.tm_year + 1900) * 10000 + (local.tm_mon + 1) * 100 + local.tm_mday);
}

// All three tests must pass: the player's class may use the item, its kind can be tried on, and
// the row does not shut out tier 2. A tier2Excluded of 1 matters only to a class of tier 2; other
// tiers pass that test regardless.
bool CanTryOn(const ItemTableRow& item)
{
    const int classCode = g_pMyPlayer->m_iClass;
    return CanClassUseItem(classCode, item.classReq) && KindOf(item.kind).Is(item_trait::kTryOn) &&
           !(GetClassTier(classCode) == 2 && item.tier2Excluded == 1);
}
}  // namespace

// The charge window is opened here and not in Load, so the methods can use m_chargeWnd without a
// test for null.
CUIZazaCashNew::CUIZazaCashNew()
    : CJ8UIBase(Escape::Closes),
      m_chargeWnd(OpenSubWindow<CUIZazaSaveCash>("UI\\ui_zeltsavecash.uif", UIAnchor::Centre))
{
    m_chargeWnd->SetLayer(kChargeLayer);
    CentreOnScreen(*m_chargeWnd);
}

CUIZazaCashNew::~CUIZazaCashNew() = default;

// ---- Loading

bool CUIZazaCashNew::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaCashNew");
    BindTexts(bind);
    BindDescriptions(bind);
    bind.Button("btn_close").OnClick([this] { Close(); });
    bind.Button("btn_preview").Caption(GetUIString(kTextPreview)).OnClick([this] { Preview(); });
    bind.Button("btn_reset").Caption(GetUIString(kTextReset)).OnClick([this] { ShowOwnCharacter(); });
    bind.Button("btn_cash_0").Caption(GetUIString(kTextBalance)).OnClick(SendCashRequest);
    bind.Button("btn_cash_1").Caption(GetUIString(kTextCharge)).OnClick([this] { OpenChargePage(); });
    m_tabs = bind.Buttons<CashGoodsLists::kTabCount>("btn_menu_%d");
    for (size_t i = 0; i < m_tabs.size(); ++i)
        m_tabs[i]->SetText(GetUIString(kTextTabs[i]));

    const auto buy = bind.Buttons<2>("btn_purchase_%d").OnClick([this](int) { Buy(); });
    for (CJ8UIButton* button : buy)
        button->SetText(GetUIString(kTextBuy));
    // Both buttons buy, but only the second appears and vanishes with the selection, so only that
    // one is kept.
    m_buyButton = buy[1];

    for (const std::string_view unused :
         {"ImagePCbang", "btn_zzonepc", "btn_returnrule_0", "btn_returnrule_1"})
        bind.Control(unused).Hide();

    // Stays hidden and serves as the pattern from which FillGoodsList copies each cell.
    m_cellPattern = bind.Control("item_info").Hide();
    m_selectedPanel = bind.Control("item_info_select").Hide();
    m_listArea = bind.Control("area_view_0");
    m_previewArea = bind.Control("area_view_3");
    // Needs m_cellPattern, bound above. The scroll step equals the distance between two cells in
    // FillGoodsList, so both must be changed together.
    m_list.Attach(*this, *m_listArea, *bind.ScrollBar("scrollbar_0"), m_cellPattern->GetHeight() + kCellGap);

    m_expiredMark = &CreateChild<CJ8UIImage>();
    m_expiredMark->SetTexture("ui\\dxt\\ui_body_14.tga");
    m_expiredMark->SetUVRect(0.7f, 0.91f, 0.83f, 0.97f);
    // Half as high as the icon. ShowSelectedGoods moves it down by a quarter of the icon, which
    // centres it: for an icon of 40, the mark is 20 high and starts 10 down.
    m_expiredMark->SetRegion({0, 0, kGoodsIconSize, kGoodsIconSize / 2});
    m_expiredMark->SetVisible(false);
    return true;
}

void CUIZazaCashNew::BindTexts(const ChildBinder& bind)
{
    bind.Text("String_Main").Caption(GetUIString(kTextTitle))->SetColor(kWhite);
    m_balanceTexts = bind.Texts<2>("Text_%d");
    const auto balanceLabels = bind.Texts<4>("szcash_%d");
    for (size_t i = 0; i < balanceLabels.size(); ++i)
    {
        balanceLabels[i]->SetString(GetUIString(kTextBalanceLabels[i]));
        balanceLabels[i]->SetColor(kBalanceLabelColor);
    }
    m_cannotTryOn = bind.Text("sz_warning").Caption(GetTableString(kTextCannotTryOn)).Hide();
    m_notice = bind.Texts<2>("sz_notice_%d").Hide();
    m_stockText = bind.Text("Text_Item_Count").Caption("").Hide();
    m_stockText->SetColor(kStockColor);
    m_labels = bind.Texts<4>("sz_use_%d");
    m_labelImages = bind.Controls<4>("image_select_%d");
}

void CUIZazaCashNew::BindDescriptions(const ChildBinder& bind)
{
    const auto texts = bind.Texts<2>("sz_itemuse_%d").Hide();
    // These numbers start at 1 because 0 belongs to the goods list. Text 0 thus goes with area,
    // bar and background 1, and text 1 with number 2.
    const auto areas = bind.Controls<2>("area_view_%d", 1);
    const auto bars = bind.GetAll<CJ8UIScrollBar, 2>("scrollbar_%d", 1);
    const auto backgrounds = bind.Controls<2>("sc_bg_%d", 1);
    for (size_t i = 0; i < m_descriptions.size(); ++i)
    {
        Description& description = m_descriptions[i];
        description.area = areas[i];
        description.pattern = texts[i];
        description.barBackground = backgrounds[i];
        description.pane.Attach(*this, *areas[i], *bars[i], kTextStep);
    }
}

// ---- Opening

void CUIZazaCashNew::SetVisible(bool visible)
{
    if (visible)
    {
        // The goods are built only once and outlive the closing of the window. ShowTab drops the
        // expired ones each time that it opens a tab.
        if (!m_goods.IsBuilt())
            m_goods.Build(Today());
        m_noticeShown = true;
        ShowTab(0);
        ShowOwnCharacter();
    }
    else
    {
        // Ends the wait for the answer to Close, so that Tick does not close the shop a second
        // time.
        m_leaving.End();
        // Must come before the list is cleared, since it takes the highlight off a cell that still
        // has to exist.
        ClearSelection();
        m_list.Clear();
        m_cells.clear();
        m_chargeWnd->SetVisible(false);
        // The view is made at its first use, so it may still be null here.
        if (m_chrView)
            m_chrView->SetVisible(false);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIZazaCashNew::Close()
{
    // The window stays open until the answer comes or Tick finds that the wait has run out.
    m_leaving.SendCommand(Request(Command::CashShop, CashShopSub::Close));
}

void CUIZazaCashNew::Tick()
{
    // A missing answer is handled like a Close command, so the player cannot get stuck in the
    // shop.
    if (m_leaving.HasRunOut())
        g_pUIHandler->OnZazaCashCommand(CashShopSub::Close, true);
    CJ8UIBase::Tick();
}

void CUIZazaCashNew::SelectTabAndGoods(int tab, int32_t itemId)
{
    // The range is tested first, because Tab would otherwise get a bad index. For an empty tab
    // nothing changes at all.
    if (tab < 0 || tab >= CashGoodsLists::kTabCount || m_goods.Tab(tab).empty())
        return;

    // Set before ShowTab, which passes the flag on to ShowNotice. Tab 0 sets it again, and then
    // SelectGoods hides the notice.
    m_noticeShown = false;
    ShowTab(tab);
    // Fetched after ShowTab, which may have dropped expired goods. If the item is not among the
    // rest, the tab opens without a new selection.
    const auto goods = m_goods.Tab(tab);
    const auto found =
        std::ranges::find(goods, itemId, [](const CashGoods* entry) { return entry->row->itemId; });
    if (found != goods.end())
        SelectGoods(**found);
}

bool CUIZazaCashNew::IsChargePageShown() const
{
    return m_chargeWnd->IsVisible();
}

// ---- The list

ChildBinder CUIZazaCashNew::Within(CJ8UIBase& part)
{
    // Copied cells repeat the same control names, so a search has to be confined to one part.
    return ChildBinder(*this, "CUIZazaCashNew").Within(part);
}

void CUIZazaCashNew::ShowTab(int tab)
{
    m_tab = tab;
    SelectTab(m_tabs, tab);
    // Before FillGoodsList, so that the cells match the goods that are left.
    m_goods.DropExpired(tab, Today());
    for (const CashGoods* goods : m_goods.Tab(tab))
        RequestStock(*goods);
    FillGoodsList();
    // Tab 0 is the front page: it drops the selection and brings the notice back. Other tabs leave
    // the selected goods in their panel.
    if (tab == 0)
    {
        ClearSelection();
        m_noticeShown = true;
    }
    ShowNotice(m_noticeShown);
    // Label 3 names the open tab. Labels 0 and 1 head the descriptions, and label 2 heads either
    // the notice or the selected goods.
    m_labels[3]->SetString(m_tabs[static_cast<size_t>(tab)]->GetText());
}

void CUIZazaCashNew::RequestStock(const CashGoods& goods) const
{
    // The count comes back through OnStockCount. Goods without a limit need no request.
    if (goods.IsLimited())
        SendCommand(Request(Command::CashShop, CashShopSub::Stock).I32(goods.row->itemId));
}

void CUIZazaCashNew::FillGoodsList()
{
    m_list.Clear();
    m_cells.clear();
    // Reset directly and not through HighlightCell, as the cells that it would touch are already
    // gone.
    m_highlighted.reset();
    const int pitch = m_cellPattern->GetHeight() + kCellGap;
    Point place = m_list.Content().GetPos();
    for (const CashGoods* goods : m_goods.Tab(m_tab))
    {
        CJ8UIBase& cell = m_list.Content().CreateCopy(*m_cellPattern);
        cell.SetPos(place);
        FillGoodsCell(Within(cell), *goods, cell);
        m_cells.push_back(&cell);
        place.y += pitch;
    }
    // With a pattern 60 high, the pitch is 70 and five cells make a content of 350.
    m_list.SetContentHeight(pitch * static_cast<int>(m_cells.size()));
}

void CUIZazaCashNew::HighlightCell(std::optional<size_t> index)
{
    // Turns the old cell off first and the new one on after that, so choosing the same cell again
    // leaves it lit. An empty index only removes the highlight, and the size test skips an index
    // that the list no longer has.
    for (const auto& [cell, on] : {std::pair(m_highlighted, false), std::pair(index, true)})
        if (cell && *cell < m_cells.size())
            HighlightGoodsCell(Within(*m_cells[*cell]), on);
    m_highlighted = index;
}

void CUIZazaCashNew::OnStockCount(int32_t itemId, int count)
{
    m_goods.SetStock(itemId, count);
    const auto goods = m_goods.Tab(m_tab);
    // The cells are empty while the window is hidden, although the goods remain, hence the smaller
    // of the two sizes. The loop goes on after a match, so that every entry of the item in this
    // tab is updated.
    for (size_t i = 0; i < std::min(goods.size(), m_cells.size()); ++i)
        if (goods[i]->row->itemId == itemId && goods[i]->IsLimited())
            ShowGoodsStock(Within(*m_cells[i]), *goods[i]);
}

// ---- The selected goods

void CUIZazaCashNew::SelectGoods(const CashGoods& goods)
{
    // Must be set before ShowSelectedGoods, which uses it without a test for null. It points to
    // the entry in m_goods and is not a copy.
    m_selected = &goods;
    m_noticeShown = false;
    ShowNotice(false);
    ShowSelectedGoods();
}

void CUIZazaCashNew::ShowSelectedGoods()
{
    const CashGoods& goods = *m_selected;
    for (size_t i = 0; i < m_descriptions.size(); ++i)
    {
        m_labels[i]->SetString(GetUIString(kTextDescriptions[i]));
        m_labels[i]->SetVisible(true);
        m_labelImages[i]->SetVisible(true);
    }
    // ShowNotice writes to the same label, so its text has to be set anew for each selection.
    m_labels[2]->SetString(GetUIString(kTextSelected));
    SetDescription(m_descriptions[0], goods.row->descText1);
    SetDescription(m_descriptions[1], goods.row->descText2);

    const ChildBinder panel = Within(*m_selectedPanel);
    panel.Text("szname").Caption(goods.item->name);
    panel.Text("szown_0").Caption(GetUIString(kTextCurrency));
    panel.Text("sz_sell_0")->SetNumber(goods.item->barterCount);
    for (const std::string_view id : {"szown_1", "sz_mileage", "sz_sell_1", "item_select"})
        panel.Control(id).Hide();
    const auto iconArea = panel.Control("item_area");
    m_selectedIcon = MakeGoodsIcon(*goods.item, *iconArea, *m_selectedPanel);

    m_stockText->SetVisible(goods.IsLimited());
    RequestStock(goods);
    m_expiredMark->SetPos(iconArea->GetPos() + Point{0, kGoodsIconSize / 4});
    m_expiredMark->SetParent(this);  // in front of the icon
    // Tested here as well, because the goods may have gone off sale since the tab was filled.
    m_expiredMark->SetVisible(!goods.IsOnSale(Today()));
    m_buyButton->SetVisible(true);
    m_selectedPanel->SetVisible(true);
}

void CUIZazaCashNew::ClearSelection()
{
    // With null here, Preview and Buy return at once.
    m_selected = nullptr;
    m_selectedIcon.reset();
    HighlightCell({});
    for (size_t i = 0; i < m_descriptions.size(); ++i)
    {
        m_labels[i]->SetVisible(false);
        m_labelImages[i]->SetVisible(false);
        SetDescription(m_descriptions[i], "");
    }
    // The casts give all elements of the list the one type that the loop needs.
    for (CJ8UIBase* control : {static_cast<CJ8UIBase*>(m_stockText), static_cast<CJ8UIBase*>(m_expiredMark),
                               static_cast<CJ8UIBase*>(m_buyButton), m_selectedPanel, m_cannotTryOn})
        control->SetVisible(false);
}

void CUIZazaCashNew::SetDescription(Description& description, std::string_view text)
{
    description.pane.Clear();
    // The pattern is hidden, so the copy has to be shown below.
    CJ8UIString& shown = description.pane.Content().CreateCopyAs<CJ8UIString>(*description.pattern);
    shown.SetString(text);
    shown.SetVisible(true);
    // The text must be set by now, since the line count depends on it. Seven lines give 126, and
    // in an area 100 high the bar's background appears.
    const int height = shown.GetLineCount() * kTextStep;
    shown.SetRegion(Rect::At(description.area->GetPos(), {description.area->GetWidth(), height}));
    description.pane.SetContentHeight(height);
    description.barBackground->SetVisible(height > description.area->GetHeight());
}

void CUIZazaCashNew::ShowNotice(bool show)
{
    // Null when the notice is to be hidden and also when the table lacks the row. Both texts are
    // then emptied.
    const CashGoodsRow* row = show ? std::as_const(g_pTableMgr->cashGoods).Find(kNoticeRow) : nullptr;
    m_notice[0]->SetString(row ? row->descText1 : "");
    // Puts the second text right below the first, which must have its text already: three lines
    // move it down by 60.
    m_notice[1]->SetPos(m_notice[0]->GetPos() + Point{0, kNoticeLine * m_notice[0]->GetLineCount()});
    m_notice[1]->SetString(row ? row->descText2 : "");
    // When the notice is hidden the label is left alone, as it then belongs to the selected goods.
    if (row)
        m_labels[2]->SetString(GetUIString(kTextNotice));
    for (CJ8UIString* text : m_notice)
        text->SetVisible(show);
}

// ---- The preview

CUIChr_View* CUIZazaCashNew::GetChrView()
{
    // Made only when first needed, as it takes its place from m_previewArea, which Load binds.
    if (!m_chrView)
        m_chrView = &CUIChr_View::CreateIn(*this, m_previewArea->GetRegion(), "CUIZazaCashNew()");
    return m_chrView;
}

void CUIZazaCashNew::ShowOwnCharacter()
{
    CUIChr_View& view = *GetChrView();
    view.SetPage(CharacterPage::Character);
    view.ShowMyCharacter();
    view.SetRestPose(false);
    view.RefreshEquipment();
    view.SetVisible(true);
    m_cannotTryOn->SetVisible(false);
}

void CUIZazaCashNew::Preview()
{
    if (!m_selected)
        return;
    if (!CanTryOn(*m_selected->item))
    {
        // Stays until an item can be tried on, another tab is pressed, the own character is shown
        // again or the selection is cleared.
        m_cannotTryOn->SetVisible(true);
        return;
    }
    // Over what has been tried on before.
    m_cannotTryOn->SetVisible(false);
    GetChrView()->TryOnItem(m_selected->item->id, 0, 0);
}

// ---- Buying

void CUIZazaCashNew::SetBalances(int32_t first, int32_t second)
{
    // A negative amount counts as 0, so that it cannot reduce the other one in Buy: -5 and 300
    // become 0 and 300.
    m_balances = {std::max(first, 0), std::max(second, 0)};
    for (size_t i = 0; i < m_balances.size(); ++i)
    {
        m_balanceTexts[i]->SetNumber(m_balances[i]);
        m_balanceTexts[i]->SetColor(kBalanceColor);
    }
}

void CUIZazaCashNew::ShowBalanceMessage(int32_t messageId)
{
    const std::string& message = GetMessageText(messageId);
    if (message.empty())
        return;
    // With both balances at 0, Buy offers to charge until SetBalances brings new amounts. An
    // unknown message has returned above and changes nothing.
    m_balances = {};
    for (CJ8UIString* text : m_balanceTexts)
    {
        text->SetString(fmt::format("! {} !", message));
        text->SetColor(kBalanceMessageColor);
    }
}

void CUIZazaCashNew::Buy()
{
    constexpr int kCount = 1;
    if (!m_selected)
        return;
    // Goods without a positive price cannot be bought.
    if (m_selected->item->barterCount <= 0)
    {
        Refuse(kMessageNothingSelected);
        return;
    }
    const int64_t total = int64_t{kCount} * m_selected->item->barterCount;
    // Both balances pay together: 300 and 200 are enough for a price of 500. The cast to void lets
    // the question and the return share one statement.
    if (m_balances[0] + m_balances[1] < total)
        return void(AskYesNo(*this, kMessageTooLittleCash, {}, [this] { OpenChargePage(); }));

    // The parts are the total, the currency, a joining text, the count, the word for pieces and
    // the item's name, in that order.
    const std::string question =
        fmt::format("{}{}{}{}{}{}", total, GetTableString(kTextAskCurrency), GetTableString(kTextAskFor),
                    kCount, GetTableString(kTextAskPieces), m_selected->item->name);
    // The item's id is copied into the callback, so a selection that changes while the question is
    // open does not change what is bought.
    AskYesNo(*this, kMessageAskBuy, question,
             [itemId = m_selected->item->id] { BuyWithCash(CashShopSub::Buy, itemId, kCount); });
}

void CUIZazaCashNew::OpenChargePage() const
{
    OpenInBrowser(CUIZazaSaveCash::ChargeAddress());
}

// ---- The mouse

bool CUIZazaCashNew::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // While the charge window is open, the shop's own buttons do nothing.
    return !IsChargePageShown() && CJ8UIBase::ReceiveMessage(sender, message);
}

MouseResult CUIZazaCashNew::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // Takes the mouse without acting on it, so that the shop does not react behind the charge
    // window.
    if (IsChargePageShown())
        return kMouseTaken;

    if (flags & mouse::kLeftPress)
    {
        const auto isPressed = [point](const CJ8UIBase* control) { return control->IsIn(point); };
        if (const auto tab = std::ranges::find_if(m_tabs, isPressed); tab != m_tabs.end())
        {
            // A press on the open tab is ignored, which keeps its list as it is.
            if (const auto index = static_cast<int>(tab - m_tabs.begin()); index != m_tab)
            {
                m_cannotTryOn->SetVisible(false);
                ShowTab(index);
            }
        }
        else if (const auto cell = std::ranges::find_if(m_cells, isPressed);
                 cell != m_cells.end() && m_listArea->IsIn(point))
        {
            // The test of m_listArea above keeps out cells that are scrolled beyond the visible
            // part, as these still have a position there.
            const auto index = static_cast<size_t>(cell - m_cells.begin());
            HighlightCell(index);
            SelectGoods(*m_goods.Tab(m_tab)[index]);
        }
    }
    // The list is offered the wheel first, and the descriptions get it only if the list has not
    // taken it.
    if (!m_list.TakeWheel(point))
        for (Description& description : m_descriptions)
            description.pane.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}
