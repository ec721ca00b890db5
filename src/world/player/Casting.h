#pragma once

#include "base/Clock.h"

#include <cstdint>

enum class CastKind
{
    Skill = 0,
    Appraisal = 1,
    Harvest = 2,
};

// What the local player is casting. Times are seconds of the program clock.
struct Casting
{
    void SetCastTime(float seconds)
    {
        total = seconds;
        elapsed = 0;
        countedAt = GetElapsedTime();
    }

    void Clear()
    {
        slot = 0;
        targetSid = skillId = 0;
        total = elapsed = 0;
        running = done = false;
    }

    CastKind kind = CastKind::Skill;
    int skillId = 0;
    int targetSid = 0;  // of a harvest, the house
    uint16_t slot = 0;  // of the item that is appraised
    bool running = false;
    bool done = false;  // and its skill may be used
    float total = 0;
    float elapsed = 0;
    float countedAt = 0;    // when `elapsed` last grew
    float requestedAt = 0;  // 0 once another cast may be asked for

    // The appraisal that the player has been offered.
    uint16_t offeredSlot = 0;
    int64_t offeredCost = 0;
};
