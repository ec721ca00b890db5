/*
 * Shows the player's guild and a sortable, scrolling list of its members. SetVisible fills
 * everything on opening; afterwards Tick and MouseProc call Follow, which refreshes the window
 * when the change counters of g_OwnGuild have moved. ListMembers keeps two index lists: m_sorted
 * orders all members, and m_listed holds those that pass the online filter. The row list counts
 * its items in m_listed and has FillRow draw each row, with MemberOf leading from an item back to
 * the member. These indices hold only as long as the member vector keeps its order, so a changed
 * list drops the selection before it is sorted again.
 */
#include "windows/community/UIMunpaSimple_ex.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIMunpaBoard.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

#include <numeric>

namespace
{
constexpr int32_t kTextOnline = 16;
constexpr int32_t kTextPower = 311;
constexpr int32_t kTextNoGuild = 550;
constexpr int32_t kTextLeave = 302;
constexpr int32_t kTextDissolve = 304;
// Indexed by g_OwnGuild.grade; ShowGuild checks the range first.
constexpr int32_t kTextGrades[] = {482, 67, 481, 480, 479, 478};
constexpr int32_t kTextHeaders[] = {254, 34, 7, 255};
// Indexed by Button, so the order must follow that enum. kClose comes after kLeave and has no
// entry here, so Load sets no text on it.
constexpr int32_t kTextButtons[] = {303, 256, 542, 307, 467, kTextLeave};
constexpr int32_t kTextMenu[] = {24, 93, 778, 332};
constexpr std::pair<std::string_view, int32_t> kFixedTexts[] = {
    {"sz_fix_0", 313}, {"sz_fix_1", 301}, {"sz_alldisplay", 724}};

constexpr int32_t kTableTextTens = 265;
constexpr int32_t kTableTextUnits = 266;
constexpr int32_t kTableTextAboveHundred = 384;
constexpr int32_t kTableTextAboveTwoHundred = 677;

constexpr Color kSelected = 0xFFFFFF00;
constexpr Color kOnline = kWhite;
constexpr Color kOffline = 0xFF808080;
constexpr Color kCurrentHeader = 0xFFFFFF80;
constexpr Color kFormerHeader = 0xFFFF8040;
constexpr uint8_t kArrowAlpha = 128;

constexpr int kMemoLength = 50;

// Unlike on a plate, units and tens of the first hundred levels each have their word.
std::string FormatLevel(uint32_t level)
{
    const std::string& tens = GetTableString(kTableTextTens);
    const std::string& units = GetTableString(kTableTextUnits);
    // Level 7 gives "7" and the units word. Level 57 gives "5" with the tens word, then "7" with
    // the units word; level 100 still goes this way, with 10 tens and 0 units.
    if (level < 10)
        return fmt::format("{}{}", level, units);
    if (level <= 100)
        return fmt::format("{}{} {}{}", level / 10, tens, level % 10, units);

    const bool isHighest = level > 200;
    const std::string& rank = GetTableString(isHighest ? kTableTextAboveTwoHundred : kTableTextAboveHundred);
    // Counts the tens above the rank's base. Level 137 has 3 steps over 100 and 7 units, level 200
    // still has the lower rank with 10 steps, and level 215 has the higher rank with 1 step and 5
    // units. Level 105 has no steps, so the tens are left out.
    const uint32_t steps = (level - (isHighest ? 200 : 100)) / 10;
    if (steps == 0)
        return fmt::format("{} {}{}", rank, level % 10, units);
    return fmt::format("{} {}{} {}{}", rank, steps, tens, level % 10, units);
}

bool HasGuild()
{
    return g_pMyPlayer->m_iMunpaId != kNoGuild;
}
}  // namespace

CUIMunpaSimple_ex::CUIMunpaSimple_ex() : CJ8UIBase(Escape::Closes) {}

// ---- Loading

bool CUIMunpaSimple_ex::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaSimple_ex");
    // The menu's buttons use the same "btn_%d" names as the window's own, so they are bound within
    // their own parent.
    BindMenu(bind.Within("right_click"));
    m_buttons = bind.Buttons<kButtonCount>("btn_%d").OnClick(
        [this](int button) { OnButton(static_cast<Button>(button)); });
    for (size_t i = 0; i < std::size(kTextButtons); ++i)
        m_buttons[i]->SetText(GetUIString(kTextButtons[i]));
    m_buttons[kBoard]->SetVisible(false);

    m_lines = bind.Texts<4>("sz_change_%d");
    m_factions = bind.Controls<2>("image_%d");
    for (const auto& [id, text] : kFixedTexts)
        bind.Text(id)->SetString(GetUIString(text));
    BindList(bind);

    m_memoField = bind.Edit("edit");
    m_memoField->SetMaxLength(kMemoLength);
    m_memo.Bind(*this, nullptr, *m_memoField, [this](const std::string& text) { SendMemo(text); });
    return true;
}

void CUIMunpaSimple_ex::BindList(const ChildBinder& bind)
{
    m_showAll = bind.Button("btn_check").OnClick([this] {
        const int first = m_rows.GetFirstItem();
        m_rows.Select(std::nullopt);
        ListMembers(false);
        // A place that the shorter list lacks leads back to its top.
        if (m_rows.GetFirstItem() != first)
            m_rows.ScrollTo(0);
    });
    m_showAll->SetChecked(true);

    for (size_t i = 0; i < kRowCount; ++i)
    {
        Row& row = m_rowParts[i];
        row.base = bind.Control(fmt::format("base_userinfo_{}", i));
        // The parts have the same names in each row, so they are looked up inside the row's base.
        const ChildBinder parts = bind.Within(*row.base);
        row.texts = {parts.Text("sz_class"), parts.Text("sz_name"), parts.Text("sz_level"),
                     parts.Text("sz_position")};
        row.memoIcon = parts.Control("image_memo").Hide();
    }
    bind.Control("sc_bg");
    m_listArea = bind.Control("area_member");
    m_rows.Attach(*this, *bind.ScrollBar("sc_member"), kRowCount,
                  [this](int row, std::optional<int> item) { FillRow(row, item); });

    m_headers = bind.Texts<kColumnCount>("sz_sort_%d");
    for (size_t i = 0; i < kColumnCount; ++i)
        m_headers[i]->SetString(GetUIString(kTextHeaders[i]));
    m_arrows = {bind.Control("sort_down").Hide(), bind.Control("sort_up").Hide()};
    for (CJ8UIBase* arrow : m_arrows)
        arrow->SetAlpha(kArrowAlpha);
}

void CUIMunpaSimple_ex::BindMenu(const ChildBinder& bind)
{
    m_menuButtons = bind.Buttons<kMenuButtonCount>("btn_%d").OnClick(
        [this](int button) { OnMenu(static_cast<MenuButton>(button)); });
    for (size_t i = 0; i < kMenuButtonCount; ++i)
        m_menuButtons[i]->SetText(GetUIString(kTextMenu[i]));
    // The menu itself is reached through its first button, so the buttons must be bound before
    // this.
    m_menu = m_menuButtons[0]->GetParent();
    m_menu->SetVisible(false);
}

// ---- Showing

void CUIMunpaSimple_ex::SetVisible(bool visible)
{
    // True only on the step from open to closed. Hiding a window that is already closed must not
    // move the donation window or hide the windows beside the guild's.
    const bool closes = std::exchange(m_isOpen, visible) && !visible;
    m_menu->SetVisible(false);
    m_memo.End();
    if (visible)
    {
        // The members may have changed while the window was closed, so an old selection could
        // point at somebody else.
        m_rows.Select(std::nullopt);
        ShowGuild();
        ListMembers(true);
    }
    else if (closes)
    {
        if (auto* donation = g_pUIHandler->Existing<CUIDonation>())
            donation->SetPos(GetPos());
        HideWindows(while_open::kBesideGuild);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIMunpaSimple_ex::Tick()
{
    if (!IsVisible())
        return;
    if (g_pMyPlayer->IsDyingOrDead())
        return Close();
    Follow();
    CJ8UIBase::Tick();
}

void CUIMunpaSimple_ex::Follow()
{
    // This counter guards the next one: a move of listChanges is noticed only if changes has moved
    // as well.
    if (!Changed(m_changesSeen, g_OwnGuild.changes))
        return;
    const bool sortAgain = Changed(m_listChangesSeen, g_OwnGuild.listChanges);
    // Must come before ListMembers, which would otherwise carry the selection over by an index
    // that may now belong to another member.
    if (sortAgain)
        m_rows.Select(std::nullopt);
    ShowGuild();
    ListMembers(sortAgain);
}

void CUIMunpaSimple_ex::SetDateText(const std::string& text)
{
    m_dateText = text;
    m_lines[0]->SetString(text);
}

void CUIMunpaSimple_ex::ShowGuild()
{
    const bool isJust = g_pMyPlayer->m_byFaction == faction::kJustice;
    m_factions[0]->SetVisible(isJust);
    m_factions[1]->SetVisible(!isJust);
    ShowButtons();

    if (!HasGuild())
    {
        // Another guild's list begins as the first one did.
        m_headers[static_cast<size_t>(m_order.column)]->SetColor(kFormerHeader);
        // The header is recoloured before this line, while m_order still names it; MarkColumn only
        // colours the new one.
        m_order = {};
        m_showAll->SetChecked(true);
        m_lines[0]->SetString(m_dateText.empty() ? GetUIString(kTextNoGuild) : m_dateText);
        m_lines[1]->SetString("");
        m_lines[2]->SetString("");
        return;
    }
    // A grade beyond the six texts leaves the line empty.
    const bool hasGrade = g_OwnGuild.grade < std::size(kTextGrades);
    m_lines[0]->SetString(g_OwnGuild.name);
    m_lines[1]->SetString(hasGrade ? GetUIString(kTextGrades[g_OwnGuild.grade]) : "");
    m_lines[2]->SetString(fmt::format("{} : {}", GetUIString(kTextPower), g_OwnGuild.power));
}

void CUIMunpaSimple_ex::ShowButtons()
{
    for (const Button button : {kOfficials, kBoard, kDonation, kLeave})
        m_buttons[button]->SetUsable(HasGuild());
    m_buttons[kEmblem]->SetVisible(HasGuild() && IsGuildOfficial());
    m_buttons[kOfficials]->SetVisible(HasGuild() && IsGuildLeader());
    m_buttons[kLeave]->SetText(GetUIString(IsGuildLeader() ? kTextDissolve : kTextLeave));
}

// ---- The list

void CUIMunpaSimple_ex::ListMembers(bool sortAgain)
{
    MarkColumn();
    // The selection is a position in m_listed, so it is turned into a member index before that
    // list is rebuilt. With m_listed {4, 0, 2} and position 1 selected, the member index is 0; if
    // member 4 then drops out, the list is {0, 2} and position 0 is selected.
    const std::optional<int> selection = m_rows.GetSelection();
    const std::optional<int> selected =
        selection ? std::optional(m_listed[static_cast<size_t>(*selection)]) : std::nullopt;
    const std::vector<MunpaMember>& members = g_OwnGuild.members;
    // A different member count forces a new sort even when none was asked for, since m_sorted
    // would lack members or hold indices past the end. Otherwise the order stays, and nobody jumps
    // when only his state changes.
    if (sortAgain || m_sorted.size() != members.size())
    {
        m_sorted.resize(members.size());
        std::iota(m_sorted.begin(), m_sorted.end(), 0);
        m_order.Sort(m_sorted, members);
    }

    const auto isOnline = [](int index) {
        return g_OwnGuild.members[static_cast<size_t>(index)].online == MunpaMember::kOnline;
    };
    m_listed.clear();
    std::ranges::copy_if(m_sorted, std::back_inserter(m_listed),
                         [&](int index) { return m_showAll->IsChecked() || isOnline(index); });
    m_rows.SetItemCount(static_cast<int>(m_listed.size()));
    if (selected)  // it stays with its member, or goes with him
        m_rows.Select(static_cast<int>(std::ranges::find(m_listed, *selected) - m_listed.begin()));
    // The second number counts the listed members, not the whole guild. With 5 of 12 online it
    // reads 5 / 12 when all are shown and 5 / 5 when only those online are.
    m_lines[3]->SetString(HasGuild() ? fmt::format("{} : {} / {}", GetUIString(kTextOnline),
                                                   std::ranges::count_if(m_sorted, isOnline), m_listed.size())
                                     : "");
}

void CUIMunpaSimple_ex::FillRow(int row, std::optional<int> item)
{
    const Row& parts = m_rowParts[static_cast<size_t>(row)];
    // Null for a row without a member. The texts and the memo then stay empty, which wipes what
    // the row showed before.
    const MunpaMember* member = MemberOf(item);
    // The menu would stand beside somebody else.
    if (row == m_menuRow && (!member || member->id != m_menuMember))
        m_menu->SetVisible(false);

    std::array<std::string, kColumnCount> texts;
    if (member)
        texts = {GetPositionTitle(member->position), member->name, FormatLevel(member->level),
                 GetMemberPlace(*member)};
    // The selection comes first, so a selected member who is offline isn't grey.
    const Color colour = item == m_rows.GetSelection()   ? kSelected
                         : member && member->online == 0 ? kOffline
                                                         : kOnline;
    for (size_t i = 0; i < kColumnCount; ++i)
    {
        parts.texts[i]->SetString(texts[i]);
        parts.texts[i]->SetColor(colour);
    }
    const std::string memo = member ? member->memo : "";
    parts.memoIcon->SetVisible(!memo.empty());
    parts.memoIcon->SetTooltipText(memo, true);
}

void CUIMunpaSimple_ex::SortBy(GuildColumn column)
{
    // The same column again only turns the direction round. Another column starts with the default
    // direction of GuildOrder, and the old header must be recoloured before m_order forgets it.
    if (column == m_order.column)
        m_order.forward = !m_order.forward;
    else
    {
        m_headers[static_cast<size_t>(m_order.column)]->SetColor(kFormerHeader);
        m_order = {.column = column};
    }
    ListMembers(true);
}

void CUIMunpaSimple_ex::MarkColumn()
{
    // Colours the current header only. Whoever changes m_order.column has to reset the former one,
    // as SortBy and ShowGuild do.
    CJ8UIString& header = *m_headers[static_cast<size_t>(m_order.column)];
    header.SetColor(kCurrentHeader);
    for (CJ8UIBase* arrow : m_arrows)
        arrow->SetPos(header.GetPos() + Point{0, 1});
    m_arrows[0]->SetVisible(m_order.forward);
    m_arrows[1]->SetVisible(!m_order.forward);
}

const MunpaMember* CUIMunpaSimple_ex::MemberOf(std::optional<int> item) const
{
    // No item becomes SIZE_MAX, which fails the range check below and gives null. So does an index
    // past the end after the guild has shrunk. The item itself must lie within m_listed.
    const size_t index = item ? static_cast<size_t>(m_listed[static_cast<size_t>(*item)]) : SIZE_MAX;
    return index < g_OwnGuild.members.size() ? &g_OwnGuild.members[index] : nullptr;
}

// ---- The mouse

MouseResult CUIMunpaSimple_ex::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // Members may have changed since the last tick. The list is brought up to date first, so that
    // a click meets the member its row now stands for.
    if (TakesMouse())
        Follow();
    // Over the open menu or the memo field the base class handles the mouse; otherwise the release
    // below would close them before they could use it.
    const bool isOnMenu = m_menu->IsVisible() && m_menu->IsIn(point);
    const bool isOnMemo = m_memo.IsOpen() && m_memoField->IsIn(point);
    if (!TakesMouse() || GetState() == UIState::Dragged || isOnMenu || isOnMemo)
        return CJ8UIBase::MouseProc(flags, point, previous);

    if (flags & (mouse::kLeftRelease | mouse::kRightRelease | mouse::kLeftDoubleClick))
    {
        // Ends the memo before a row click can open the menu for another member, since SendMemo
        // takes its target from m_menuMember.
        m_memo.End();
        m_menu->SetVisible(false);
    }
    if (flags & mouse::kLeftDoubleClick)
    {
        const auto header = std::ranges::find_if(m_headers, [&](auto* text) { return text->IsIn(point); });
        if (header != m_headers.end())
        {
            SortBy(static_cast<GuildColumn>(header - m_headers.begin()));
            return kMouseTaken;
        }
    }
    if (TakeRowClick(flags, point))
        return kMouseTaken;
    m_rows.TakeWheel(*m_listArea, point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUIMunpaSimple_ex::TakeRowClick(MouseFlags flags, Point point)
{
    const bool opensMenu = flags & mouse::kRightRelease;
    if (!HasGuild() || !(opensMenu || (flags & mouse::kLeftRelease)))
        return false;
    const auto row =
        std::ranges::find_if(m_rowParts, [&](const Row& parts) { return parts.base->IsIn(point); });
    // One past the last row when none was hit; the check below stops before SelectRow gets that
    // index.
    const auto index = static_cast<int>(row - m_rowParts.begin());
    if (row == m_rowParts.end() || !m_rows.SelectRow(index))
        return false;
    if (opensMenu)
    {
        // Set together with m_menuMember, which OpenMenu fills in. FillRow compares both and hides
        // the menu once this row shows somebody else.
        m_menuRow = index;
        // The dereference relies on SelectRow having just succeeded, and on MouseProc having
        // called Follow before this.
        OpenMenu(*MemberOf(m_rows.GetSelection()), point);
    }
    return true;
}
