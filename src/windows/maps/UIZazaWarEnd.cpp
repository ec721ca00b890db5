/*
 * Ranks the fighters of a war by side, or the guilds, in one list that shows twenty rows at a
 * time. ShowSideRanking or ShowGuildRanking fills the vectors, and m_forGuilds then decides which
 * of them SetOrder, FillRow and MouseProc work on. The rows hold no data of their own: m_list asks
 * FillRow for the entry at an index, so it is reset when other entries are shown and refreshed
 * when only their order changes. Load has to run first, as it binds the controls.
 */
#include "windows/maps/UIZazaWarEnd.h"

#include "base/CodePage.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/WarSides.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextTitle = 419;
// In the order of the columns and of Order: name, damage, grade, kills.
constexpr int32_t kTextHeadings[] = {420, 421, 110, 422};
constexpr int32_t kTextGuildHeadings[] = {730, 731, 732};
constexpr int32_t kTextWinners[] = {424, 425};
constexpr int32_t kTextBeforeTitle = 605;
constexpr int32_t kTableTextWinners[] = {338, 339};

constexpr Color kRowColour = 0xFFCAC4B0;
constexpr Color kOwnRowColour = 0xFFBFB303;

template <class Entry>
std::string SortableName(const Entry& entry)
{
    // Code page 949 has two-byte characters whose second byte can look like an ASCII letter, so
    // the lowering must know the code page.
    return cp949::ToLower(entry.name);
}
}  // namespace

bool CUIZazaWarEnd::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaWarEnd");
    bind.Text("String_Text").Caption(GetUIString(kTextTitle));
    m_sideMarks = bind.Controls<2>("image_%d").Hide();
    m_sideNames = {bind.Text("String_Jung"), bind.Text("String_Sa")};
    for (size_t i = 0; i < m_sideNames.size(); ++i)
        m_sideNames[i]->SetString(GetUIString(kTextWarSides[i]));
    m_winLine = bind.Text("String_Win");
    // The column number is cast straight to Order, so the values of Order must follow the columns
    // from 0.
    m_headings = bind.Buttons<kColumnCount>("Btn_sort_%d").OnClick([this](int column) {
        SetOrder(static_cast<Order>(column));
    });
    for (size_t i = 0; i < kColumnCount; ++i)
        m_headings[i]->SetText(GetUIString(kTextHeadings[i]));
    bind.Button("Btn_Ok").Caption(GetUIString(kTextClose)).OnClick([] {
        g_pUIHandler->GetUIZazaHome()->CloseResult();
    });

    for (size_t i = 0; i < kRowCount; ++i)
        m_rows[i] = {
            bind.Text(fmt::format("String_Name_{}", i)), bind.Text(fmt::format("String_Damage_{}", i)),
            bind.Text(fmt::format("String_Grade_{}", i)), bind.Text(fmt::format("String_Kill_{}", i))};
    m_list.Attach(*this, *bind.ScrollBar("Scroll"), kRowCount,
                  [this](int row, auto item) { FillRow(static_cast<size_t>(row), item); });
    m_list.Reset(0);
    return true;
}

MouseResult CUIZazaWarEnd::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse())
    {
        for (size_t side = 0; side < m_sideNames.size(); ++side)
            if (!m_forGuilds && (flags & mouse::kLeftPress) && m_sideNames[side]->IsIn(point))
                SelectSide(side);
        m_list.TakeWheel(*this, point);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIZazaWarEnd::SetTitleText(std::string_view text)
{
    // Replaces the whole line and takes the winner from m_winner, so ShowSideRanking has to come
    // first. A winner of 0 picks text 338, any other 339.
    m_winLine->SetString(fmt::format("{}{}[{}]", GetTableString(kTableTextWinners[m_winner != 0]),
                                     GetUIString(kTextBeforeTitle), text));
}

void CUIZazaWarEnd::SetOrder(Order order)
{
    m_order = order;
    // Only the shown side is sorted; the other keeps its order until a heading is clicked while it
    // is shown.
    if (m_forGuilds)
        SortGuilds();
    else
        SortSide(m_shownSide);
    m_list.Refresh();
}

void CUIZazaWarEnd::FillRow(size_t row, std::optional<int> item)
{
    const Row& texts = m_rows.at(row);
    // Rows beyond the last entry are blanked, or they would keep the text of a longer list.
    if (!item)
        return SetRow(texts, {}, false);

    const auto index = static_cast<size_t>(*item);
    if (!m_forGuilds)
    {
        const Fighter& fighter = ShownSide().at(index);
        return SetRow(texts,
                      {fighter.name, std::to_string(fighter.damage), std::to_string(fighter.grade),
                       std::to_string(fighter.kills)},
                      fighter.name == g_pMyPlayer->GetName());
    }
    const Guild& guild = m_guilds.at(index);
    // The player's guild is known by number but the ranking goes by name, so the mark supplies the
    // name. Without a mark no row is highlighted.
    const MunpaMark* own = g_pMunpaDataMgr->FindMunpaMark(g_pMyPlayer->m_iMunpaId);
    SetRow(texts,
           {guild.name, std::to_string(guild.values[0]), std::to_string(guild.values[1]),
            std::to_string(guild.values[2])},
           own && own->strName == guild.name);
}

void CUIZazaWarEnd::SetRow(const Row& row, const std::array<std::string, kColumnCount>& texts, bool isOwn)
{
    for (size_t column = 0; column < kColumnCount; ++column)
    {
        row[column]->SetString(texts[column]);
        row[column]->SetColor(isOwn ? kOwnRowColour : kRowColour);
    }
}

// ---- The fighters of both sides

void CUIZazaWarEnd::ShowSideRanking(uint8_t winner, const std::vector<Fighter>& fighters)
{
    m_winner = winner;
    m_winLine->SetString(GetUIString(kTextWinners[winner != 0]));
    // Side 1 goes to index 0 and side 2 to index 1. The vectors are added to, not cleared, so a
    // window takes one ranking.
    for (const Fighter& fighter : fighters)
        if (fighter.side == 1 || fighter.side == 2)
            m_sides.at(fighter.side - 1U).push_back(fighter);
    for (size_t side = 0; side < m_sides.size(); ++side)
    {
        // Grades follow from the order, which is still by damage here: damages of 500 and 900 get
        // the grades 2 and 1. Later sorts move the fighters but keep their grades.
        SortSide(side);
        for (int grade = 1; Fighter & fighter : m_sides[side])
            fighter.grade = grade++;
    }

    // Whoever belongs to neither side sees the second one, unmarked.
    const uint8_t ownSide = g_pMyPlayer->m_byFaction;
    if (ownSide == 1 || ownSide == 2)
        return SelectSide(ownSide - 1U);
    m_list.Reset(static_cast<int>(ShownSide().size()));
}

void CUIZazaWarEnd::SelectSide(size_t side)
{
    // The visible mark tells that the side is already shown. Load hides both marks, so the first
    // selection goes through.
    if (m_sideMarks.at(side)->IsVisible())
        return;
    m_shownSide = side;
    for (size_t i = 0; i < m_sideMarks.size(); ++i)
        m_sideMarks[i]->SetVisible(i == side);
    m_list.Reset(static_cast<int>(ShownSide().size()));
}

void CUIZazaWarEnd::SortSide(size_t side)
{
    // For figures that fall, a and b are exchanged in the tuples: with damages of 900 and 500 the
    // test is 500 < 900, so 900 comes first. Names and grades rise.
    const auto isBefore = [order = m_order](const Fighter& a, const Fighter& b) {
        switch (order)
        {
        case Order::Name:
            return std::tuple(SortableName(a), a.grade, b.damage) <
                   std::tuple(SortableName(b), b.grade, a.damage);
        case Order::Damage:
            return std::tuple(b.damage, a.grade, b.kills) < std::tuple(a.damage, b.grade, a.kills);
        case Order::Grade: return std::tuple(a.grade, b.damage) < std::tuple(b.grade, a.damage);
        case Order::Kills:
            return std::tuple(b.kills, b.damage, a.grade) < std::tuple(a.kills, a.damage, b.grade);
        }
        return false;
    };
    std::ranges::stable_sort(m_sides.at(side), isBefore);
}

// ---- The guilds

void CUIZazaWarEnd::ShowGuildRanking(const std::string& title, std::vector<Guild> guilds)
{
    m_forGuilds = true;
    for (size_t i = 0; i < m_sideNames.size(); ++i)
    {
        m_sideMarks[i]->SetVisible(false);
        m_sideNames[i]->SetVisible(false);
    }
    if (!title.empty())
        m_winLine->SetString(title);
    for (size_t i = 0; i < std::size(kTextGuildHeadings); ++i)
        m_headings[i]->SetText(GetUIString(kTextGuildHeadings[i]));

    // Only members of a guild are told of the others.
    if (g_pMyPlayer->m_iMunpaId == kNoGuild)
        return;
    m_guilds = std::move(guilds);
    m_order = Order::Grade;  // until a heading is clicked, the second figure decides
    SortGuilds();
    m_list.Reset(static_cast<int>(m_guilds.size()));
}

void CUIZazaWarEnd::SortGuilds()
{
    const auto isBefore = [order = m_order](const Guild& a, const Guild& b) {
        if (order == Order::Name)
            return SortableName(a) < SortableName(b);
        // Damage, Grade and Kills are 1 to 3 and index the values 0 to 2. Name, being 0, has to be
        // dealt with before, or the subtraction would wrap around.
        const size_t value = static_cast<size_t>(order) - 1;
        return a.values.at(value) > b.values.at(value);
    };
    std::ranges::stable_sort(m_guilds, isBefore);
}
