// The items that a hunt may look for by their names, each until its time is up.

#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "ui/ChildBinder.h"
#include "windows/events/UIAuto2.h"
#include "world/ServerClock.h"

#include <chrono>

namespace
{
constexpr int32_t kTextOver = 917;

// Minutes of the calendar; nothing for a day that it does not have.
std::optional<int64_t> MinutesOf(int year, int month, int day, int hour, int minute)
{
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    if (!date.ok())
        return std::nullopt;
    // Days since 1970, so that two times can be compared by subtraction even across a month or a
    // year. 2026-03-05 is day 20517, and 14:30 on it is 20517 * 1440 + 870 = 29545350.
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
    return days * kMinutesPerDay + hour * 60 + minute;
}

// "2026-03-05 14:30:00"
std::optional<int64_t> ParseExpiry(std::string_view text)
{
    // Gives 0 for a part that the text does not reach or that is no number. A month or day of 0
    // then makes MinutesOf return nothing.
    const auto number = [text](size_t first, size_t length) {
        return text.size() < first ? 0 : ParseNumber<int>(text.substr(first, length)).value_or(0);
    };
    return MinutesOf(number(0, 4), number(5, 2), number(8, 2), number(11, 2), number(14, 2));
}
}  // namespace

void CUIAuto2::SetLootingSlots(ByteReader& in)
{
    constexpr size_t kTextSize = 20;
    constexpr size_t kYear = 5;
    constexpr size_t kDayAndTime = 11;

    struct Slot
    {
        bool open;
        std::string until;
    };
    std::array<Slot, kLootingSlotCount> slots;
    for (Slot& slot : slots)
        slot = {in.Bool8(), in.FixedText(kTextSize)};
    // Nothing has been applied up to here, so the slots keep their former state when the message
    // is incomplete.
    if (in.Failed())
        return;

    for (size_t i = 0; i < slots.size(); ++i)
    {
        const auto& [open, until] = slots[i];
        g_AutoHunt.lootingSlots[i] = open;
        // Kept for closed slots too; IsLootingSlotExpiring goes by this time and not by the open
        // flag.
        m_looting[i].expiry = ParseExpiry(until);
        m_looting[i].image->SetColor(open ? kWhite : kMessageRed);
        m_looting[i].until->SetString(!open                 ? GetUIString(kTextOver)
                                      : m_looting[i].expiry ? until.substr(kYear, kDayAndTime)
                                                            : until);
    }
}

// Before the hunt's time is up.
bool CUIAuto2::IsLootingSlotExpiring() const
{
    const ServerTime time = g_ServerClock.Now();
    const std::optional<int64_t> now = MinutesOf(time.year, time.month, time.day, time.hour, time.minute);
    // A slot counts when it ends after now but before the minutes shown have run out. If the clock
    // has no valid date, the answer is false.
    return now && std::ranges::any_of(m_looting, [&](const LootingSlot& slot) {
               return slot.expiry && *slot.expiry > *now && *slot.expiry - *now < m_minutesShown.value_or(0);
           });
}
