#pragma once

#include "base/TimePoint.h"
#include "world/PlayerData.h"

#include <optional>

struct ServerTime
{
    int year = 0;
    int month = 0;
    int day = 0;
    int hour = 0;
    int minute = 0;
    int second = 0;
};

// The server's date and time of day. It runs on between two reports.
class ServerClock
{
public:
    void Set(const ServerTime& time);
    // All 0 until the server has told it.
    ServerTime Now() const;
    bool IsSet() const { return m_setAt.has_value(); }
    float SecondsSinceReport() const;
    // No report has come for so long that it may be wrong.
    bool IsStale() const;

private:
    ServerTime m_time;
    std::optional<TimePoint> m_setAt;
};
inline ServerClock g_ServerClock = PlayerFact(&g_ServerClock);
