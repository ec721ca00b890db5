#pragma once

#include "base/TimePoint.h"

#include <map>

enum class TimedEvent
{
    AttackCoolDown,
    SkillCoolDown,
};

// A fighter pet's cool-downs.
class CTimedEventTable
{
public:
    // An event can be extended, but never shortened.
    void SetEvent(TimedEvent event, float duration, TimePoint start);
    // An end that lies far from now starts the table afresh, with a short pause for skills.
    bool IsRunning(TimedEvent event, TimePoint now);

private:
    std::map<TimedEvent, TimePoint> m_ends;
};
