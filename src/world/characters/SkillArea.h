#pragma once

#include "base/CodeSet.h"
#include "base/Math.h"
#include "data/rows/SkillRows.h"

// Values of SkillTableRow::statCode for which the client has rules.
namespace skill_code
{
enum : uint8_t
{
    kWeaponGlow = 10,
    kShield = 11,
    kCharge = 27,  // reaches only those to whom the way is free
    kAmbush = 28,  // out of stealth
    kFinish = 32,  // a badly wounded target
    kBlink = 34,   // moves its caster
    kChangeForm = 42,
    kStepBehind = 43,
    kCommandPet = 53,
};
}  // namespace skill_code

// Values of SkillTableRow::skillType.
enum class AreaType : uint8_t
{
    OneTarget = 0,
    ConeAtTarget = 1,
    CircleAtTarget = 2,
    ConeAtCaster = 3,
    CircleAtCaster = 4,
    Chain = 5,  // its targets are named by rising distance
    Ground = 6,
    SecondGround = 7,
};

// Of SkillTableRow::areaKind.
constexpr uint8_t kAreaOfFriends = 1;

inline AreaType AreaTypeOf(const SkillTableRow& skill)
{
    return static_cast<AreaType>(skill.skillType);
}

// The player chooses the spot. Nobody is named.
inline bool IsAimedAtGround(const SkillTableRow& skill)
{
    return IsOneOf(AreaTypeOf(skill), AreaType::Ground, AreaType::SecondGround);
}

inline bool IsAroundCaster(AreaType type)
{
    return IsOneOf(type, AreaType::ConeAtCaster, AreaType::CircleAtCaster);
}

// The ground that a skill covers.
struct SkillArea
{
    AreaType type = AreaType::OneTarget;
    Vector3 caster{};
    Vector3 centre{};
    float radius = 0;      // below 0: it covers nothing
    float lineLength = 0;  // it also covers the cells this far from the caster towards the centre

    float DistanceTo(const Vector3& point) const { return (point - centre).Flat().Magnitude(); }
};

bool TestAreaShape(const SkillArea& area, const Vector3& point);
// Whether one can walk straight there.
bool IsWayFree(const Vector3& from, const Vector3& to);
