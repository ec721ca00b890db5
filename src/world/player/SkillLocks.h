#pragma once

#include "ui/Pending.h"

// For how long the local player holds back after a request, unless the answer comes first.
struct SkillLocks
{
    void HoldRequests() { request.Restart(); }

    void HoldSkills()
    {
        request.Restart();
        skill.Restart();
    }

    Pending request{0.25f};  // an attack or a skill
    Pending skill{0.5f};     // only a skill
};
