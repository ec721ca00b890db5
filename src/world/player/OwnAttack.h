#pragma once

#include "base/TimePoint.h"
#include "world/characters/Action.h"
#include "world/characters/ServerId.h"

// What the local player walks up for.
enum class RangeKind
{
    Attack = 1,
    Interaction = 2,
    Skill = 3,
};

enum class RangeResult
{
    Approach = 0,  // out of range; the approach point has been written
    OwnCell = 1,   // out of range, but the approach would end where the player stands
    InRange = 2,
    AtEdge = 3,
    Unknown = 4,  // a table row is missing: neither move nor act
};

enum class AttackResult
{
    Unattackable = -1,
    NotSent = 0,  // refused for now, or an approach has begun
    Sent = 1,
};

// The plain attack of the local player.
struct OwnAttack
{
    int targetSid = kNoSid;
    bool repeats = false;
    bool isHeld = false;          // by a buff, while it repeats
    bool continuesCombo = false;  // the next one
    TimePoint lastTime;
    ActionType action = ActionType::MeleeAttack;  // how the last request will be shown
    uint8_t grantedCritical = 0;                  // not 0: by the server, for the next attack
};
