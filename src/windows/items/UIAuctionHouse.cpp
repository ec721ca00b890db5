/*
 * Runs the auction window, whose two tabs, search results and the player's own sales, share one
 * set of row controls. Load binds the controls; opening selects the search tab and starts a
 * search, and closing tells the server and empties everything. Each tab has a Listing with its
 * entries and the indices of those that can be shown; RefreshRows rebuilds the indices and the
 * scrolled list calls SetRow to draw them. While an answer is awaited the controls are disabled,
 * until EndWaiting is called or the time runs out in Tick.
 */
#include "windows/items/UIAuctionHouse.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/AuctionCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITree.h"
#include "ui/Tabs.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextCaption = 786;
constexpr int32_t kTextTabs[] = {787, 788};
constexpr int32_t kTextName = 789;
constexpr int32_t kTextUpgrades = 791;
constexpr int32_t kTextPrice = 795;
constexpr int32_t kTextTitles[] = {789, 794, 855, 795};
constexpr int32_t kTextOptions[] = {790, 1111};
constexpr int32_t kTextRegister = 860;
constexpr int32_t kTextCollectAll = 862;
constexpr int32_t kTextEnterPrice = 1138;
constexpr int32_t kTextNothingFound = 870;
constexpr int32_t kTextLoading = 871;
constexpr int32_t kTextNothingOnSale = 872;

constexpr int kTitlesOverRow = 5;  // pixels
constexpr float kLoadingFrameSeconds = 0.1f;

constexpr Color kSomeSlotsUsed = 0xFFFFFF00;
constexpr Color kFewSlotsLeft = 0xFFFF8040;
}  // namespace

CUIAuctionHouse::CUIAuctionHouse() : CJ8UIBase(Escape::Closes) {}

AuctionEntry* CUIAuctionHouse::Listing::Find(int32_t id)
{
    // The pointer leads into the vector, so it is good only until entries are added or removed.
    const auto entry = std::ranges::find(entries, id, &AuctionEntry::entryId);
    return entry == entries.end() ? nullptr : &*entry;
}

// ---- Loading

bool CUIAuctionHouse::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIAuctionHouse");
    bind.Text("sz_title").Caption(GetUIString(kTextCaption));
    bind.Button("btn_close").OnClick([this] { SetVisible(false); });
    // SelectTab does nothing for the tab that is open, but the sales are requested on each click,
    // so pressing that tab again fetches them anew.
    m_tabs = bind.Buttons<kTabCount>("btn_tab_%d").OnClick([this](int index) {
        SelectTab(static_cast<Tab>(index));
        if (m_currentTab == Tab::Sales)
            RequestMySales();
    });
    for (size_t i = 0; i < kTabCount; ++i)
        m_tabs[i]->SetText(GetUIString(kTextTabs[i]));
    BindList(bind);
    BindSearch(bind);
    BindSales(bind);
    return true;
}

void CUIAuctionHouse::BindList(const ChildBinder& bind)
{
    for (size_t row = 0; row < kRowCount; ++row)
        m_rows[row].Bind(bind, fmt::format("base_item_{}", row), [this, row] { OnAction(row); });
    for (size_t i = 0; i < kTabCount; ++i)
    {
        const Tab tab = static_cast<Tab>(i);
        CJ8UIScrollBar* scrollBar = bind.ScrollBar(fmt::format("scbar_{}", i)).Hide();
        ListOf(tab).scrollBar = scrollBar;
        // A tab may leave the top row controls unused. If FirstRow were 2, row 0 of the list would
        // be drawn in m_rows[2], and the list would be two rows shorter.
        ListOf(tab).rows.Attach(*this, *scrollBar, static_cast<int>(kRowCount - FirstRow(tab)),
                                [this, tab](int row, std::optional<int> item) {
                                    SetRow(tab, static_cast<size_t>(row) + FirstRow(tab), item);
                                });
    }
    m_listArea = bind.Area("area_item");
    m_listMessage = bind.Text("sz_msg").Hide();
    m_loading.Bind(bind.Images<4>("image_loading_%d"));

    m_titleBar = bind.Control("base_itemtitle");
    const ChildBinder titles = bind.Within(*m_titleBar);
    // SortBy counts columns from 1, so the first title passes 1.
    m_titles = titles.Texts<kColumnCount>("sz_%d").On(UIMessage::TextLeftPress,
                                                      [this](int index) { SortBy(index + 1); });
    for (size_t i = 0; i < kColumnCount; ++i)
    {
        m_titles[i]->SetString(GetUIString(kTextTitles[i]));
        m_titles[i]->SetClickable(true);
    }
    m_sortMarks = titles.Controls<2>("image_sort_%d").Hide();

    // The page texts stand for changing pages; m_shownPages tells which page each one shows at the
    // moment.
    m_pages = bind.Texts<kPageButtonCount>("sz_page_%d").On(UIMessage::TextLeftPress, [this](int index) {
        GoToPage(m_shownPages[static_cast<size_t>(index)]);
    });
    // The first button goes one page back and the second one forward.
    m_pageButtons = bind.Buttons<2>("btn_page_%d").OnEachClick([this](int index) {
        GoToPage(m_currentPage + (index == 0 ? -1 : 1));
    });
}

void CUIAuctionHouse::BindSearch(const ChildBinder& bind)
{
    m_tree = bind.Get<CJ8UITree>("treeview").On(UIMessage::TreeLeftPress, [this] { SearchFromTree(); });
    m_tree->BuildRows(bind.Control("bg_top").Hide(), bind.Control("bg_middle").Hide(),
                      bind.Control("bg_bottom").Hide());
    AddAuctionCategories(*m_tree);

    CJ8UIBase* const panel = bind.Control("base_search");
    // SelectTab shows and hides the controls in this list together. The check boxes and their
    // labels join it below; a search control left out would stay visible over the sales.
    m_searchControls = {m_tree, panel};
    const ChildBinder search = bind.Within(*panel);
    search.Text("sz_name").Caption(GetUIString(kTextName));
    search.Text("sz_itemupgrade").Caption(GetUIString(kTextUpgrades));
    search.Text("sz_price").Caption(GetUIString(kTextPrice));
    for (size_t i = 0; i < kInputCount; ++i)
    {
        const int index = static_cast<int>(i);
        m_inputs[i].field = search.Edit(fmt::format("edit_{}", i));
        m_inputs[i].value = search.Text(fmt::format("sz_edit_{}", i)).Caption("");
        // Each field passes its text to CommitEdit, but only the first one, the name, also starts
        // a search.
        m_inputs[i].text.Bind(*this, m_inputs[i].value, *m_inputs[i].field, [this, index](const auto& text) {
            CommitEdit(index, text);
            if (index == 0)
                SearchFromInputs(1, m_sortOrder);
        });
    }
    m_searchButton = search.Button("btn_search").Caption(GetUIString(kTextTabs[0])).OnClick([this] {
        SearchFromInputs(1, m_sortOrder);
    });

    m_options = bind.Buttons<2>("btn_check%d");
    const auto labels = bind.Texts<2>("sz_check%d");
    // The buttons and their labels are paired by index.
    for (size_t i = 0; i < m_options.size(); ++i)
    {
        labels[i]->SetString(GetUIString(kTextOptions[i]));
        m_searchControls.push_back(m_options[i]);
        m_searchControls.push_back(labels[i]);
    }
}

void CUIAuctionHouse::BindSales(const ChildBinder& bind)
{
    const ChildBinder panel = bind.Within("base_register");
    m_registerPanel.Bind(panel);
    // Hidden until SelectTab opens the sales tab.
    m_registerPanel.SetVisible(false);
    panel.Button("btn_sale").Caption(GetUIString(kTextEnterPrice)).OnClick([this] { OpenPriceKeypad(); });
    m_registerButton =
        panel.Button("btn_3").Caption(GetUIString(kTextRegister)).OnClick([this] { AskRegister(); });
    m_entryCount = bind.Text("sz_itemnum");
    m_collectButton =
        bind.Button("btn_collection").Caption(GetUIString(kTextCollectAll)).OnClick([this] { CollectAll(); });
}

// ---- Opening and closing

void CUIAuctionHouse::SetVisible(bool visible)
{
    // The tab is None while the window is closed, so hiding it again, or before it was ever
    // opened, sends no closing request.
    if (visible)
        Open();
    else if (m_currentTab != Tab::None)
        Reset();
    CJ8UIBase::SetVisible(visible);
    if (visible)
        KeepOffBag(*this);
}

void CUIAuctionHouse::Open()
{
    g_pUIHandler->CloseOpenWindows(this);
    m_tree->ClearSelection();
    m_tree->ResetScroll();
    // Selecting a tab ends any waiting, so it comes before the first search at the end of this
    // method.
    SelectTab(Tab::Search);
    if (auto* alarm = g_pUIHandler->IfVisible<CUIAlramMsg>(); alarm && alarm->IsShowingFor(this))
        alarm->NextMessage();
    SearchFromInputs(1, m_sortOrder);
}

void CUIAuctionHouse::Reset()
{
    // Tells the server that the player has left the auction house; the rest clears what the window
    // has stored.
    Send(Request(Command::AuctionHouse, AuctionSub::Close));

    for (Listing* list : {&m_results, &m_sales})
        list->entries.clear();
    for (const Input& input : m_inputs)
        input.value->SetString("");
    for (CJ8UIButton* option : m_options)
        option->SetChecked(false);
    m_registerPanel.Clear();
    m_criteria = {};
    m_lastCriteria = {};
    m_currentPage = m_pageCount = 1;
    // Has to be cleared before EndWaiting, which would otherwise start another search while the
    // search tab is still current.
    m_searchAgain = false;
    EndWaiting();
    EndEdits();
    // Set last, because the calls above still work with the open tab. It also lets the next Open
    // select the search tab instead of returning early there.
    m_currentTab = Tab::None;
}

void CUIAuctionHouse::SelectTab(Tab tab)
{
    if (m_currentTab == tab)
        return;

    // An open question may concern an entry of the tab that is being left.
    EndQuestions();
    // Must be set before ShowList, because SetRow ignores rows of a tab that is not current.
    m_currentTab = tab;
    const bool searching = tab == Tab::Search;
    // The row controls are shared, so whatever the other tab has drawn goes first.
    for (AuctionRow& row : m_rows)
        row.Hide();
    m_registerPanel.Clear();
    m_registerPanel.SetVisible(!searching);
    m_entryCount->SetVisible(!searching);
    m_collectButton->SetVisible(false);
    for (CJ8UIBase* control : m_searchControls)
        control->SetVisible(searching);
    for (const Listing* list : {&m_results, &m_sales})
        list->scrollBar->SetVisible(list == &ListOf(tab));

    // The titles sit on the first row that the tab uses and overlap it a little. With that row at
    // 100 and a bar 20 high, the bar starts at 85 and ends at 105.
    m_titleBar->SetPos(m_titleBar->GetPos().x,
                       m_rows[FirstRow(tab)].Control().GetPos().y + kTitlesOverRow - m_titleBar->GetHeight());
    SetPageButtons();
    SetSortMark();
    ShowList(tab);
    EndWaiting();
    EndEdits();
}

// ---- The list

void CUIAuctionHouse::ShowList(Tab tab)
{
    // Starts again at the top, whereas RefreshRows alone is used when an entry is removed.
    ListOf(tab).rows.Reset(0);
    RefreshRows(tab);
}

void CUIAuctionHouse::RefreshRows(Tab tab)
{
    Listing& list = ListOf(tab);
    // Holds indices into `entries`, so it has to be rebuilt whenever an entry is added, removed or
    // moved. Entries whose item is not in the table are kept but not listed.
    list.shown.clear();
    for (size_t i = 0; i < list.entries.size(); ++i)
        if (ItemTable::Find(list.entries[i].item.itemId))
            list.shown.push_back(i);

    // The player's own entries are shown with the slots that are left.
    const bool hasSlots = tab == Tab::Sales && !list.entries.empty();
    // With 3 sales and a limit of 10, the list has 10 rows, 7 of them empty slots. Without any
    // sale there are no rows, which leaves the space to the message that nothing is on sale.
    const size_t count = hasSlots ? std::max(list.shown.size(), kRegistrationLimit) : list.shown.size();
    list.rows.SetItemCount(static_cast<int>(count));
    UpdateCountText();
}

void CUIAuctionHouse::SetRow(Tab tab, size_t row, std::optional<int> item)
{
    // Both lists draw into the same controls, so one in the background must not write over the
    // current one.
    if (tab != m_currentTab)
        return;
    const Listing& list = ListOf(tab);
    // An index within `shown` is an entry, one beyond it is a free slot, and no index at all means
    // that the row lies past the end of the list.
    if (item && *item < std::ssize(list.shown))
        m_rows[row].Show(list.entries[list.shown[static_cast<size_t>(*item)]]);
    else if (item)
        m_rows[row].ShowEmpty();
    else
        m_rows[row].Hide();
}

void CUIAuctionHouse::UpdateCountText()
{
    // Counts all sales, including those that the list leaves out for want of a table row.
    const size_t count = m_sales.entries.size();
    const size_t slots = std::max(count, kRegistrationLimit);
    m_entryCount->SetString(fmt::format(" {} / {} ", count, slots));
    // With 20 slots the text is white up to 4 entries, takes the second colour from 5 to 14 and
    // the third from 15 on.
    m_entryCount->SetColor(count < slots / 4           ? kWhite
                           : count < slots - slots / 4 ? kSomeSlotsUsed
                                                       : kFewSlotsLeft);
}

std::optional<AuctionEntry> CUIAuctionHouse::TakeEntryById(Tab tab, int32_t id)
{
    std::vector<AuctionEntry>& entries = ListOf(tab).entries;
    const auto found = std::ranges::find(entries, id, &AuctionEntry::entryId);
    if (found == entries.end())
        return std::nullopt;

    // Moved out before the erase, which destroys the element.
    AuctionEntry entry = std::move(*found);
    entries.erase(found);
    // The indices behind the erased entry have shifted, so the rows are rebuilt at once.
    RefreshRows(tab);
    return entry;
}

// ---- Waiting

void CUIAuctionHouse::Await()
{
    // Restarts the time limit that Tick watches. Each wait that begins here has to finish in
    // EndWaiting, which makes the controls usable again.
    m_answer.Restart();
    SetControlsEnabled(false);
    // Ends the animation of an earlier wait for a list; only AwaitList shows one.
    m_loading.Stop();
}

void CUIAuctionHouse::AwaitList()
{
    // Goes first, since it stops the animation that the next line starts.
    Await();
    m_loading.Start(kLoadingFrameSeconds);
    ShowListMessage(kTextLoading);
}

void CUIAuctionHouse::EndWaiting()
{
    m_answer.End();
    m_loading.Stop();
    SetControlsEnabled(true);
    const bool empty = m_currentTab != Tab::None && ListOf(m_currentTab).entries.empty();
    // The message appears only for an empty list, and 0 hides it. It also replaces the loading
    // text that AwaitList has put there.
    ShowListMessage(!empty ? 0 : m_currentTab == Tab::Search ? kTextNothingFound : kTextNothingOnSale);
    // The mark is cleared before the search starts, so one request leads to one search. It is
    // dropped as well if the player has gone to the sales in the meantime.
    if (std::exchange(m_searchAgain, false) && m_currentTab == Tab::Search)
        SearchFromInputs(1, m_sortOrder);
}

void CUIAuctionHouse::SetControlsEnabled(bool usable)
{
    // Both tab buttons are set alike here, so the current one is marked again afterwards by the
    // free function SelectTab.
    for (CJ8UIButton* button : {m_searchButton, m_registerButton, m_collectButton, m_pageButtons[0],
                                m_pageButtons[1], m_tabs[0], m_tabs[1]})
        button->SetUsable(usable);
    ::SelectTab(m_tabs, static_cast<int>(m_currentTab));
    for (CJ8UIString* page : m_pages)
        page->SetClickable(usable);
    for (AuctionRow& row : m_rows)
        row.SetUsable(usable);
}

void CUIAuctionHouse::ShowListMessage(int32_t textId)
{
    m_listMessage->SetString(textId == 0 ? "" : GetUIString(textId));
    m_listMessage->SetColor(kWhite);
    m_listMessage->SetVisible(textId != 0);
}

void CUIAuctionHouse::Tick()
{
    // A hidden window lets neither its time limit nor its animation advance.
    if (!IsVisible())
        return;
    // If no answer comes in time, the wait ends as it does with one, so the controls do not stay
    // locked.
    if (m_answer.HasRunOut())
        EndWaiting();
    else if (m_loading.Tick())
        m_loading.Start(kLoadingFrameSeconds);
    CJ8UIBase::Tick();
}

// ---- Input

bool CUIAuctionHouse::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const bool press = message == UIMessage::IconLeftPress || message == UIMessage::IconRightPress;
    // Only a left or right press on an icon that belongs to the register panel is taken here; all
    // else goes to the base class.
    if (!press || !m_registerPanel.Is(sender))
        return CJ8UIBase::ReceiveMessage(sender, message);
    DropOnSale();
    return true;
}

MouseResult CUIAuctionHouse::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // Without a current tab there is no list to scroll or to drop on.
    if (TakesMouse() && m_currentTab != Tab::None)
    {
        ListOf(m_currentTab).rows.TakeWheel(*m_listArea, point);
        // The button is also released at the end of dragging the window itself, which must not
        // count as dropping an item.
        if ((flags & mouse::kLeftRelease) && GetState() != UIState::Dragged)
            ReleaseAt(point);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
