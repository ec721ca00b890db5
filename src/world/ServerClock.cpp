/*
 * Carries the last reported server time forward by the program clock, so the time runs on between
 * reports.
 */
#include "world/ServerClock.h"

#include "base/Clock.h"
#include "base/Math.h"

#include <chrono>

using namespace std::chrono;

void ServerClock::Set(const ServerTime& time)
{
    m_time = time;
    m_setAt = GetElapsedTime();
}

ServerTime ServerClock::Now() const
{
    if (!m_setAt)
        return m_time;

    // 23:59:50 reported 20 seconds ago makes 86410 seconds: one day passed, and 00:00:10 on the
    // clock.
    const seconds sinceMidnight = hours{m_time.hour} + minutes{m_time.minute} + seconds{m_time.second} +
                                  seconds{ToInt(SecondsSinceReport())};
    const days daysPassed = floor<days>(sinceMidnight);
    const hh_mm_ss clock{sinceMidnight - daysPassed};
    year_month_day date{year{m_time.year}, month{static_cast<unsigned>(m_time.month)},
                        day{static_cast<unsigned>(m_time.day)}};
    // A date that does not exist cannot be counted on from, so it is given back as reported.
    if (date.ok())
        date = sys_days{date} + daysPassed;
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            static_cast<int>(clock.hours().count()),
            static_cast<int>(clock.minutes().count()),
            static_cast<int>(clock.seconds().count())};
}

bool ServerClock::IsStale() const
{
    constexpr float kStaleSeconds = 660;
    return SecondsSinceReport() >= kStaleSeconds;
}

// 0 before the first report, so an unset clock never counts as stale.
float ServerClock::SecondsSinceReport() const
{
    return m_setAt ? GetElapsedTime() - *m_setAt : 0;
}
