/*
 * Runs a window with two forms, which register a name or raise its amount, and a list of names in
 * pages. Load sorts the controls into form parts and list parts, so that ShowTab can show one set
 * and hide the other. A form goes from Ask through a yes-or-no question to SendRequest, and
 * OnRequestAnswer ends the wait. The list comes in through SetList and UpdateEntry, lives in
 * m_entries and is drawn by ShowPage.
 */
#include "windows/maps/UIPKSystem.h"

#include "base/CodePage.h"
#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/Tabs.h"
#include "ui/UIMsgBox.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"

#include <fmt/format.h>

#include <compare>

namespace
{
constexpr int32_t kTextGrade = 110;
constexpr int32_t kTextTitle = 267;
constexpr int32_t kTextName = 268;
constexpr int32_t kTextAmount = 269;
constexpr int32_t kTextEarlierPages = 270;
constexpr int32_t kTextLaterPages = 271;
constexpr int32_t kTextFirstTab = 272;
constexpr int32_t kTextRequest = 275;
constexpr int32_t kTextFirstOfForm = 276;
constexpr int32_t kTextFirstOfOption = 279;

constexpr int32_t kTableTextFirstGrade = 342;
constexpr int32_t kTableTextShare = 387;
constexpr int32_t kTableTextAfterShare = 388;
constexpr int32_t kTableTextLowLimit = 391;
constexpr int32_t kTableTextMiddleLimit = 392;
constexpr int32_t kTableTextHighLimit = 393;

constexpr int32_t kMessageNameTooLong = 10008;
constexpr int32_t kMessageAskRegister = 32007;
constexpr int32_t kMessageAskRaise = 32008;
constexpr int32_t kMessageRegistered = 32009;
constexpr int32_t kMessageRaised = 32010;
constexpr int32_t kMessageNoName = 32031;
constexpr int32_t kMessageStillAsking = 32033;

constexpr size_t kLongestName = 20;

constexpr Color kGradeColours[] = {0xFFFF0000, 0xFFFFA500, kWhite};
constexpr Color kCurrentPageColour = 0xFFFF0000;
}  // namespace

CUIPKSystem::CUIPKSystem() : CJ8UIBase(Escape::Closes) {}

bool CUIPKSystem::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPKSystem");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    bind.Button("Button_Cancel").OnClick([this] { SetVisible(false); });
    m_tabs = bind.Buttons<3>("ButtonTap_%d").OnClick([this](int tab) { ShowTab(static_cast<Tab>(tab)); });
    // The tabs take the texts 272, 273 and 274 in turn.
    for (int32_t text = kTextFirstTab; CJ8UIButton * tab : m_tabs)
        tab->SetText(GetUIString(text++));
    // BindForm and BindList append to these, so a second load must not find the old pointers in
    // them.
    m_formParts.clear();
    m_listParts.clear();
    BindForm(bind);
    BindList(bind);
    // Writes into m_references, which BindForm has filled.
    ReadThresholds();
    return true;
}

void CUIPKSystem::BindForm(const ChildBinder& bind)
{
    CJ8UIBase* const panel = bind.Control("ImageTap_0");
    const ChildBinder texts = bind.Within(*panel);
    m_check = texts.Control("Image_Check");
    texts.Text("Text_String_0").Caption(GetUIString(kTextName));
    // These take texts 276 to 278. The next loop goes through 279 to 284 three times, once for
    // each option: Text_String_10 has i = 6 and starts again at 279.
    for (int32_t i = 1; i <= 3; ++i)
        texts.Text(fmt::format("Text_String_{}", i)).Caption(GetUIString(kTextFirstOfForm + i - 1));
    // Each option has the same words between its numbers.
    for (int32_t i = 0; i < 18; ++i)
        texts.Text(fmt::format("Text_String_{}", 4 + i)).Caption(GetUIString(kTextFirstOfOption + i % 6));

    m_name = bind.Edit("Edit_Name").On(UIMessage::EditEnter, [this] { Ask(); });
    m_name->TakeName();
    m_optionAreas = bind.Areas<3>("AreaCheck_%d").On(UIMessage::IconLeftPress, [this](int option) {
        SelectOption(option);
    });
    // Whatever is in this list appears and disappears with the two form tabs, so a new control of
    // the form belongs here too.
    m_formParts = {
        panel, m_name, bind.Button("Button_0").Caption(GetUIString(kTextRequest)).OnClick([this] { Ask(); }),
        bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); })};
    m_formParts.insert(m_formParts.end(), m_optionAreas.begin(), m_optionAreas.end());
    for (size_t row = 0; row < m_references.size(); ++row)
    {
        // The row is filled in here and the %d is left for the column, as in "TextRef_1_%d".
        m_references[row] = bind.Texts<3>(fmt::format("TextRef_{}_%d", row));
        m_formParts.insert(m_formParts.end(), m_references[row].begin(), m_references[row].end());
    }
}

void CUIPKSystem::BindList(const ChildBinder& bind)
{
    CJ8UIBase* const panel = bind.Control("ImageTap_1");
    const ChildBinder texts = bind.Within(*panel);
    // In the order of String_0 to String_4.
    const int32_t captions[] = {kTextName, kTextAmount, kTextGrade, kTextEarlierPages, kTextLaterPages};
    for (int i = 0; const int32_t caption : captions)
        texts.Text(fmt::format("String_{}", i++)).Caption(GetUIString(caption));

    m_listParts = {panel, bind.Button("Button_2").Caption(GetUIString(kTextClose)).OnClick([this] {
                       SetVisible(false);
                   })};
    const auto addAll = [this](const auto& parts) {
        m_listParts.insert(m_listParts.end(), parts.begin(), parts.end());
    };
    // The number of the area is used as the Order, so the two must stay in the same sequence.
    addAll(bind.Areas<3>("Area_%d").On(UIMessage::IconLeftPress,
                                       [this](int column) { SetSortType(static_cast<Order>(column)); }));
    addAll(bind.Areas<2>("AreaPage_%d").On(UIMessage::IconLeftPress, [this](int arrow) {
        SetPageGroup(arrow == 0 ? -kPageNumbers : kPageNumbers);
    }));
    for (int i = 0; Row & row : m_rows)
    {
        const auto columns = bind.Texts<3>(fmt::format("TextPreparation_{}_%d", i++));
        row = {columns[0], columns[1], columns[2]};
        addAll(columns);
    }
    m_pageNumbers = bind.Texts<kPageNumbers>("TextPage_%d").On(UIMessage::TextLeftPress, [this](int number) {
        // Pages count from 0. If ten numbers are shown and page 23 is open, the group starts at
        // 20, and a press on the number at index 4 leads to page 24.
        ChoosePage(m_pages.page / kPageNumbers * kPageNumbers + number);
    });
    addAll(m_pageNumbers);
    for (CJ8UIString* number : m_pageNumbers)
        number->SetClickable(true);
}

// An option's row has the least amount, in ten thousands, the days and the hours.
void CUIPKSystem::ReadThresholds()
{
    // A text that is no number counts as 0.
    const auto read = [](int32_t id) { return ParseNumber<int64_t>(Trim(GetTableString(id))).value_or(0); };
    const int64_t high = read(kTableTextHighLimit);
    const int64_t middle = read(kTableTextMiddleLimit);
    const int64_t low = read(kTableTextLowLimit);
    // Each limit is shared out over the hours of its row, 4, 2 or 1, and then put in ten
    // thousands. A high limit of 10000000 shows as 250, which is 2500000 for each of four hours.
    const int64_t numbers[3][3] = {{high / 40000, 0, 4}, {middle / 20000, 0, 2}, {low / 10000, 0, 1}};
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            m_references[row][column]->SetNumber(numbers[row][column]);
    // The same shares without the ten thousands. Classify grades amounts by them.
    m_leastForHigh = high / 4;
    m_leastForMiddle = middle / 2;
}

// With listOnly the two form tabs can't be used. The flag also keeps a double click in MouseProc
// from opening a form, and hiding the window clears it.
void CUIPKSystem::SetMode(bool listOnly)
{
    m_listOnly = listOnly;
    for (const Tab tab : {Tab::Register, Tab::Raise})
        m_tabs.at(static_cast<size_t>(tab))->SetUsable(!listOnly);
    SetVisible(true);
}

// Opens on the list each time. The entries are sorted first, because UpdateEntry changes amounts
// without moving anything.
void CUIPKSystem::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
    {
        Sort();
        return ShowTab(Tab::List);
    }
    m_name->SetString("");
    m_name->KillFocus();
    // The wait ends with the window, or Ask would still refuse when it is opened again.
    m_request.End();
    m_listOnly = false;
}

void CUIPKSystem::ShowTab(Tab tab)
{
    const bool list = tab == Tab::List;
    m_tab = tab;
    SelectTab(m_tabs, static_cast<int>(tab));
    for (CJ8UIBase* part : m_formParts)
        part->SetVisible(!list);
    for (CJ8UIBase* part : m_listParts)
        part->SetVisible(list);
    if (list)
        return ShowPage();
    m_name->SetFocus();
    // The first option is only a default. One chosen earlier stays when the tab changes.
    if (!m_option)
        SelectOption(0);
}

MouseResult CUIPKSystem::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While a message is in the way, the window takes the mouse itself and its controls get
    // nothing.
    if (TakesMouse() && IsIn(point) && IsMessageInTheWay())
        return kMouseTaken;
    if (TakesMouse() && (flags & mouse::kLeftDoubleClick) && m_tab == Tab::List && !m_listOnly)
    {
        const auto row =
            std::ranges::find_if(m_rows, [&](const Row& each) { return each.name->IsIn(point); });
        // Rows without an entry have an empty name and can't be chosen.
        if (row != m_rows.end() && !row->name->GetString().empty())
        {
            ShowTab(Tab::Raise);
            m_name->SetString(row->name->GetString());
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// ---- The form

void CUIPKSystem::SelectOption(int option)
{
    m_option = static_cast<uint8_t>(option);
    // One check mark serves all three options and moves to the area of the chosen one.
    m_check->SetPos(m_optionAreas.at(*m_option)->GetPos());
}

void CUIPKSystem::Ask()
{
    if (m_request.IsOut())
        return void(g_pMsgMgr->ShowMessage(kMessageStillAsking));

    // The tab and the name are noted before the question, because the player may change both
    // before answering. OnRequestAnswer uses the same copies for its message.
    m_requestedTab = m_tab;
    m_requestedName = m_name->GetString();
    const auto send = [this] { SendRequest(); };
    if (m_tab == Tab::Raise)
        return void(AskYesNo(*this, kMessageAskRaise, m_requestedName, send));
    // The share and the message are joined first, and the name is put into the whole text.
    const std::string text = GetTableString(kTableTextShare) + " 25%" + GetTableString(kTableTextAfterShare) +
                             GetMessageText(kMessageAskRegister);
    AskYesNoWithText(*this, kMessageAskRegister, MessageArg(m_requestedName).PutInto(text), send);
}

// Runs after the player has said yes, and only here is the name checked. Its length is counted in
// bytes. The wait begins only if the command went out, so a failed one doesn't block the next try.
void CUIPKSystem::SendRequest()
{
    const std::string& name = m_requestedName;
    if (name.empty() || name.size() > kLongestName)
        g_pMsgMgr->ShowMessage(name.empty() ? kMessageNoName : kMessageNameTooLong);
    else if (SendCommand(Request(Command::PK, PKSub::Register)
                             .Text8(name)
                             .U8(static_cast<uint8_t>(m_requestedTab))
                             .U8(m_option.value_or(0))))
        m_request.Begin();
}

void CUIPKSystem::OnRequestAnswer(bool accepted)
{
    m_request.End();
    // After a refusal the window stays open with the name in it.
    if (!accepted)
        return;
    g_pMsgMgr->ShowMessage(m_requestedTab == Tab::Register ? kMessageRegistered : kMessageRaised,
                           m_requestedName);
    SetVisible(false);
}

// ---- The list

CUIPKSystem::Grade CUIPKSystem::Classify(int64_t amount) const
{
    // An amount equal to a threshold belongs to the higher grade: with thresholds of 500000 and
    // 2500000, 499999 is low, 500000 middle and 2500000 high.
    if (amount < m_leastForMiddle)
        return Grade::Low;
    return amount < m_leastForHigh ? Grade::Middle : Grade::High;
}

// The chosen column decides first and the other two break ties. Names ascend whatever their case,
// and amounts descend because b is compared with a. Sorted by name, "Abe" and "abe" are equal, so
// the larger amount goes first. Entries equal in all three give false, as the sort requires.
bool CUIPKSystem::IsBefore(const Entry& a, const Entry& b) const
{
    const auto byName = cp949::ToLower(a.name) <=> cp949::ToLower(b.name);
    const auto byAmount = b.amount <=> a.amount;
    const auto byGrade = Classify(a.amount) <=> Classify(b.amount);
    const auto orders = m_order == Order::Name     ? std::array{byName, byAmount, byGrade}
                        : m_order == Order::Amount ? std::array{byAmount, byName, byGrade}
                                                   : std::array{byGrade, byName, byAmount};
    const auto decides = std::ranges::find_if(orders, [](auto order) { return std::is_neq(order); });
    return decides != orders.end() && std::is_lt(*decides);
}

void CUIPKSystem::SetSortType(Order order)
{
    m_order = order;
    Sort();
    ShowPage();
}

void CUIPKSystem::Sort()
{
    std::ranges::stable_sort(m_entries, [this](const Entry& a, const Entry& b) { return IsBefore(a, b); });
}

// Adds to the list instead of replacing it. A name already there gives way to its new entry, and
// if a name comes twice the later one counts.
void CUIPKSystem::SetList(const std::vector<Entry>& entries)
{
    for (const Entry& entry : entries)
    {
        std::erase_if(m_entries, [&](const Entry& old) { return old.name == entry.name; });
        m_entries.push_back(entry);
    }
    Sort();
    ShowPage();
}

void CUIPKSystem::UpdateEntry(const Entry& entry)
{
    const auto old = std::ranges::find(m_entries, entry.name, &Entry::name);
    if (old == m_entries.end())
        return;
    // An amount of 0 takes the name off the list. Names not on it are ignored above.
    if (entry.amount == 0)
        m_entries.erase(old);
    else
        old->amount = entry.amount;
    ShowPage();
}

void CUIPKSystem::ShowPage()
{
    // The count has to be current before Shown and First are used, since they decide which entries
    // are read.
    m_pages.SetCount(static_cast<int>(m_entries.size()));
    for (int i = 0; i < kRowCount; ++i)
        ShowRow(m_rows.at(static_cast<size_t>(i)),
                i < m_pages.Shown() ? &m_entries.at(static_cast<size_t>(m_pages.First() + i)) : nullptr);
    for (int page = m_pages.page / kPageNumbers * kPageNumbers; CJ8UIString * number : m_pageNumbers)
    {
        // Coloured before the increment, since pages count from 0 but are shown from 1. With
        // groups of ten and page 12 open, the numbers are 11 to 20 and 13 is coloured.
        number->SetColor(page == m_pages.page ? kCurrentPageColour : kWhite);
        number->SetNumber(++page);
    }
}

void CUIPKSystem::ShowRow(const Row& row, const Entry* entry) const
{
    // A row without an entry counts as low only to have a colour, as its texts are empty.
    const Grade grade = entry ? Classify(entry->amount) : Grade::Low;
    row.name->SetString(entry ? entry->name : "");
    row.amount->SetString(entry ? FormatMoney(entry->amount) : "");
    row.grade->SetString(entry ? GetTableString(kTableTextFirstGrade + static_cast<int32_t>(grade)) : "");
    row.grade->SetColor(kGradeColours[static_cast<size_t>(grade)]);
}

// A page past the end is turned down, so numbers without a page do nothing.
void CUIPKSystem::ChoosePage(int page)
{
    if (page < m_pages.PageCount() && m_pages.ShowPage(page))
        ShowPage();
}

// Goes to the first page of the next or previous group: with groups of ten, page 12 leads to 20 or
// to 0.
void CUIPKSystem::SetPageGroup(int by)
{
    const int first = (m_pages.page + by) / kPageNumbers * kPageNumbers;
    // Tested before the division, which rounds towards zero: from page 4 back, -6 would become
    // page 0 and the arrow would jump there.
    if (m_pages.page + by >= 0)
        ChoosePage(first);
}
