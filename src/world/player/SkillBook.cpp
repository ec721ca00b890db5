/*
 * Keeps what a character has learned: rows of techniques with their skills, inner arts and fury
 * arts, along with their levels, points and cool-downs. Changes arrive by row and cell or by art
 * code; SkillBook resolves these and hands technique changes to LearnedTechnique, which also locks
 * and unlocks dependent skills. SetRow has to come first for a row, since the other row calls
 * ignore one without a technique. Points are copied into each skill, so that costs and delays need
 * only the skill and its table row.
 */
#include "world/player/SkillBook.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Math.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

namespace
{
constexpr uint8_t kFurySkillKind = 3;

constexpr uint8_t TechniquePoints::*kPointsByKind[] = {&TechniquePoints::pointA, &TechniquePoints::pointB,
                                                       &TechniquePoints::pointC};

bool IsIndex(int index, size_t count)
{
    return index >= 0 && static_cast<size_t>(index) < count;
}

const LearnedSkill* FindAmong(std::span<const LearnedSkill> entries, int32_t id)
{
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [id](const LearnedSkill& entry) { return entry.id == id; });
    return id != 0 && found != entries.end() ? &*found : nullptr;
}
}  // namespace

bool IsFurySkill(const SkillTableRow& skill)
{
    return skill.skillKind == kFurySkillKind;
}

const SkillUnlock* FindUnlock(const SkillTableRow& skill, int positionCode)
{
    for (const SkillUnlock& unlock : skill.unlocks)
        if (unlock.code != 0 && unlock.code == positionCode)
            return &unlock;
    return nullptr;
}

std::optional<int> CellOpenedBy(const SkillUnlock& unlock)
{
    // Position codes count from 1: code 1 is cell 0, and an unused code 0 falls out as -1.
    const int cell = unlock.code - 1;
    return unlock.level != 0 && IsIndex(cell, kSkillsPerUkung) ? std::optional(cell) : std::nullopt;
}

// The table holds running totals, so a level costs the difference: with 100 for level 1 and 250
// for level 2, level 2 takes 150. A missing row counts as 0.
int64_t GetLevelExperience(int level, size_t expColumn)
{
    const auto atEndOf = [expColumn](int passed) -> int64_t {
        const UkungExpRow* row = g_pTableMgr->ukungExperience.Find(passed);
        return row ? row->Experience(expColumn) : 0;
    };
    return atEndOf(level) - (level > 0 ? atEndOf(level - 1) : 0);
}

void TechniquePoints::Set(int kind, uint8_t value)
{
    if (IsIndex(kind, kKindCount))
        this->*kPointsByKind[kind] = value;
}

uint8_t TechniquePoints::Get(int kind) const
{
    return IsIndex(kind, kKindCount) ? this->*kPointsByKind[kind] : 0;
}

float CoolDown::Remaining() const
{
    return duration > 0 ? std::max(startTime + duration - GetElapsedTime(), 0.0f) : 0;
}

float LearnedSkill::GetCastTime(const SkillTableRow& row) const
{
    return static_cast<float>(level) * row.castTime.perLevel + row.castTime.base;
}

int LearnedSkill::GetManaCost(const SkillTableRow& row) const
{
    // Each point of pointA takes a fifteenth off the part that grows with the level. Base 20, 15
    // per level, level 4 and pointA 1 give 20 + 10/15 * 60 = 60.
    const float pointFactor = static_cast<float>(11 - points.pointA) / 15;
    return ToInt<int>(
        std::round(row.manaCost.base + pointFactor * row.manaCost.perLevel * static_cast<float>(level)));
}

float LearnedSkill::GetReuseDelay(const SkillTableRow& row) const
{
    // pointC scales the per-level part by 1 at 0 points and by 1.4 at 10. The table counts in
    // tenths: base 100, -5 per level, level 4 and 10 points give 100 - 28 = 72, or 7.2 seconds.
    const auto ratio = static_cast<float>((points.pointC + 25) / 25.0);
    const double tenths = static_cast<double>(row.reusePerLevel) * level * ratio + row.reuseBase;
    return std::max(static_cast<float>(tenths / 10), 0.0f);
}

void LearnedSkill::StartCoolDown(float remaining)
{
    const SkillTableRow* row = SkillTable::Find(id);
    const float length = row ? GetReuseDelay(*row) : 0;
    // A delay that has partly run is dated back: 3 of 8 seconds left means a start 5 seconds ago.
    // If remaining is not below the full length, or the skill has no table row, the old cool-down
    // stays.
    if (length > remaining)
        coolDown = {GetElapsedTime() - (remaining > 0 ? length - remaining : 0), length};
}

// ---- A technique

int LearnedTechnique::SumOfLevels() const
{
    int sum = 0;
    for (const LearnedSkill& skill : skills)
        sum += skill.level;
    return sum;
}

void LearnedTechnique::SetPoints(TechniquePoints newPoints)
{
    points = newPoints;
    for (LearnedSkill& skill : skills)
        skill.points = points;
}

bool LearnedTechnique::HasSkillAt(int cell) const
{
    return IsIndex(cell, skills.size()) && skills[cell].id != 0;
}

bool LearnedTechnique::PlaceSkill(int cell, int32_t skillId, int level)
{
    if (!IsIndex(cell, skills.size()))
        return false;

    // Cleared first, so that every failure below leaves the cell empty.
    skills[cell] = {};
    const UkungTableRow* technique = UkungTable::Find(id);
    if (!technique)
        return false;
    if (technique->skillIds[cell] != skillId)
    {
        WriteLog("무공서의 스킬아이디가 서버랑 틀리네 서버ID : {} 클라ID : {}", skillId,
                 technique->skillIds[cell]);
        return false;
    }

    // Unlocked at once are a skill that has a level, the one in cell 0 and one opened by a skill
    // already placed. Without a table row the cell stays empty, yet the result is true.
    if (const SkillTableRow* row = SkillTable::Find(skillId))
        skills[cell] = {.id = skillId,
                        .level = level,
                        .maxLevel = row->maxLevel,
                        .unlocked = level != 0 || cell == 0 || IsOpenedByOthers(cell),
                        .points = points};
    return true;
}

// The first skill that names the cell decides.
bool LearnedTechnique::IsOpenedByOthers(int cell) const
{
    for (const LearnedSkill& skill : skills)
    {
        const SkillTableRow* row = skill.id != 0 ? SkillTable::Find(skill.id) : nullptr;
        if (const SkillUnlock* unlock = row ? FindUnlock(*row, cell + 1) : nullptr)
            return skill.level >= unlock->level;
    }
    return false;
}

void LearnedTechnique::SetSkillLevel(int cell, int level)
{
    if (!HasSkillAt(cell))
        return;

    skills[cell].level = level;
    const SkillTableRow* row = SkillTable::Find(skills[cell].id);
    const UkungTableRow* technique = UkungTable::Find(id);
    if (!row || !technique)
        return;

    for (const SkillUnlock& unlock : row->unlocks)
    {
        const std::optional<int> dependent = CellOpenedBy(unlock);
        if (!dependent)
            continue;
        // Falling below the needed level locks the dependent skill again but keeps it in its cell.
        const bool opens = level >= unlock.level;
        // An empty cell is filled at level 0 from the technique's row. That can fail, so
        // HasSkillAt is asked again before unlocking.
        if (opens && !HasSkillAt(*dependent))
            PlaceSkill(*dependent, technique->skillIds[*dependent], 0);
        skills[*dependent].unlocked = opens && HasSkillAt(*dependent);
    }
}

// ---- Changes of the book

LearnedTechnique* SkillBook::TechniqueAt(int row)
{
    return IsIndex(row, techniques.size()) && techniques[row].id != 0 ? &techniques[row] : nullptr;
}

void SkillBook::SetRow(int row, int32_t techniqueId)
{
    // Starts the row afresh, even for the same technique, so points and skills must be set after
    // it.
    if (techniqueId != 0 && IsIndex(row, techniques.size()))
        techniques[row] = {.id = techniqueId};
}

void SkillBook::SetRowPoints(int row, TechniquePoints points, uint8_t allowance)
{
    if (LearnedTechnique* technique = TechniqueAt(row))
    {
        technique->SetPoints(points);
        technique->allowance = allowance;
    }
}

void SkillBook::SetRowPoint(int row, int32_t techniqueId, int kind, uint8_t value)
{
    LearnedTechnique* technique = TechniqueAt(row);
    // The id must still match, so that a change meant for another technique does not land on this
    // one.
    if (!technique || technique->id != techniqueId)
        return;
    TechniquePoints points = technique->points;
    points.Set(kind, value);
    technique->SetPoints(points);
}

void SkillBook::SetRowItem(int row, int cell, int32_t skillId, int level)
{
    LearnedTechnique* technique = TechniqueAt(row);
    if (skillId == 0 || !technique)
        return;
    // The order matters: SetSkillLevel acts only on a filled cell. It stores the same level again
    // but also opens or locks the dependent skills.
    technique->PlaceSkill(cell, skillId, level);
    technique->SetSkillLevel(cell, level);
}

void SkillBook::SetSkillLevel(int row, int cell, int level)
{
    if (LearnedTechnique* technique = TechniqueAt(row))
        technique->SetSkillLevel(cell, level);
}

void SkillBook::RemoveRow(int row, int32_t techniqueId)
{
    if (LearnedTechnique* technique = TechniqueAt(row); technique && technique->id == techniqueId)
        *technique = {};
}

uint8_t SkillBook::AllowanceOf(int classCode)
{
    return GetClassTier(classCode) != 0 ? LearnedTechnique::kPromotedAllowance : 0;
}

void SkillBook::OnPromoted(int classCode)
{
    // Only rows filled by now are changed; a later SetRow starts with an allowance of 0.
    for (LearnedTechnique& technique : techniques)
        if (technique.id != 0)
            technique.allowance = AllowanceOf(classCode);
}

LearnedSkill* SkillBook::ArtAt(int code)
{
    if (IsFuryCode(code))
        return &furyArts[code - art_code::kFirstFury];
    // Codes 5 to 7 are fury slots 0 to 2, code 8 is arts slot 2, and 0 to 2 name arts slots
    // directly; 3, 4 and the rest give null.
    const int slot = code == art_code::kMovement ? kMovementSlot : code;
    return IsIndex(slot, kSlotCount) ? &arts[slot] : nullptr;
}

void SkillBook::AddArt(int code, int32_t id, int level)
{
    if (LearnedSkill* art = id != 0 ? ArtAt(code) : nullptr)
        *art = {.id = id, .level = level};
}

void SkillBook::RemoveArt(int code, int32_t id)
{
    if (LearnedSkill* art = ArtAt(code); art && art->id == id)
        *art = {};
}

void SkillBook::SetArtLevel(int code, int level)
{
    // A fury art has none of its own.
    if (LearnedSkill* art = ArtAt(code); art && art->id != 0 && !IsFuryCode(code))
        art->level = level;
}

std::optional<float> SkillBook::StartCoolDown(int32_t skillId)
{
    LearnedSkill* skill = FindSkill(skillId);
    const SkillTableRow* row = skill ? SkillTable::Find(skillId) : nullptr;
    if (!row)
        return std::nullopt;
    skill->StartCoolDown();
    return skill->GetReuseDelay(*row);
}

void SkillBook::StartSharedCoolDown(float seconds)
{
    // With 1.5 seconds, a skill that has 1 left is set to 1.5 and one with 4 left runs on. With 0
    // each gets a duration of 0, which Remaining takes as not running.
    for (LearnedTechnique& technique : techniques)
        for (LearnedSkill& skill : technique.skills)
            if (skill.id != 0 && (seconds == 0 || skill.coolDown.Remaining() < seconds))
                skill.coolDown = {GetElapsedTime(), seconds};
}

void SkillBook::SetCellCooldown(int row, int cell, uint16_t remainingTenths)
{
    LearnedTechnique* technique = TechniqueAt(row);
    // 35 tenths become 3.5 seconds. 0 is left out because StartCoolDown would take it for a full
    // delay.
    if (technique && technique->HasSkillAt(cell) && remainingTenths != 0)
        technique->skills[cell].StartCoolDown(remainingTenths / 10.0f);
}

// ---- Finding

const LearnedSkill* SkillBook::FindSkill(int32_t skillId) const
{
    for (const LearnedTechnique& technique : techniques)
        if (const LearnedSkill* skill = FindAmong(technique.skills, skillId))
            return skill;
    return nullptr;
}

LearnedSkill* SkillBook::FindSkill(int32_t skillId)
{
    // The const may be cast away because this overload is called only on a book that is not const.
    return const_cast<LearnedSkill*>(std::as_const(*this).FindSkill(skillId));
}

const LearnedSkill* SkillBook::FindArt(int32_t id) const
{
    return FindAmong(arts, id);
}

const LearnedSkill* SkillBook::FindFuryArt(int32_t id) const
{
    return FindAmong(furyArts, id);
}

const LearnedSkill* SkillBook::Find(const SkillTableRow& skill) const
{
    return IsFurySkill(skill) ? FindFuryArt(skill.id) : FindSkill(skill.id);
}

const LearnedSkill* SkillBook::MovementArt() const
{
    return arts[kMovementSlot].id != 0 ? &arts[kMovementSlot] : nullptr;
}

int SkillBook::GetSkillLevel(int32_t skillId) const
{
    const LearnedSkill* skill = FindSkill(skillId);
    return skill ? skill->level : 0;
}
