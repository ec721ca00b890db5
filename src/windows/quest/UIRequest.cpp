/*
 * Builds one row for each request of a quest out of copies of three hidden patterns, and stacks
 * them from the top of the control. Refresh throws the old rows away, lets AddRow place each new
 * one and return the next free y, and fits the height to the result. Tick only compares the item
 * counts and calls Refresh when they differ. Kills, talks and the time left therefore stand still
 * until Refresh is called again.
 */
#include "windows/quest/UIRequest.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerClock.h"
#include "world/player/Bag.h"
#include "world/quests/MsInfoMgr.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>

namespace
{
constexpr int kRowGap = 3;
constexpr int32_t kTextTime = 296;

template <class Row>
std::string NameOf(const Row* row)
{
    // An id missing from its table still gets a label, so the request does not disappear from the
    // list.
    return row ? row->name : "Null";
}

// In seconds since 1970. The server tells its local time, which here, perhaps in another time zone, is that
// of some whole quarters of an hour earlier or later.
int64_t ServerNow(const ServerTime& time)
{
    constexpr int64_t kQuarterHour = 15 * 60;
    // The outermost time zones, 12 hours behind and 14 hours ahead of UTC, lie 26 hours apart.
    constexpr int64_t kFurthestZones = 26 * 60 * 60;

    std::tm calendar{};
    calendar.tm_year = time.year - 1900;
    calendar.tm_mon = time.month - 1;
    calendar.tm_mday = time.day;
    calendar.tm_hour = time.hour;
    calendar.tm_min = time.minute;
    calendar.tm_sec = time.second;
    // Lets mktime find out for itself whether summer time applies on that date.
    calendar.tm_isdst = -1;
    const int64_t here = std::mktime(&calendar);
    const int64_t ahead = here - Clock::Now();
    // Further apart, one of the two clocks is wrong.
    if (std::abs(ahead) > kFurthestZones)
        return here;
    // Only the whole quarters are taken off, so a small difference between the clocks remains. If
    // the server's time reads 3640 seconds ahead, that is 4.04 quarters, rounded to 4; 3600 are
    // removed and the result is 40 seconds ahead of the clock here.
    return here - std::lround(static_cast<double>(ahead) / kQuarterHour) * kQuarterHour;
}

std::string TimeLeft(const MsInfo& quest, const QuestRequest& request, const ServerTime& now)
{
    if (quest.kind == QuestKind::Failed)
        return cp949::FromUtf8("실패");
    // Before the start there is no starting time to count from, so the whole allowance is shown.
    if (!quest.IsRunning())
        return FormatRemainingTime(request.count);
    // The quest value holds the moment the time began. With 3600 seconds allowed and 600 gone,
    // 3000 are left. A start that seems to lie in the future counts as 0 elapsed, so no more than
    // the allowance is shown.
    const int64_t elapsed = std::max<int64_t>(0, ServerNow(now) - quest.ValueAt(request.valueIndex));
    // Compared in 64 bits before the cast, so a start long ago gives 0 and not an overflow.
    return FormatRemainingTime(elapsed <= request.count ? static_cast<int32_t>(request.count - elapsed) : 0);
}
}  // namespace

// The years and months are those of a calendar that begins in 1970.
std::string FormatRemainingTime(int32_t seconds)
{
    const std::time_t time = seconds;
    // Read as a date in UTC, since a local one would add the zone's offset. 90061 seconds are 2
    // January 1970, 01:01:01, so the day of the month is one too high and 1 is taken off: " 1 day
    // 1 hour 01:01". 31 days reach 1 February and read " 1 month 00:00".
    const std::tm left = *std::gmtime(&time);
    std::string text = left.tm_year > 70 ? fmt::format("{} year", left.tm_year - 70) : "";
    if (left.tm_mon > 0)
        text += fmt::format(" {} month", left.tm_mon);
    if (left.tm_mday > 1)
        text += fmt::format(" {} day", left.tm_mday - 1);
    if (left.tm_hour > 0)
        text += fmt::format(" {} hour", left.tm_hour);
    return text + fmt::format(" {:02}:{:02}", left.tm_min, left.tm_sec);
}

bool CUIRequest::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    SetID("UIRequest");
    const ChildBinder bind = ChildBinder(*this, "CUIRequest").Optional();
    m_namePattern = bind.Text("name").Hide();
    m_valuePattern = bind.Text("value").Hide();
    m_linePattern = bind.Image("line").Hide();
    return true;
}

void CUIRequest::Tick()
{
    // Changed also stores the new counts, so one difference leads to one Refresh.
    if (Changed(m_itemsShown, CountItems()))
        Refresh();
    CJ8UIBase::Tick();
}

std::vector<int> CUIRequest::CountItems() const
{
    std::vector<int> counts;
    if (const MsInfo* quest = g_pMsInfoMgr->Find(questId))
        for (const QuestRequest& request : quest->requests)
            if (request.kind == QuestRequest::Kind::Item)
                counts.push_back(CountItemById(request.itemId, true));
    return counts;
}

void CUIRequest::Clear()
{
    // The member is emptied before the first deletion, so it never holds a pointer to a deleted
    // child.
    for (CJ8UIBase* row : std::exchange(m_rows, {}))
        DeleteChild(row);
}

void CUIRequest::Refresh()
{
    Clear();
    const MsInfo* quest = g_pMsInfoMgr->Find(questId);
    if (!quest)
        return;

    int y = GetPos().y;
    for (const QuestRequest& request : quest->requests)
        y = AddRow(*quest, request, y);
    // The y values count from the same origin as GetPos, so rows that end at 260 under a top of
    // 200 give a height of 60.
    SetSize(GetWidth(), y - GetPos().y);
}

// Gives the place of the next row.
int CUIRequest::AddRow(const MsInfo& quest, const QuestRequest& request, int y)
{
    // What a finished quest asked for has been handed over since.
    const auto addProgress = [&](int64_t done) {
        // The bag no longer tells anything about a finished quest, so its full count is shown as
        // done.
        const bool isFinished = quest.kind == QuestKind::Finished;
        return AddProgress(isFinished ? request.count : done, request.count, y).GetHeight();
    };
    switch (request.kind)
    {
    case QuestRequest::Kind::Item:
        // The name on the left and the progress on the right share one y, and the progress decides
        // the height of the row.
        AddText(*m_namePattern, NameOf(ItemTable::Find(request.itemId)), y);
        return y + kRowGap + addProgress(CountItemById(request.itemId, true));

    case QuestRequest::Kind::Kill:
        AddText(*m_namePattern, request.name, y);
        return y + kRowGap + addProgress(quest.ValueAt(request.valueIndex));

    case QuestRequest::Kind::Talk:
    {
        const auto npcId = static_cast<int32_t>(quest.ValueAt(request.valueIndex));
        // The server names nobody before and after the quest.
        if (npcId == 0 && !quest.IsRunning())
            return y;
        return y + kRowGap + AddText(*m_namePattern, NameOf(NpcTable::Find(npcId)), y).GetHeight();
    }

    case QuestRequest::Kind::Time:
        AddText(*m_namePattern, GetUIString(kTextTime), y);
        return y + kRowGap + AddValue(TimeLeft(quest, request, g_ServerClock.Now()), y).GetHeight();
    }
    return y;
}

CJ8UIString& CUIRequest::AddText(const CJ8UIString& pattern, const std::string& text, int y)
{
    auto& label = CreateCopyAs<CJ8UIString>(pattern);
    label.SetPos(GetPos().x, y);
    label.SetString(text);
    // Every piece of a row has to be entered here, because Clear deletes just what this list
    // holds.
    m_rows.push_back(&label);
    return label;
}

CJ8UIString& CUIRequest::AddValue(const std::string& text, int y)
{
    CJ8UIString& value = AddText(*m_valuePattern, text, y);
    value.SetPos(GetRegion().right - value.GetWidth(), y);
    value.AddStyle(text_style::kRight);
    return value;
}

// What is done is struck through.
CJ8UIString& CUIRequest::AddProgress(int64_t done, int32_t wanted, int y)
{
    // More than was asked for is not shown: 12 of 10 reads "10 / 10".
    CJ8UIString& value = AddValue(fmt::format("{} / {}", std::min<int64_t>(done, wanted), wanted), y);
    if (done >= wanted)
    {
        CJ8UIBase& line = CreateCopy(*m_linePattern);
        const int height = m_linePattern->GetHeight();
        const int top = y + (value.GetHeight() - height) / 2;
        line.SetRegion({GetPos().x, top, value.GetRegion().right, top + height});
        m_rows.push_back(&line);
    }
    return value;
}
