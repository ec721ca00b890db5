/*
 * Keeps a strip of status icons in step with a list of states, counts their time down and lets the
 * player cancel one with a right press. Show turns the list into cells, reusing those whose state
 * is still there, and ArrangeIcons puts them on the places that Load has prepared. In Mode::Own,
 * Tick fetches the list from the player in each visible frame; in the other modes a caller has to
 * pass it to Show. Tick then updates the remaining time, on which the label, the blinking, the
 * tooltip and the right press depend. The mode must be set before Load, and Load must come before
 * Show.
 */
#include "windows/character/UICharacterStatus2.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/MsgMgr.h"
#include "net/PacketFields.h"
#include "net/commands/CombatCommands.h"
#include "platform/Files.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/TextWrap.h"
#include "windows/character/StateTexts.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageCannotCancel = 53219;

// The own strip
constexpr int kLargeIcon = 24;
constexpr int kLargeCell = 32;
constexpr int kLargeRowStep = 38;
constexpr size_t kLargeRowLength = 10;
// Two rows of kLargeRowLength. Likewise, kCompactTargetLimit is two rows of kSmallRowLength.
constexpr size_t kCompactLimit = 20;
// The others
constexpr int kSmallIcon = 15;
constexpr size_t kSmallRowLength = 11;
constexpr size_t kCompactTargetLimit = 22;
constexpr size_t kPartyLimit = 7;

constexpr Size kLabelSize{28, 10};
constexpr int kLabelFontHeight = 8;
constexpr Color kLabelColor = 0xFFFFFF00;
constexpr Color kTitleColor = 0xFF66FFFF;
constexpr int kGapFontHeight = 3;

constexpr int32_t kCountdownSeconds = 60;
constexpr float kOpaque = 255;
constexpr float kFaintest = 30;

// A protection is no use where players fight.
bool IsAccepted(const BuffEntry& buff)
{
    // The cells' code dereferences row without a test, so a state without one must not get past
    // this filter.
    return buff.row && !(KindOf(buff) == BuffKind::Protection && IsFightingZone());
}

// In steps of alpha a second.
float BlinkRate(int32_t remaining)
{
    // Alpha falls from 255 to 30, a way of 225, before it starts again. At 51 seconds or more that
    // takes 2.25 s, at 41 to 50 it takes 1.5 s, at 31 to 40 about 1.1 s, and from 30 down about
    // 0.6 s.
    if (remaining > 50)
        return 100;
    if (remaining > 40)
        return 150;
    return remaining > 30 ? 200 : 400;
}
}  // namespace

void CUICharacterStatus2::InitWithMode(CJ8UIBase* parent, Mode mode)
{
    m_mode = mode;
    Init(parent);
}

void CUICharacterStatus2::Release()
{
    // The cells own icons and labels whose parent is this window, so they go before the base class
    // releases it.
    m_cells.clear();
    CJ8UIBase::Release();
}

bool CUICharacterStatus2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_cells.clear();
    m_areas = ChildBinder(*this, "CUICharacterStatus2").Controls<kAreaCount>("Area_%d").Hide();
    // The areas serve as places and stay hidden. A small strip is laid out anew: area 13 is column
    // 2 of row 1, so 30 right and 15 down. The own strip keeps its first ten areas from the layout
    // and hangs the others 38 below the one ten before, which needs ascending order: area 23
    // builds on 13, and 13 on 3.
    for (size_t i = 0; i < kAreaCount; ++i)
    {
        if (m_mode != Mode::Own)
        {
            const Point cell{static_cast<int>(i % kSmallRowLength), static_cast<int>(i / kSmallRowLength)};
            m_areas[i]->SetRegion(Rect::At(GetPos() + Point{cell.x * kSmallIcon, cell.y * kSmallIcon},
                                           {kSmallIcon, kSmallIcon}));
        }
        else if (i >= kLargeRowLength)
            m_areas[i]->SetPos(m_areas[i - kLargeRowLength]->GetPos() + Point{0, kLargeRowStep});
    }
    // There are no cells at this point, so the window shrinks to an empty region.
    ArrangeIcons();
    return true;
}

// ---- The states

int CUICharacterStatus2::Show(std::span<const BuffEntry> buffs)
{
    std::vector<BuffEntry> accepted;
    std::ranges::copy_if(buffs, std::back_inserter(accepted), IsAccepted);
    if (!std::ranges::equal(m_cells, accepted, {}, &StateIconCell::buff))
    {
        // Cells are matched by row, so a state that stays keeps its icon and its countdown. With A
        // and B before and B and C now, B's cell is moved over, C gets a new one, and A's goes
        // when `before` does. Erasing a moved cell keeps a second entry with the same row from
        // finding it again.
        std::vector<StateIconCell> before = std::exchange(m_cells, {});
        for (const BuffEntry& buff : accepted)
        {
            const auto shown =
                std::ranges::find(before, buff.row, [](const StateIconCell& cell) { return cell.buff.row; });
            if (shown == before.end())
                m_cells.push_back(MakeCell(*buff.row));
            else
            {
                m_cells.push_back(std::move(*shown));
                before.erase(shown);
            }
            Follow(m_cells.back(), buff);
        }
        ArrangeIcons();
    }
    // Counts the states beyond GetLimit too, whose icons are hidden.
    return static_cast<int>(m_cells.size());
}

CUICharacterStatus2::StateIconCell CUICharacterStatus2::MakeCell(const BuffTableRow& row)
{
    StateIconCell cell{{.row = &row}, MakeUI<CJ8UIBase>(), MakeUI<CJ8UIString>()};
    CJ8UIBase& icon = *cell.icon;
    icon.Init(this);
    // A missing layout would end the program.
    if (!platform::FileExists(row.iconFile) || !icon.LoadFromFile(row.iconFile))
        WriteLog("CUICharacterStatus2: cannot load the icon {}", row.iconFile);
    if (CJ8UIBase* large = icon.GetChildByID("image"))
        large->SetVisible(false);

    const int size = m_mode == Mode::Own ? kLargeIcon : kSmallIcon;
    icon.SetRegion({0, 0, size, size});
    if (CJ8UIImage* picture = icon.GetFirstImage())
        picture->SetRegion(icon.GetRegion());

    CJ8UIString& label = *cell.label;
    label.Init(this);
    label.SetFont(g_strUIFontFace, kLabelFontHeight);
    label.SetStyle(text_style::kOutline | text_style::kCentre | text_style::kSingleLine);
    label.SetColor(kLabelColor);
    label.SetSize(kLabelSize.width, kLabelSize.height);
    return cell;
}

void CUICharacterStatus2::Follow(StateIconCell& cell, const BuffEntry& buff) const
{
    // Compared before cell.buff is overwritten. A change of count alone must not restart the label
    // and the blinking, while a newly told time must.
    const bool isTimedAnew = buff.timedAt && buff.timedAt != cell.buff.timedAt;
    cell.buff = buff;
    if (isTimedAnew)
        ShowTime(cell);

    auto* badge = m_mode == Mode::Own ? cell.icon->GetChildByID<CJ8UIString>("sz_count") : nullptr;
    if (badge)
    {
        badge->SetNumber(buff.count);
        badge->SetVisible(buff.count > 1);
    }
}

// ---- Places

void CUICharacterStatus2::ToggleCompact()
{
    m_compact = !m_compact;
    ArrangeIcons();
}

size_t CUICharacterStatus2::GetLimit() const
{
    if (m_mode == Mode::Party)
        return kPartyLimit;
    if (!m_compact)
        return kAreaCount;
    return m_mode == Mode::Target ? kCompactTargetLimit : kCompactLimit;
}

// The strip covers only the icons that it shows, so the world beside them takes the mouse.
void CUICharacterStatus2::ArrangeIcons()
{
    const int cellSize = m_mode == Mode::Own ? kLargeCell : kSmallIcon;
    Rect region = Rect::At(GetPos(), {});
    for (size_t i = 0; i < m_cells.size(); ++i)
    {
        const StateIconCell& cell = m_cells[i];
        const bool shown = i < GetLimit();
        cell.icon->SetVisible(shown);
        cell.label->SetVisible(shown);
        if (!shown)
            continue;

        // GetLimit is never above kAreaCount, so the index stays inside m_areas however many
        // states there are. The region grows with each shown icon: 13 small ones fill a row of 11
        // and start a second, which makes it 165 wide and 30 high.
        const Point place = m_areas[i]->GetPos();
        cell.icon->SetPos(place);
        cell.label->SetPos(place + Point{0, cell.icon->GetHeight()});
        region.right = std::max(region.right, place.x + cellSize);
        region.bottom = std::max(region.bottom, place.y + cellSize);
    }
    SetRegion(region);
}

// ---- Time

void CUICharacterStatus2::ShowTime(StateIconCell& cell)
{
    const int32_t seconds = cell.buff.seconds;
    cell.remaining = seconds;
    cell.lastTick = GetElapsedTime();
    cell.alpha = kOpaque;
    cell.icon->SetAlpha(ToInt<uint8_t>(kOpaque));
    cell.label->SetString(seconds < 0 ? "" : FormatStateLabel(seconds));
}

void CUICharacterStatus2::Tick()
{
    if (!IsVisible())
        return;

    if (m_mode == Mode::Own)
        Show(g_pMyPlayer->m_buffs);
    for (StateIconCell& cell : m_cells)
    {
        // CountDown dereferences SecondsLeft without a test and relies on this check.
        if (!cell.buff.SecondsLeft() || !cell.icon->IsVisible())
            continue;
        CountDown(cell);
        UpdateTooltipTime(cell);
    }
    CJ8UIBase::Tick();
}

// The label of a longer state stays as it is until the server tells the time again.
void CUICharacterStatus2::CountDown(StateIconCell& cell)
{
    const TimePoint now = GetElapsedTime();
    // Updated for long states as well, because the tooltip and the right press read it. The label
    // and the blinking below are for states told with 60 seconds or less.
    const int32_t before = std::exchange(cell.remaining, *cell.buff.SecondsLeft());
    if (cell.buff.seconds > kCountdownSeconds)
        return;

    if (cell.remaining != before)
        cell.label->SetString(FormatStateLabel(std::max(cell.remaining, 0)));
    cell.alpha -= (now - std::exchange(cell.lastTick, now)) * BlinkRate(cell.remaining);
    // A cell that was hidden for a while comes back with one big step. Starting again at 255 keeps
    // alpha in the range of a byte even then.
    if (cell.alpha <= kFaintest)
        cell.alpha = kOpaque;
    cell.icon->SetAlpha(ToInt<uint8_t>(cell.alpha));
}

// ---- The mouse

MouseResult CUICharacterStatus2::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const auto cell = std::ranges::find_if(m_cells, [point](const StateIconCell& candidate) {
        return candidate.icon->IsVisible() && candidate.icon->IsIn(point);
    });
    if (TakesMouse() && cell != m_cells.end())
    {
        // Covers a state that has run out and one whose time is not yet told. Neither sends a
        // request.
        if ((flags & mouse::kRightPress) && cell->remaining <= 0)
            return kMouseIgnored;
        if ((flags & mouse::kRightPress) && RequestCancelState(*cell->buff.row))
            return kMouseTaken;
        if (g_pUITooltip && !g_pUITooltip->IsVisible())
            BuildTooltip(*cell);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUICharacterStatus2::RequestCancelState(const BuffTableRow& row)
{
    if (row.notCancellable == 1)
        return false;
    if (row.cancelRefused == 1)
    {
        g_pMsgMgr->ShowWarning(kMessageCannotCancel);
        return false;
    }
    // The cell is not removed here. It goes when Show gets a list without the state.
    Send(Request(Command::TimedStates, TimedStateSub::Remove).I32(row.id));
    return true;
}

void CUICharacterStatus2::BuildTooltip(const StateIconCell& cell)
{
    CJ8UITooltip& tooltip = *g_pUITooltip;
    tooltip.Clear();
    tooltip.SetOwner(cell.icon.get());

    int line = 0;
    tooltip.SetLine(line++, "[" + cell.buff.row->name + "]", kTitleColor);
    tooltip.GetLine(line)->SetFontHeight(kGapFontHeight);
    tooltip.SetLine(line++, "");
    const std::string description = BuildDescription(*cell.buff.row, cell.buff.level);
    for (const std::string_view text : SplitText(description, "|"))
        if (!text.empty())
            tooltip.SetLine(line++, text);
    m_timeLine = line;
    UpdateTooltipTime(cell);
}

void CUICharacterStatus2::UpdateTooltipTime(const StateIconCell& cell) const
{
    const bool showsTime = cell.buff.row->timeLine == 0 || cell.buff.row->timeLine == 3;
    // Tick calls this for many cells, but there is one tooltip. The owner set in BuildTooltip
    // tells whose time belongs in it.
    if (showsTime && cell.remaining > 0 && g_pUITooltip && g_pUITooltip->GetOwner() == cell.icon.get())
        g_pUITooltip->SetLine(m_timeLine, FormatStateTimeLeft(cell.remaining, cell.buff.seconds));
}
