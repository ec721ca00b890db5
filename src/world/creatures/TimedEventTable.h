#pragma once

#include <map>

enum class TimedEvent
{
    AttackCoolDown,
    SkillCoolDown,
};

// A fighter pet's cool-downs. Times are seconds of the program clock.
class CTimedEventTable
{
public:
    // An event can be extended, but never shortened.
    void SetEvent(TimedEvent event, float duration, float start);
    // An end that lies far from now starts the table afresh, with a short pause for skills.
    bool IsRunning(TimedEvent event, float now);

private:
    std::map<TimedEvent, float> m_ends;
};
