// The search panel of the auction house, the columns by which it sorts and its pages.
#include "windows/items/UIAuctionHouse.h"

#include "ui/ChildBinder.h"
#include "ui/J8UITree.h"
#include "windows/shell/Money.h"

namespace
{
constexpr int kMarkBelowTitle = 7;  // pixels
constexpr Color kChosenColour = 0xFFFFFF00;

// The fields: a name, the fewest and the most upgrades, the lowest and the highest price.
constexpr int kName = 0;

bool IsPrice(int input)
{
    return input >= 3;
}

bool IsLowest(int input)
{
    return input % 2 == 1;
}

int64_t GetBound(const AuctionSearchCriteria& search, int input)
{
    const AuctionRange& range = IsPrice(input) ? search.prices : search.upgrades;
    return IsLowest(input) ? range.GetLowest() : range.GetHighest();
}
}  // namespace

// ---- What to search for

void CUIAuctionHouse::BeginEdit(int index)
{
    EndEdits();
    Input& input = m_inputs[static_cast<size_t>(index)];
    // An empty field means a limit, which would only be in the way of the typing.
    const bool isEmpty = input.value->GetString().empty();
    input.text.Begin(isEmpty          ? ""
                     : index == kName ? m_criteria.name
                                      : std::to_string(GetBound(m_criteria, index)));
}

void CUIAuctionHouse::EndEdits()
{
    for (Input& input : m_inputs)
        input.text.End();
}

void CUIAuctionHouse::CommitEdit(int index, const std::string& text)
{
    CJ8UIString& value = *m_inputs[static_cast<size_t>(index)].value;
    if (index == kName)
    {
        m_criteria.name = text;
        value.SetString(text);
        return;
    }

    AuctionRange& range = IsPrice(index) ? m_criteria.prices : m_criteria.upgrades;
    if (!(IsLowest(index) ? range.TypeLowest(text) : range.TypeHighest(text)))
        return;
    const int64_t bound = GetBound(m_criteria, index);
    value.SetString(text.empty() ? "" : IsPrice(index) ? FormatMoney(bound) : std::to_string(bound));
}

void CUIAuctionHouse::FinishEdit(int index)
{
    Input& input = m_inputs[static_cast<size_t>(index)];
    if (!input.text.IsOpen())
        return;
    CommitEdit(index, input.field->GetString());
    input.text.End();
}

// A click beside an open field takes over what has been typed, and one on a closed field opens it.
void CUIAuctionHouse::ReleaseAt(Point point)
{
    for (int i = 0; i < std::ssize(m_inputs); ++i)
        if (!m_inputs[static_cast<size_t>(i)].field->IsIn(point))
            FinishEdit(i);
    for (int i = 0; i < std::ssize(m_inputs) && m_currentTab == Tab::Search; ++i)
    {
        const Input& input = m_inputs[static_cast<size_t>(i)];
        if (!input.text.IsOpen() && input.field->IsIn(point))
            return BeginEdit(i);
    }
}

// ---- Searching

void CUIAuctionHouse::SearchFromInputs(int32_t page, int16_t order)
{
    if (page > m_pageCount)
        return;

    // The tree and the titles search at the press, before its release has closed the field.
    for (int i = 0; i < std::ssize(m_inputs); ++i)
        FinishEdit(i);
    AuctionSearchCriteria search = m_criteria;
    const UITreeNode* node = m_tree->GetSelectedNode();
    search.category = static_cast<uint8_t>(node ? node->id : 0);
    search.sortOrder = order;
    search.options = {m_options[0]->IsChecked(), m_options[1]->IsChecked()};
    search.page = search.IsSameSearch(m_lastCriteria) ? page : 1;
    SendSearch(search);
}

// A click on a closed group only opens it.
void CUIAuctionHouse::SearchFromTree()
{
    UITreeNode* node = m_tree->GetSelectedNode();
    if (!node || node->id == m_lastCriteria.category || (node->HasChildren() && node->expanded))
        return;
    SearchFromInputs(1, m_sortOrder);
    m_tree->FocusOn(*node);
}

void CUIAuctionHouse::SendSearch(const AuctionSearchCriteria& search)
{
    m_searchAgain = m_answer.IsOut();
    if (m_searchAgain || !Send(search.ToRequest()))
        return;
    m_lastCriteria = search;
    m_results.entries.clear();
    ShowList(Tab::Search);
    AwaitList();
}

// ---- Sorting

void CUIAuctionHouse::SortBy(int column)
{
    if (m_currentTab != Tab::Search || m_answer)
        return;

    const auto order = static_cast<int16_t>(std::abs(m_sortOrder) == column ? -m_sortOrder : column);
    if (!m_results.entries.empty())
        return SearchFromInputs(m_currentPage, order);
    m_sortOrder = order;
    SetSortMark();
}

void CUIAuctionHouse::SetSortMark()
{
    const int column = m_currentTab == Tab::Search ? std::abs(m_sortOrder) - 1 : -1;
    for (int i = 0; i < std::ssize(m_titles); ++i)
        m_titles[static_cast<size_t>(i)]->SetColor(i == column ? kChosenColour : kWhite);
    for (CJ8UIBase* mark : m_sortMarks)
        mark->SetVisible(false);
    if (column < 0)
        return;

    const CJ8UIString& title = *m_titles[static_cast<size_t>(column)];
    const int textWidth = title.GetTextSize().width;
    const int width = textWidth > 0 ? (title.GetWidth() + textWidth) / 2 : title.GetWidth();
    CJ8UIBase& mark = *m_sortMarks[m_sortOrder > 0 ? 0 : 1];
    mark.SetPos(title.GetPos() + Point{width, kMarkBelowTitle});
    mark.SetVisible(true);
}

// ---- Pages

void CUIAuctionHouse::GoToPage(int page)
{
    if (page < 1 || page == m_currentPage || page > m_pageCount)
        return;
    AuctionSearchCriteria search = m_lastCriteria;
    search.page = page;
    SendSearch(search);
}

void CUIAuctionHouse::SetPageButtons()
{
    const int second = std::max(m_currentPage, 2);
    m_shownPages = {second - 1, second, second + 1};
    if (m_pageCount == 1)
        m_shownPages = {0, 1, 0};
    else if (m_shownPages[2] > m_pageCount)
        m_shownPages[2] = 0;

    for (size_t i = 0; i < m_pages.size(); ++i)
    {
        m_pages[i]->SetString(m_shownPages[i] > 0 ? std::to_string(m_shownPages[i]) : "");
        m_pages[i]->SetColor(m_shownPages[i] == m_currentPage ? kChosenColour : kWhite);
        m_pages[i]->SetVisible(m_currentTab == Tab::Search);
    }
    for (CJ8UIButton* button : m_pageButtons)
        button->SetVisible(m_currentTab == Tab::Search);
}
