#pragma once

#include "base/TimePoint.h"

// For how long the local player holds back after a request.
struct SkillLocks
{
    void HoldRequests(TimePoint now)
    {
        request = true;
        requestTime = now;
    }

    void HoldSkills(TimePoint now)
    {
        HoldRequests(now);
        skill = true;
        skillTime = now;
    }

    // Ends what has lasted long enough.
    void Release(TimePoint now)
    {
        if (now - requestTime >= kRequestLock)
            request = false;
        if (now - skillTime >= kSkillLock)
            skill = false;
    }

    TimePoint requestTime;
    bool request = false;  // for a moment after an attack or skill request
    bool skill = false;    // after a skill request only
    TimePoint skillTime;

private:
    static constexpr float kRequestLock = 0.25f;
    static constexpr float kSkillLock = 0.5f;
};
