/*
 * Fills a buff from its table row and works out the remaining time on demand, so nothing has to
 * count down each frame.
 */
#include "data/BuffEntry.h"

#include "base/Clock.h"
#include "base/Math.h"
#include "data/TableMgr.h"

// A success replaces the whole entry, its time included, so SetTime has to come after Set.
bool BuffEntry::Set(int32_t buffId, uint8_t newLevel, uint8_t newCount)
{
    const BuffTableRow* found = BuffTable::Find(buffId);
    if (!found)
        return false;

    *this = {.row = found, .level = newLevel, .count = newCount};
    return true;
}

void BuffEntry::SetTime(int32_t newSeconds)
{
    seconds = newSeconds;
    timedAt = GetElapsedTime();
}

std::optional<int32_t> BuffEntry::SecondsLeft() const
{
    if (!timedAt || seconds < 0)
        return std::nullopt;
    // Not held at zero: 10 seconds set 12 seconds ago give -2.
    return ToInt(seconds - double{GetElapsedTime() - *timedAt});
}
