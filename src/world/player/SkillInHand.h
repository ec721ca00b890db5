#pragma once

#include "base/Math.h"
#include "world/characters/ServerId.h"

// What came of using a skill.
enum class SkillResult
{
    Refused = -2,
    Unreachable = -1,
    NotNow = 0,
    Waiting = 1,  // for a point to aim at
    Sent = 10,
};

// The skill that the local player is about to use, and on whom. Its row is the player's m_pSkill.
struct SkillInHand
{
    int id = -1;
    int targetSid = kNoSid;
    Vector3 point;
    int itemTargetSid = kNoSid;  // of the skill that an item casts
    int aimedId = 0;             // of the skill that waits for its point on the ground
    bool needsOtherWeapon = false;
};
