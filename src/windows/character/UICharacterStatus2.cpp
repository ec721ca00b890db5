#include "windows/character/UICharacterStatus2.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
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

bool IsOfKind(const BuffEntry& buff, BuffKind kind)
{
    return static_cast<BuffKind>(buff.row->kind) == kind;
}

// A protection is no use where players fight.
bool IsAccepted(const BuffEntry& buff)
{
    return buff.row && !(IsOfKind(buff, BuffKind::Protection) && IsFightingZone());
}

// In steps of alpha a second.
float BlinkRate(int32_t remaining)
{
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
    m_cells.clear();
    CJ8UIBase::Release();
}

bool CUICharacterStatus2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_areas = ChildBinder(*this, "CUICharacterStatus2").Controls<kAreaCount>("Area_%d").Hide();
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
    ArrangeIcons();
    return true;
}

// ---- The states

bool CUICharacterStatus2::AddState(const BuffEntry& buff)
{
    if (!IsAccepted(buff))
        return false;

    const auto otherForm = std::ranges::find_if(m_cells, [&](const StateIconCell& cell) {
        return IsOfKind(buff, BuffKind::Form) && IsOfKind(cell.buff, BuffKind::Form) &&
               cell.buff.row->classCode != buff.row->classCode;
    });
    if (otherForm != m_cells.end())
        *otherForm = MakeCell(buff);
    else
        m_cells.push_back(MakeCell(buff));
    ArrangeIcons();
    return true;
}

CUICharacterStatus2::StateIconCell CUICharacterStatus2::MakeCell(const BuffEntry& buff)
{
    StateIconCell cell{buff, MakeUI<CJ8UIBase>(), MakeUI<CJ8UIString>()};
    CJ8UIBase& icon = *cell.icon;
    icon.Init(this);
    // A missing layout would end the program.
    if (!platform::FileExists(buff.row->iconFile) || !icon.LoadFromFile(buff.row->iconFile))
        WriteLog("CUICharacterStatus2: cannot load the icon {}", buff.row->iconFile);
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

CUICharacterStatus2::StateIconCell* CUICharacterStatus2::FindState(int32_t buffId)
{
    const auto found = std::ranges::find(m_cells, buffId, [](const auto& cell) { return cell.buff.row->id; });
    return found == m_cells.end() ? nullptr : &*found;
}

void CUICharacterStatus2::UpdateState(ByteReader& in)
{
    const int32_t buffId = in.I32();
    const uint8_t level = in.U8();
    const int32_t seconds = in.I32();
    const uint8_t count = in.U8();
    BuffEntry buff;
    if (in.Failed() || !buff.Set(buffId, level, count))
        return;

    // The player hands it back through AddState, unless it refuses it.
    if (!FindState(buffId))
        g_pMyPlayer->AddBuff(buff);
    StateIconCell* cell = FindState(buffId);
    if (!cell && seconds < 0)
        g_pMyPlayer->ForgetSuspended(buffId);
    if (!cell || IsOfKind(buff, BuffKind::Form))
        return;

    // The player's own entry is what skills and their ranges go by.
    const auto held = std::ranges::find(g_pMyPlayer->m_buffs, buff.row, &BuffEntry::row);
    if (held != g_pMyPlayer->m_buffs.end())
        held->level = level;
    cell->buff.level = level;
    SetStateCount(*cell, count);
    if (seconds >= 0)
        SetStateTime(*cell, seconds);
    else
        RemoveState(buffId);
}

bool CUICharacterStatus2::RemoveState(int32_t buffId)
{
    const StateIconCell* cell = FindState(buffId);
    if (!cell)
        return false;

    const BuffEntry buff = cell->buff;
    m_cells.erase(m_cells.begin() + (cell - m_cells.data()));
    ArrangeIcons();
    g_pMyPlayer->OnBuffRemoved(buff);
    return true;
}

void CUICharacterStatus2::ClearStates()
{
    m_cells.clear();
    ArrangeIcons();
}

bool CUICharacterStatus2::HasSameStates(std::span<const BuffEntry> buffs) const
{
    auto cell = m_cells.begin();
    for (const BuffEntry& buff : buffs)
    {
        if (!IsAccepted(buff))
            continue;
        if (cell == m_cells.end() || cell->buff.row != buff.row || cell->buff.count != buff.count ||
            cell->buff.level != buff.level)
            return false;
        ++cell;
    }
    return cell == m_cells.end();
}

void CUICharacterStatus2::SetStateCount(StateIconCell& cell, uint8_t count)
{
    if (auto* badge = cell.icon->GetChildByID<CJ8UIString>("sz_count"))
    {
        badge->SetNumber(count);
        badge->SetVisible(count > 1);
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

        const Point place = m_areas[i]->GetPos();
        cell.icon->SetPos(place);
        cell.label->SetPos(place + Point{0, cell.icon->GetHeight()});
        region.right = std::max(region.right, place.x + cellSize);
        region.bottom = std::max(region.bottom, place.y + cellSize);
    }
    SetRegion(region);
}

// ---- Time

void CUICharacterStatus2::SetStateTimeById(int32_t buffId, int32_t seconds)
{
    if (StateIconCell* cell = FindState(buffId))
        SetStateTime(*cell, seconds);
}

std::optional<int32_t> CUICharacterStatus2::SecondsLeft(int32_t buffId) const
{
    const StateIconCell* cell = const_cast<CUICharacterStatus2*>(this)->FindState(buffId);
    if (!cell || !cell->start)
        return std::nullopt;
    return ToInt(cell->duration - double{GetElapsedTime() - *cell->start});
}

// A negative time stands for a state that never ends.
void CUICharacterStatus2::SetStateTime(StateIconCell& cell, int32_t seconds)
{
    const TimePoint now = GetElapsedTime();
    if (IsOfKind(cell.buff, BuffKind::Stunned))
        g_pMsgMgr->SetDelay(kMessageStunned, now + static_cast<float>(seconds));

    cell.start = seconds < 0 ? std::nullopt : std::optional(now);
    cell.duration = cell.remaining = seconds;
    cell.lastTick = now;
    cell.alpha = kOpaque;
    cell.icon->SetAlpha(ToInt<uint8_t>(kOpaque));
    cell.label->SetString(seconds < 0 ? "" : FormatStateLabel(seconds));
}

void CUICharacterStatus2::Tick()
{
    if (!IsVisible())
        return;

    for (StateIconCell& cell : m_cells)
    {
        if (!cell.start || !cell.icon->IsVisible())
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
    const int32_t before = std::exchange(cell.remaining, ToInt(cell.duration - double{now - *cell.start}));
    if (cell.duration > kCountdownSeconds)
        return;

    if (cell.remaining != before)
        cell.label->SetString(FormatStateLabel(std::max(cell.remaining, 0)));
    cell.alpha -= (now - std::exchange(cell.lastTick, now)) * BlinkRate(cell.remaining);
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
        tooltip.SetLine(line++, text);
    m_timeLine = line;
    UpdateTooltipTime(cell);
}

void CUICharacterStatus2::UpdateTooltipTime(const StateIconCell& cell) const
{
    const bool showsTime = cell.buff.row->timeLine == 0 || cell.buff.row->timeLine == 3;
    if (showsTime && cell.remaining > 0 && g_pUITooltip && g_pUITooltip->GetOwner() == cell.icon.get())
        g_pUITooltip->SetLine(m_timeLine, FormatStateTimeLeft(cell.remaining, cell.duration));
}
