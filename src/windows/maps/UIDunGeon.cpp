/*
 * Shows the members of the dungeon group as rows with name, health bar and percentage, filled from
 * g_Dungeon whenever its revision changes. A left press on a row makes that member the target; a
 * right press opens, for the leader, a menu to pass the lead or expel. The chosen member and the
 * one the menu is for are kept by id, so that ShowMembers can follow or drop them when the list
 * changes. FitToRows sizes the window to the rows and menu on show, and so has to run after either
 * changes.
 */
#include "windows/maps/UIDunGeon.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/DungeonCommands.h"
#include "ui/ChildBinder.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextExpel = 448;
constexpr int32_t kTextPassLead = 451;

constexpr Color kLeaderColour = 0xFFFFBE0F;
constexpr int kGapBelowTitle = 3;

int PercentOf(const DungeonMember& member)
{
    // The product is taken in 64 bits, since 30,000,000 health times 100 would overflow 32. The
    // result is cut, not rounded: 999 of 1000 gives 99.
    return member.maxHp == 0 ? 0 : static_cast<int>(int64_t{member.hp} * 100 / member.maxHp);
}
}  // namespace

bool CUIDunGeon::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIDunGeon");
    m_title = bind.Control("image_pos");
    // The parts of the rows are moved down by this much: a title 20 high shifts them by 23.
    const Point belowTitle{0, m_title->GetHeight() + kGapBelowTitle};
    for (size_t i = 0; i < kRowCount; ++i)
    {
        m_rows[i] = {
            .hp = bind.Progress(fmt::format("Pro_hp_{}", i)),
            .name = bind.Text(fmt::format("String_Name_{}", i)),
            .percent = bind.Text(fmt::format("String_hp_{}", i)),
            .image = bind.Control(fmt::format("Image_{}", i)),
            .absent = bind.Control(fmt::format("Image_off_{}", i)),
        };
        const Row& row = m_rows[i];
        for (CJ8UIBase* part :
             std::initializer_list<CJ8UIBase*>{row.hp, row.name, row.percent, row.image, row.absent})
        {
            part->SetVisible(false);
            part->SetPos(part->GetPos() + belowTitle);
        }
    }
    m_rows[0].name->SetColor(kLeaderColour);
    m_choice = bind.Control("Image_Choice").Hide();
    m_menu = {
        bind.Button("Btn_0").Caption(GetUIString(kTextPassLead)).Hide().OnClick([this] { PassLead(); }),
        bind.Button("Btn_1").Caption(GetUIString(kTextExpel)).Hide().OnClick([this] { Expel(); }),
    };
    // Comes last, as it uses the rows, the mark and the menu bound above.
    ShowMembers();
    return true;
}

void CUIDunGeon::Tick()
{
    // A hidden window doesn't compare revisions, so a change made meanwhile is picked up at the
    // first tick after it is shown.
    if (!IsVisible())
        return;
    if (Changed(m_shownRevision, g_Dungeon.revision))
        ShowMembers();
    CJ8UIBase::Tick();
}

// ---- The rows

void CUIDunGeon::ShowMembers()
{
    for (size_t i = 0; i < kRowCount; ++i)
    {
        const Row& row = m_rows[i];
        // A row has three states: without a member all its parts are hidden, an absent member
        // shows name, image and the absent mark, and a present one shows name, image, bar and
        // percentage.
        const DungeonMember* member = i < g_Dungeon.members.size() ? &g_Dungeon.members[i] : nullptr;
        const bool present = member && member->present;
        for (CJ8UIBase* part : std::initializer_list<CJ8UIBase*>{row.name, row.image})
            part->SetVisible(member);
        for (CJ8UIBase* part : std::initializer_list<CJ8UIBase*>{row.hp, row.percent})
            part->SetVisible(present);
        row.absent->SetVisible(member && !present);
        if (!member)
            continue;

        row.name->SetString(member->name);
        row.hp->SetRange(0, member->maxHp);
        row.hp->SetValues(member->hp);
        row.percent->SetString(fmt::format("{}%", PercentOf(*member)));
    }
    const bool mayLead = g_Dungeon.room.leader == DungeonRoom::Leader::Me;
    // The menu lies beside a fixed row, so its member has to be in that same row still; one who
    // moved from row 3 to row 2 closes it.
    const bool isThere =
        m_contextRow < g_Dungeon.members.size() && g_Dungeon.members[m_contextRow].id == m_contextMember;
    // The test for kNobody matters: HideContextMenu also clears m_chosenMember, so without it each
    // update with no menu open would lose the chosen row.
    if (m_contextMember != kNobody && !(mayLead && isThere))
        HideContextMenu();
    MarkChosen();
    FitToRows();
}

void CUIDunGeon::MarkChosen()
{
    // Found by id, so the mark follows a member to another row. It is hidden when the member has
    // left or is beyond the last row.
    const auto chosen = std::ranges::find(g_Dungeon.members, m_chosenMember, &DungeonMember::id);
    const auto row = static_cast<size_t>(chosen - g_Dungeon.members.begin());
    const bool shown = chosen != g_Dungeon.members.end() && row < kRowCount;
    m_choice->SetVisible(shown);
    if (shown)
        m_choice->SetPos(m_rows[row].image->GetPos());
}

// The row below the last one belongs to the window as well, for the menu of two buttons.
void CUIDunGeon::FitToRows()
{
    const size_t count = std::min(g_Dungeon.members.size(), kRowCount);
    // If a column held 8 rows, 3 members would end the window at row 3 and the first column, and
    // 10 members at row 7 and the right edge of the second column.
    const Row& widest = m_rows[count > kColumnRows ? kColumnRows : 0];
    const Row& lowest = m_rows[std::min(count, kColumnRows - 1)];

    Rect title = m_title->GetRegion();
    title.right = widest.image->GetRegion().right;
    m_title->SetRegion(title);
    SetDragRect(title);

    Rect region = GetRegion();
    region.right = title.right;
    region.bottom = lowest.image->GetRegion().bottom;
    // The menu can reach past the last column, so the region grows to hold its visible buttons.
    for (const CJ8UIButton* button : m_menu)
        if (button->IsVisible())
            region.right = std::max(region.right, button->GetRegion().right);
    SetRegion(region);
}

std::optional<size_t> CUIDunGeon::RowAt(Point point) const
{
    // Hidden images are passed over, so only rows filled by ShowMembers can be hit.
    for (size_t i = 0; i < kRowCount; ++i)
        if (m_rows[i].image->IsVisible() && m_rows[i].image->IsIn(point))
            return i;
    return std::nullopt;
}

// ---- Input

MouseResult CUIDunGeon::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const auto isHit = [point](const CJ8UIButton* button) {
        return button->IsVisible() && button->IsIn(point);
    };
    // The menu lies over other rows, so a press on one of its buttons must not count for the row
    // beneath.
    if (TakesMouse() && GetState() != UIState::Dragged && std::ranges::none_of(m_menu, isHit))
    {
        const std::optional<size_t> row = RowAt(point);
        if (row && (flags & mouse::kLeftPress))
        {
            Select(*row);
            return kMouseTaken;
        }
        if (row && (flags & mouse::kRightPress) && g_Dungeon.room.leader == DungeonRoom::Leader::Me)
            OpenContextMenu(*row);
    }
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    // The region is a rectangle and can include empty space, such as that below a short second
    // column. There the mouse is let through unless the base class handled it. The menu is tested
    // again because it may have opened or closed since.
    const bool showsNothing = !RowAt(point) && !m_title->IsIn(point) && std::ranges::none_of(m_menu, isHit);
    return showsNothing && !(result & kMouseHandled) ? kMouseIgnored : result;
}

// One's own row, and that of somebody out of sight, leave no target.
void CUIDunGeon::Select(size_t row)
{
    m_chosenMember = g_Dungeon.members.at(row).id;
    MarkChosen();
    const bool isMe = m_chosenMember == g_pMyPlayer->GetTID();
    g_pLifeEntityMgr->SelectTarget(isMe ? kNoSid : g_pLifeEntityMgr->FindSIDByTID(m_chosenMember));
}

// The buttons lie over the column beside the row's.
void CUIDunGeon::OpenContextMenu(size_t row)
{
    const int32_t member = g_Dungeon.members.at(row).id;
    const bool forOther = member != g_pMyPlayer->GetTID();
    // A right press on one's own row therefore closes an open menu.
    m_contextMember = forOther ? member : kNobody;
    m_contextRow = row;

    const Point place = m_rows[row].image->GetPos();
    const int twoColumns = 2 * m_rows[0].image->GetWidth();
    int y = place.y;
    for (CJ8UIButton* button : m_menu)
    {
        // For a row at x 0 in the first column, with images 100 wide, a button 60 wide goes to 0 +
        // 200 - 60 = 140 and ends at 200.
        const int x = row < kColumnRows ? place.x + twoColumns - button->GetWidth()
                                        : place.x - twoColumns + button->GetWidth();
        button->SetPos(x, y);
        button->SetVisible(forOther);
        y += button->GetHeight();
    }
    // Has to follow the loop, as it counts only buttons that are visible by now.
    FitToRows();
}

void CUIDunGeon::HideContextMenu()
{
    m_chosenMember = m_contextMember = kNobody;
    m_choice->SetVisible(false);
    for (CJ8UIButton* button : m_menu)
        button->SetVisible(false);
    FitToRows();
}

void CUIDunGeon::PassLead()
{
    // The level and rule of the room are sent as they are; only the leader is to change. The
    // request goes out before HideContextMenu, which resets m_contextMember.
    Send(Request(Command::Dungeon, DungeonSub::ChangeRoom)
             .I32(m_contextMember)
             .U8(g_Dungeon.room.level)
             .U8(g_Dungeon.room.rule));
    HideContextMenu();
}

void CUIDunGeon::Expel()
{
    // The row stays for now: it goes when the member is gone from g_Dungeon and the revision has
    // changed.
    SendCommand(Request(Command::Dungeon, DungeonSub::Remove).I32(m_contextMember));
    HideContextMenu();
}
