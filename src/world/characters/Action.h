#pragma once

#include "base/CodeSet.h"
#include "base/Math.h"
#include "base/TimePoint.h"
#include "world/characters/EntityTypes.h"
#include "world/characters/ServerId.h"

// An action says what a character is to do. It becomes motions, and each motion becomes clips.

enum class ActionType
{
    None = 0,
    Stand = 1,
    Move = 2,
    Approach = 3,
    MeleeAttack = 4,
    MultiAttack = 5,
    RangedAttack = 6,
    DrawWeapon = 7,
    SheatheWeapon = 8,
    Skill = 9,
    Hit = 10,
    Mount = 11,
    Dismount = 12,
    Die = 13,
    LieDead = 14,
    ReadyAttack = 15,
    Idle = 16,
    ApproachToAttack = 17,
    Guard = 18,
    PickUp = 19,
    PendingSkill = 20,
    Interact = 21,
    LightStep = 22,
    StartMeditation = 23,
    Meditate = 24,
    EndMeditation = 25,
    FirstEmote = 26,
    LastEmote = 44,
    ClassChange = 45,
    Leap = 46,  // to a point and back
    LeapBack = 47,
    Cast = 48,
    Harvest = 49,
    SecondHarvest = 50,
    Sit = 51,
    LieDown = 52,
    Cheer = 53,
};

enum class Motion
{
    None = -1,
    Stand = 0,
    Walk = 1,
    Move = 2,
    MeleeAttack = 3,
    MultiAttack = 4,
    RangedAttack = 5,
    Approach = 6,
    Chase = 8,
    Follow = 9,
    DrawWeapon = 10,
    SheatheWeapon = 11,
    Hit = 12,
    MountStart = 13,
    MountHold = 14,
    MountJump = 15,
    DismountJump = 16,
    Fall = 17,
    Die = 18,
    Guard = 20,
    ReadyAttack = 21,
    Idle = 22,
    ApproachToAttack = 23,
    PendingSkill = 24,
    LightStep = 25,
    PickUp = 26,
    SkillStart = 27,
    SkillDash = 28,
    SkillCast = 29,
    Interact = 30,
    StartMeditation = 31,
    Meditate = 32,
    EndMeditation = 33,
    FirstEmote = 34,
    LastEmote = 52,
    ClassChangeStart = 53,
    ClassChangeEffect = 54,
    ClassChangeEnd = 55,
    LeapStart = 56,
    LeapOut = 57,
    LeapStrike = 58,
    LeapBack = 59,
    Cast = 60,
    Harvest = 61,
    SecondHarvest = 62,
    Sit = 63,
    LieDown = 64,
    Cheer = 66,
};

constexpr bool IsSkillMotion(Motion motion)
{
    return motion >= Motion::SkillStart && motion <= Motion::SkillCast;
}

constexpr bool IsMeditationMotion(Motion motion)
{
    return motion >= Motion::StartMeditation && motion <= Motion::EndMeditation;
}

// Whether it is not the end of its clip that ends it.
constexpr bool IsLasting(Motion motion)
{
    using enum Motion;
    return IsOneOf(motion, Walk, Move, Approach, Chase, Follow, LightStep, Meditate, Cast);
}

// Which step runs each frame.
enum class ActionState
{
    Standing = 0,
    Moving = 1,
    SkillCast = 2,
    Approaching = 3,
    Chasing = 4,
    Dying = 5,
    MeleeAttack = 6,
    MultiAttack = 7,
    RangedAttack = 8,
    Skill = 10,
    LightStep = 11,
    Jumping = 12,
    ApproachToAttack = 13,
    ApproachToInteract = 14,
    ApproachToCast = 15,
    Mounting = 16,
    Meditating = 17,
    Leaping = 18,
    Casting = 19,
    Harvesting = 20,
    SecondHarvesting = 21,
    Sitting = 22,
    LyingDown = 23,
};

struct Action
{
    ActionType type = ActionType::None;
    int targetSid = kNoSid;
    int skillId = -1;
    Vector3 point{};        // a move's destination, or what to face
    uint8_t hitNumber = 0;  // of the local player's blow or skill: what the server calls it
};

struct MotionEntry
{
    Motion motion = Motion::None;
    bool interrupt = false;  // does not wait for the running clip
};

constexpr int kNoClip = -1;

struct ClipEntry
{
    int clip = kNoClip;
    bool interrupt = false;  // does not wait for the running clip
    bool once = false;
    float speed = 1;
    float holdTime = 0;  // 0: the clip's own length
};

// A move as the server reports it.
struct TrackRecord
{
    Vector3 start{};
    Vector3 end{};
    float speed = 0;
    TimePoint startTime;
    uint8_t flag = 0;
    MoveMode mode = MoveMode::Stopped;
    uint8_t purpose = 0;  // of a move of the local player
};
