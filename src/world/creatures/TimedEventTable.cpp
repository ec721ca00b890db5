/*
 * Stores the end time of each cool-down and drops them all when one looks out of date.
 */
#include "world/creatures/TimedEventTable.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr float kStaleSeconds = 20;
constexpr float kPauseAfterReset = 1;
}  // namespace

void CTimedEventTable::SetEvent(TimedEvent event, float duration, TimePoint start)
{
    TimePoint& end = m_ends[event];
    end = std::max(end, start + duration);
}

bool CTimedEventTable::IsRunning(TimedEvent event, TimePoint now)
{
    const auto found = m_ends.find(event);
    if (found == m_ends.end())
        return false;
    // The cut to whole seconds lets a gap of 20.9 pass, while 21 resets, whether the end is past
    // or ahead.
    if (std::trunc(std::abs(now - found->second)) <= kStaleSeconds)
        return now <= found->second;

    m_ends.clear();
    SetEvent(TimedEvent::SkillCoolDown, kPauseAfterReset, now);
    return false;
}
