#pragma once

#include "base/TimePoint.h"
#include "data/rows/SkillRows.h"

#include <array>
#include <optional>

// A fury skill is not cast from its technique but through the inner art of the same id.
bool IsFurySkill(const SkillTableRow& skill);
// The first of the skill's unlocks that names this position; null when none does.
const SkillUnlock* FindUnlock(const SkillTableRow& skill, int positionCode);
// Nothing for an unused unlock, and for one that names no cell.
std::optional<int> CellOpenedBy(const SkillUnlock& unlock);
// What it takes to pass a level of a technique, skill or inner art.
int64_t GetLevelExperience(int level, size_t expColumn);

// The three kinds of points that a technique has been given. They hold for all its skills.
struct TechniquePoints
{
    static constexpr int kKindCount = 3;

    uint8_t pointA = 0;
    uint8_t pointB = 0;
    uint8_t pointC = 0;

    // An unknown kind is ignored.
    void Set(int kind, uint8_t value);
    uint8_t Get(int kind) const;
    int Total() const { return pointA + pointB + pointC; }
};

struct CoolDown
{
    TimePoint startTime;
    float duration = 0;

    float Remaining() const;
    bool IsRunning() const { return Remaining() > 0; }
};

// A skill of a technique, or an inner art. An id of 0 marks an empty place.
struct LearnedSkill
{
    int32_t id = 0;
    int level = 0;
    int maxLevel = 0;       // of a skill
    bool unlocked = false;  // the skills that it depends on are high enough
    TechniquePoints points{};
    CoolDown coolDown{};

    bool IsMastered() const { return level == maxLevel; }
    // In seconds.
    float GetReuseDelay(const SkillTableRow& row) const;
};

struct LearnedTechnique
{
    int32_t id = 0;
    TechniquePoints points{};
    uint8_t allowance = 0;  // how many points it may be given
    std::array<LearnedSkill, kSkillsPerUkung> skills{};

    int PointsLeft() const { return allowance - points.Total(); }
    int SumOfLevels() const;

    void SetPoints(TechniquePoints newPoints);
    // False, with the cell left empty, when the technique has another skill there.
    bool PlaceSkill(int cell, int32_t skillId, int level);
    // Locks or unlocks the skills that depend on it.
    void SetSkillLevel(int cell, int level);
    bool HasSkillAt(int cell) const;

private:
    bool IsOpenedByOthers(int cell) const;
};

// How packets name the slots of the inner arts.
namespace art_code
{
inline constexpr int kFirstFury = 5;
inline constexpr int kMovement = 8;
}  // namespace art_code

// What a character has learned. It is changed through the window that shows it, CUISingong.
struct SkillBook
{
    static constexpr int kTechniqueCount = 7;
    static constexpr int kSlotCount = 3;
    static constexpr int kMovementSlot = 2;

    std::array<LearnedTechnique, kTechniqueCount> techniques;
    std::array<LearnedSkill, kSlotCount> arts;      // the inner arts that have levels
    std::array<LearnedSkill, kSlotCount> furyArts;  // each stands for the fury skill of the same id
    uint32_t availablePoints = 0;
    int levelCount = 0;  // inner-art levels gained so far
    uint8_t lockLevel = 0;

    // Each is null when there is none.
    const LearnedSkill* FindSkill(int32_t skillId) const;
    LearnedSkill* FindSkill(int32_t skillId);
    const LearnedSkill* FindArt(int32_t id) const;
    const LearnedSkill* FindFuryArt(int32_t id) const;
    // Among the fury arts for a fury skill, else among the techniques' skills.
    const LearnedSkill* Find(const SkillTableRow& skill) const;
    // The light step.
    const LearnedSkill* MovementArt() const;

    // 0 for what is not learned.
    int GetSkillLevel(int32_t skillId) const;
    int GetMovementLevel() const { return arts[kMovementSlot].level; }

    // The slot that a code names, and the code that a request names a slot by.
    static std::optional<int> ArtSlotOf(int code);
    static std::optional<int> FurySlotOf(int code);
    static int CodeOfArtSlot(int slot) { return slot == kMovementSlot ? art_code::kMovement : slot; }
    static bool IsFuryCode(int code)
    {
        return code >= art_code::kFirstFury && code < art_code::kFirstFury + kSlotCount;
    }
};

// The local player's.
inline SkillBook g_SkillBook;
