#pragma once

#include "base/TimePoint.h"
#include "data/rows/SkillRows.h"
#include "world/PlayerData.h"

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
    bool operator==(const TechniquePoints&) const = default;
};

struct CoolDown
{
    TimePoint startTime;
    float duration = 0;

    float Remaining() const;
    bool IsRunning() const { return Remaining() > 0; }
    bool operator==(const CoolDown&) const = default;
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
    int GetManaCost(const SkillTableRow& row) const;
    // Both in seconds.
    float GetCastTime(const SkillTableRow& row) const;
    float GetReuseDelay(const SkillTableRow& row) const;
    // Lets the re-use delay run from its start, or with so many seconds left if those are fewer.
    void StartCoolDown(float remaining = 0);
    bool operator==(const LearnedSkill&) const = default;
};

struct LearnedTechnique
{
    // The points that it may be given once the character has been promoted.
    static constexpr uint8_t kPromotedAllowance = 10;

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
    bool operator==(const LearnedTechnique&) const = default;

private:
    bool IsOpenedByOthers(int cell) const;
};

// How packets name the slots of the inner arts.
namespace art_code
{
inline constexpr int kFirstFury = 5;
inline constexpr int kMovement = 8;
}  // namespace art_code

// What a character has learned. A row, cell or code that names no place changes nothing.
struct SkillBook
{
    static constexpr int kTechniqueCount = 7;
    static constexpr int kSlotCount = 3;
    static constexpr int kMovementSlot = 2;

    // ---- Techniques

    void SetRow(int row, int32_t techniqueId);
    void SetRowPoints(int row, TechniquePoints points, uint8_t allowance);
    void SetRowPoint(int row, int32_t techniqueId, int kind, uint8_t value);
    void SetRowItem(int row, int cell, int32_t skillId, int level);
    void SetSkillLevel(int row, int cell, int level);
    void RemoveRow(int row, int32_t techniqueId);
    // What a class may spend on each technique.
    static uint8_t AllowanceOf(int classCode);
    void OnPromoted(int classCode);

    // ---- Inner arts, by their codes in packets

    void AddArt(int code, int32_t id, int level = 0);
    void RemoveArt(int code, int32_t id);
    void SetArtLevel(int code, int level);

    // ---- Cool-downs

    // Returns the skill's own re-use delay in seconds, or nothing for a skill not in the book.
    std::optional<float> StartCoolDown(int32_t skillId);
    // For all skills. A longer one of a skill's own runs on; 0 ends what runs.
    void StartSharedCoolDown(float seconds);
    // As the server reports one that is running.
    void SetCellCooldown(int row, int cell, uint16_t remainingTenths);

    std::array<LearnedTechnique, kTechniqueCount> techniques;
    std::array<LearnedSkill, kSlotCount> arts;      // the inner arts that have levels
    std::array<LearnedSkill, kSlotCount> furyArts;  // each stands for the fury skill of the same id
    uint32_t availablePoints = 0;
    int64_t experience = 0;  // the character's, which earns them
    int levelCount = 0;      // inner-art levels gained so far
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

    // By which a request names a slot.
    static int CodeOfArtSlot(int slot) { return slot == kMovementSlot ? art_code::kMovement : slot; }

    bool operator==(const SkillBook&) const = default;

private:
    static bool IsFuryCode(int code)
    {
        return code >= art_code::kFirstFury && code < art_code::kFirstFury + kSlotCount;
    }
    // Null for a row without a technique.
    LearnedTechnique* TechniqueAt(int row);
    // Null for a code that names no slot.
    LearnedSkill* ArtAt(int code);
};

// The local player's.
inline SkillBook g_SkillBook = PlayerFact(&g_SkillBook);
