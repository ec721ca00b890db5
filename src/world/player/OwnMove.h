#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"
#include "world/characters/ServerId.h"

#include <cstdint>

// Why the local player moves. The move request carries it.
enum class MovePurpose : uint8_t
{
    Plain = 0,
    Attack = 1,
    Interaction = 2,
    Skill = 3,
    RunUp = 4,  // to where a light step takes off
    ChainedLightStep = 5,
};

// The argument of the move request.
enum class MoveReport
{
    GoOn = 0,
    StopAtPoint = 1,
    StopNow = 2,
};

// What the local player walks up to somebody for. The skill in hand may become another on the way.
struct SkillErrand
{
    int skillId = 0;
    int targetSid = kNoSid;
    Vector3 point;
};

// Where the local player is going, and what the server knows of it.
struct OwnMove
{
    MovePurpose purpose = MovePurpose::Plain;
    SkillErrand skill;  // for MovePurpose::Skill
    Vector3 destination;
    Vector3 lightStep;  // where a light step goes after its run-up or its present leg

    Vector3 reported;       // the destination of the last request
    TimePoint reportTime;   // in whole seconds
    bool isUntold = false;  // the last request was held back
};
