/*
 * Lists the guild's members ten rows at a time and lets the leader hand out positions or send
 * members away. Load binds the controls and gives the row list FillRow as the callback that fills
 * a row. g_OwnGuild.members stays the source, and the rows look members up in it afresh. Follow
 * picks up changes to the guild before a tick or a mouse event is handled. TogglePositions stores
 * the chosen member's id and row, and AskPosition finds the member again by that id and asks
 * before a request goes out.
 */
#include "windows/community/UIMunpa_MemberOfficial.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/community/GuildMembers.h"
#include "windows/shell/CommonTexts.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextNoPosition = 192;
constexpr int32_t kTextExpel = 257;
constexpr int32_t kTextLabels[] = {256, 253, 254, kTextExpel};
constexpr int32_t kTableTextMakes = 303;
constexpr int32_t kTableTextPosition = 304;
constexpr int32_t kMessageAskAppointLeader = 50066;

constexpr int kButtonStep = 20;  // pixels
}  // namespace

bool CUIMunpa_MemberOfficial::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpa_MemberOfficial");
    const auto labels = bind.Texts<std::size(kTextLabels)>("String_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kTextLabels[i]));
    bind.Button("Button_end").Caption(GetUIString(kTextClose)).OnClick([this] { SetVisible(false); });

    const auto names = bind.Texts<kRowCount>("Text_name_%d");
    const auto positions = bind.Texts<kRowCount>("Static_%d");
    const auto changes =
        bind.Buttons<kRowCount>("Button_down_%d").OnClick([this](int row) { TogglePositions(row); });
    const auto expels = bind.Buttons<kRowCount>("Button_ok_%d").OnClick([this](int row) {
        // The member is looked up at the click, since scrolling or a change in the guild may have
        // put somebody else in the row.
        if (const MunpaMember* member = MemberInRow(row))
            AskExpel(*this, *member);
    });
    for (size_t i = 0; i < kRowCount; ++i)
    {
        expels[i]->SetText(GetUIString(kTextExpel));
        m_rowParts[i] = {names[i], positions[i], changes[i], expels[i]};
    }

    bind.Button("Button_0").Hide();
    // The numbering starts at 1 because Button_0 is not one of the five. Index 0 is therefore
    // Button_1 and asks for position 1.
    m_positions = bind.Buttons<kPositionCount>("Button_%d", 1).Hide().OnClick([this](int index) {
        AskPosition(static_cast<uint8_t>(index + 1));
        ShowPositions(false);
    });
    for (size_t i = 0; i < kPositionCount; ++i)
        m_positions[i]->SetText(GetPositionTitle(static_cast<uint8_t>(i + 1)));

    const auto scrollBar = bind.ScrollBar("Scrollbar_0");
    m_scrollBar = scrollBar;
    m_rows.Attach(*this, *scrollBar, kRowCount,
                  [this](int row, std::optional<int> item) { FillRow(row, item); });
    ListMembers();
    return true;
}

void CUIMunpa_MemberOfficial::SetVisible(bool visible)
{
    // Closed on showing as well as on hiding, so an old choice does not reappear beside a row.
    ShowPositions(false);
    if (visible)
    {
        m_rows.Reset(0);
        ListMembers();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIMunpa_MemberOfficial::Tick()
{
    Follow();
    CJ8UIBase::Tick();
}

MouseResult CUIMunpa_MemberOfficial::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // Comes before the event reaches a button, so that a click meets the rows of the present
    // members.
    Follow();
    if (TakesMouse() && m_scrollBar->IsVisible())
        m_rows.TakeWheel(*this, point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMunpa_MemberOfficial::Follow()
{
    // Visibility is tested first. A change that comes while the window is hidden is not marked as
    // seen, and SetVisible lists the members anyway.
    if (IsVisible() && Changed(m_changesSeen, g_OwnGuild.changes))
        ListMembers();
}

void CUIMunpa_MemberOfficial::ListMembers()
{
    // The player may have lost the leadership while the positions were open.
    if (!IsGuildLeader())
        ShowPositions(false);
    // Ten members fit without the bar; the eleventh brings it.
    m_scrollBar->SetVisible(g_OwnGuild.members.size() > kRowCount);
    m_rows.SetItemCount(static_cast<int>(g_OwnGuild.members.size()));
}

const MunpaMember* CUIMunpa_MemberOfficial::MemberInRow(int row) const
{
    // Null for a row without an item, and also for an item past the end, which can occur when the
    // guild has shrunk before the row list got its new count.
    const std::optional<int> item = m_rows.ItemInRow(row);
    return item && *item < std::ssize(g_OwnGuild.members) ? &g_OwnGuild.members[static_cast<size_t>(*item)]
                                                          : nullptr;
}

// The item passed in is ignored in favour of MemberInRow, which checks it against the present
// members.
void CUIMunpa_MemberOfficial::FillRow(int row, std::optional<int>)
{
    const Row& parts = m_rowParts[static_cast<size_t>(row)];
    const MunpaMember* member = MemberInRow(row);
    // The positions would stand beside somebody else.
    if (row == m_chosenRow && (!member || member->id != m_chosen))
        ShowPositions(false);

    for (CJ8UIBase* part :
         std::initializer_list<CJ8UIBase*>{parts.name, parts.position, parts.change, parts.expel})
        part->SetVisible(member != nullptr);
    if (!member)
        return;

    const std::string& title = GetPositionTitle(member->position);
    parts.name->SetString(member->name);
    parts.position->SetString(title.empty() ? GetUIString(kTextNoPosition) : title);
    // Only the leader can use either button, and not on himself: the first test goes by position,
    // the second by id.
    parts.change->SetUsable(IsGuildLeader() && member->position != guild_position::kLeader);
    parts.expel->SetUsable(IsGuildLeader() && member->id != g_pMyPlayer->GetTID());
}

// ---- Orders

void CUIMunpa_MemberOfficial::TogglePositions(int row)
{
    const MunpaMember* member = MemberInRow(row);
    // With fewer than two members there is nobody else to give a position to.
    if (!member || g_OwnGuild.members.size() < 2)
        return;

    m_chosen = member->id;
    m_chosenRow = row;
    Point place = m_rowParts[static_cast<size_t>(row)].position->GetPos();
    // Each button goes one step below the one before: with the position text at y 100 they stand
    // at 120, 140, 160, 180 and 200.
    for (CJ8UIButton* button : m_positions)
        button->SetPos(place = place + Point{0, kButtonStep});
    // A click while the positions are open closes them, whichever row it was in.
    ShowPositions(IsGuildLeader() && !m_positions[0]->IsVisible());
}

void CUIMunpa_MemberOfficial::ShowPositions(bool show)
{
    for (CJ8UIButton* button : m_positions)
        button->SetVisible(show);
}

void CUIMunpa_MemberOfficial::AskPosition(uint8_t position) const
{
    // Found by id and not by row, because the rows may have moved since the member was chosen.
    const MunpaMember* member = g_OwnGuild.FindMember(m_chosen);
    if (!member)
        return;

    const int32_t id = member->id;
    const int32_t guild = g_pMyPlayer->m_iMunpaId;
    // The two requests order their fields differently: the first has the member before the guild,
    // the second the guild before the member and then the position.
    if (position == guild_position::kLeader)
        AskYesNo(*this, kMessageAskAppointLeader, member->name,
                 IfStillLeaderOf(id, Request(Command::Guild, GuildSub::AppointLeader).I32(id).I32(guild)));
    else
        AskYesNo(*this,
                 member->name + GetTableString(kTableTextMakes) + GetTableString(kTableTextPosition) +
                     GetPositionTitle(position),
                 IfStillLeaderOf(
                     id, Request(Command::Guild, GuildSub::AppointMember).I32(guild).I32(id).U8(position)));
}
