// The labels in this file's tables are the string-table ids that the row's fields are named after.
#include "windows/items/tooltip/SkillTooltip.h"

#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "data/TimeUnits.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "world/CurrentZone.h"
#include "world/characters/Looks.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

#include <cmath>

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextDamage = 58;
constexpr int32_t kTextTypePrefix = 73;
constexpr int32_t kTextSkillType = 79;
constexpr int32_t kTextRange = 80;
constexpr int32_t kTextHeals = 93;
constexpr int32_t kTextUnlocks = 382;
constexpr int32_t kTextAtLevel = 383;
constexpr int32_t kTextDamageRate = 422;
constexpr int32_t kTextReuseDelay = 567;
constexpr int32_t kTextForm = 571;  // followed by the names of the forms
constexpr int32_t kTextCastTime = 619;
constexpr int32_t kTextRateRange = 661;
constexpr int32_t kTextFuryDefence = 670;
constexpr int32_t kTextFuryAttack = 674;
constexpr int32_t kTextFuryDamage = 675;
constexpr int32_t kTextFuryHealth = 676;
constexpr int32_t kTextPrerequisite = 3130;
constexpr int32_t kTextGroundRadius = 3149;
constexpr int32_t kUITextHitsSeveral = 1018;

constexpr Color kPrerequisiteColour = 0xFF5AA803;

// Values of SkillTableRow's fields.
constexpr uint8_t kWeakeningKind = 1;
constexpr uint8_t kFirstAreaType = 1;
constexpr uint8_t kLastAreaType = 5;
constexpr uint8_t kSingleRecoveryCode = 14;
constexpr uint8_t kShrinkingCode = 38;
constexpr uint8_t kRateCode = 42;
constexpr uint8_t kTenthsOfPercent = 1;
constexpr uint8_t kNegative = 2;
constexpr uint8_t kRateRangeKind = 100;

// Ranges of UkungTableRow::ukungCode.
constexpr int kFirstPromotedTechnique = 20;
constexpr int kFirstMasterTechnique = 40;
constexpr int kLastMasterTechnique = 48;

// Indexed by skillType from 0, so the order matters. AddHead writes "!!" for a type past the end.
constexpr int32_t kTypeTexts[] = {74, 75, 76, 77, 78, 491, 3150, 3151, 668};
// By stat code, from 1.
constexpr int32_t kFuryStatTexts[] = {676, 669, 670, 671, 672, 673, 674, 675, 669,
                                      671, 672, 675, 671, 674, 286, 667, 676};
// Pairs a stat code with its label. A code that is not listed gets no line in AddStatEffectLine,
// and several codes may share a label, as 38 and 40 do.
constexpr std::pair<uint8_t, int32_t> kStatTexts[] = {
    {4, 96},   {6, 606},  {7, 607},  {8, 51},  {9, 58},   {10, 404}, {11, 405},
    {13, 662}, {19, 667}, {25, 627}, {31, 98}, {32, 422}, {38, 685}, {39, 617},
    {40, 685}, {41, 422}, {42, 415}, {43, 58}, {44, 611}, {45, 613}, {46, 614},
    {47, 612}, {49, 29},  {50, 30},  {51, 31}, {52, 616}, {54, 664}, {65, 641},
};

// The format is given by the call and not by the line, so one list holds only lines of the same
// format.
struct ValueLine
{
    int32_t label;
    LevelValue value;
};

// A negative base counts, but negative growth on a zero base does not.
bool HasBaseOrGrows(LevelValue value)
{
    return value.base != 0 || value.perLevel > 0;
}

template <class Base>
bool IsAnyPositive(const GrowthRange<Base>& range)
{
    return range.min.base > 0 || range.max.base > 0 || range.min.perLevel > 0 || range.max.perLevel > 0;
}

bool HoldsWeapon(const CharacterSheet& character, uint8_t weaponCode)
{
    return weaponCode == item_kind::kAnyWeapon || weaponCode == WeaponOf(character.weaponKind);
}
}  // namespace

// Writes the skill in two passes, each with a SkillTooltip of its own: first at the learned level,
// then at the next. An unknown skill leaves the writer restarted and without new lines.
void SkillTooltip::BuildSkillTooltip(TooltipWriter& out, const CUIItemIcon& icon)
{
    out.Restart();
    const SkillTableRow* row = SkillTable::Find(icon.item.itemId);
    if (!row)
        return;

    const CharacterSheet character = SheetOf(icon.otherCharacter);
    const SkillBook* book = GetSkillBookOf(icon.otherCharacter);
    const LearnedSkill* learned = book ? book->FindSkill(row->id) : nullptr;
    for (const bool next : {false, true})
    {
        // Stands before the test for a learned skill, so a sealed icon carries the note in both
        // passes, learned or not.
        if (icon.item.state == ItemState::Sealed)
        {
            out.Line(GetTableString(tooltip_text::kSealed), kRed);
            out.Blank();
        }
        // The second pass is dropped at the maximum level kept with the learned skill. A skill
        // missing from the book gets neither pass.
        if (learned && !(next && learned->level >= learned->maxLevel))
            SkillTooltip(out, *row, *learned, character, next).Write();
    }
}

// The level shown is one higher in the next pass, and also for a fury still at level 0, which
// shows level 1 in both passes. IsFury runs while the members are being set up, so whatever it
// reads must be declared before m_level. The technique can be null.
SkillTooltip::SkillTooltip(TooltipWriter& out, const SkillTableRow& row, const LearnedSkill& learned,
                           const CharacterSheet& character, bool next)
    : m_out(out), m_row(row), m_technique(UkungTable::Find(row.ukungId)), m_learned(learned),
      m_character(character), m_next(next),
      m_level(learned.level + (next || (IsFury() && learned.level == 0) ? 1 : 0)),
      m_colour(next ? kRed : kWhite), m_topTier(GetClassTier(character.classCode) == 2)
{}

// Both ends are included, and a skill without a technique is in no range.
bool SkillTooltip::IsInTechniques(int firstCode, int lastCode) const
{
    return m_technique && m_technique->ukungCode >= firstCode && m_technique->ukungCode <= lastCode;
}

void SkillTooltip::AddNumber(int32_t label, double value, const char* format)
{
    m_out.Number(format, GetTableString(label), value, m_colour);
}

void SkillTooltip::AddRange(int32_t label, double low, double high)
{
    m_out.Line(m_colour, "{}: {:.0f} - {:.0f}", GetTableString(label), low, high);
}

// Runs the sections in the order shown on screen. It can end early in two places, after the range
// lines or when AddValueLines returns false, and what has been written by then stays.
void SkillTooltip::Write()
{
    m_out.Blank();
    // A fury at level 0 shows level 1 in both passes, so its second pass gets no next-level
    // header.
    if (!m_next)
        AddHead();
    else if (!IsFury() || m_learned.level != 0)
        m_out.Line(GetUIString(tooltip_ui_text::kNextLevel), kHeader);
    AddRangeLines();
    // A top-tier character's skill without a technique ends here, in either pass.
    if (m_topTier && !m_technique)
        return;
    AddPowerLines();

    // Counted after the power lines, so that only damage, value and stat lines decide whether a
    // blank line follows the rates.
    const int start = m_out.Count();
    AddDamageLine();
    if (!AddValueLines())
        return;
    // Furies read their stat through a different table. For one at level 0 the second pass would
    // repeat the same stat line, so it is left out.
    if (!IsFury())
        AddStatEffectLine();
    else if (!m_next || m_learned.level != 0)
        AddSkillStatLine();
    const bool hasValues = m_out.Count() > start;
    AddRateLines();
    if (hasValues)
        m_out.Blank();

    // The cost is looked up by the learned level, not by the raised level this pass displays.
    if (m_next && m_learned.level < m_row.maxLevel)
        m_out.Pair(GetTableString(tooltip_text::kExperienceNeeded),
                   GetLevelExperience(m_learned.level, m_row.expColumn), kExperience);
}

// ---- The head

void SkillTooltip::AddHead()
{
    m_out.Line(kHeader, "[{}]", m_row.name);
    m_out.Blank();
    // The table marks a missing description with the word NULL as text.
    if (m_row.description != "NULL")
        m_out.Line(m_row.description);
    if (m_row.skillType >= kFirstAreaType && m_row.skillType <= kLastAreaType)
        m_out.Line(GetUIString(kUITextHitsSeveral));
    if (m_row.weaponReq != 0)
        AddWeaponLine();
    if (m_row.maxLevel != 0 && HasTableString(tooltip_text::kMaxLevel))
        m_out.Pair(GetTableString(tooltip_text::kMaxLevel), m_row.maxLevel, kMaxLevel);
    // Both calls use m_technique without testing it, so they must stay behind this check.
    if (m_technique)
    {
        AddPrerequisite();
        AddUnlockedSkills();
    }

    // The type text starts with either the prefix or a single space. The size test keeps a type of
    // 9 or more from reading past the table.
    std::string type = m_row.typePrefix == 1 ? GetTableString(kTextTypePrefix) : " ";
    type += m_row.skillType < std::size(kTypeTexts) ? GetTableString(kTypeTexts[m_row.skillType]) : "!!";
    m_out.Pair(GetTableString(kTextSkillType), type);
}

// Codes up to kFormCount name a form, higher ones a weapon kind. AddHead calls this only for a
// code other than 0, so form labels start at 571 + 1 = 572. The form is checked on the player's
// own character, the weapon on the character being viewed; with no player the form counts as not
// met.
void SkillTooltip::AddWeaponLine()
{
    const uint8_t code = m_row.weaponReq;
    if (code <= kFormCount)
        m_out.Pair(GetTableString(kTextForm), GetTableString(kTextForm + code),
                   OfRequirement(g_pMyPlayer && IsClassOfForm(g_pMyPlayer->m_byForm, code)));
    else
        m_out.Pair(GetTableString(tooltip_text::kWeapon), GetTableString(KindReqToTextId(code)),
                   OfRequirement(HoldsWeapon(m_character, code)));
    m_out.Blank();
}

// Searches the technique's skills for one whose unlocks lead to this skill's place in the
// technique. The first match is written and ends the search, so at most one prerequisite appears.
void SkillTooltip::AddPrerequisite()
{
    for (const int32_t id : m_technique->skillIds)
    {
        const SkillTableRow* skill = SkillTable::Find(id);
        const SkillUnlock* unlock = skill ? FindUnlock(*skill, m_row.orderInUkung) : nullptr;
        if (!unlock)
            continue;
        m_out.Pair(GetTableString(kTextPrerequisite), skill->name, kPrerequisiteColour);
        m_out.Pair(GetTableString(kTextAtLevel), unlock->level, kPrerequisiteColour);
        return;
    }
}

void SkillTooltip::AddUnlockedSkills()
{
    const int start = m_out.Count();
    for (const SkillUnlock& unlock : m_row.unlocks)
    {
        // An unlock that opens no cell, or a cell whose skill has no row, is passed over.
        const std::optional<int> cell = CellOpenedBy(unlock);
        const SkillTableRow* skill = cell ? SkillTable::Find(m_technique->skillIds[*cell]) : nullptr;
        if (!skill)
            continue;
        // Compares the learned level, not the displayed one, and colours the name and the level
        // line alike.
        const Color colour = OfRequirement(m_learned.level >= unlock.level);
        m_out.Pair(GetTableString(kTextUnlocks), skill->name, colour);
        m_out.Pair(GetTableString(kTextAtLevel), unlock.level, colour);
    }
    m_out.EndSection(start);
}

// ---- Reach, time and cost

void SkillTooltip::AddRangeLines()
{
    if (m_row.range.base > 0)
    {
        // Without a player the range is worked out with an empty list of buffs.
        const auto buffs = g_pMyPlayer ? g_pMyPlayer->m_buffs : std::vector<BuffEntry>();
        AddNumber(kTextRange, CMyPlayer::SkillRange(&m_row, buffs, m_level), line_format::kTenths);
    }
    if (const LevelValue radius = m_row.groundRadius; radius.base > 0)
    {
        const double bonus = g_pMyPlayer ? g_pMyPlayer->m_fSkillAreaBonus : 0;
        // Points raise only the growth, not the base or the bonus. At level 5 with 2 per level, 0
        // points give 5 * 2 * 11 / 10 = 11 and 9 points give 20.
        const double growth = m_level * radius.perLevel * (m_learned.points.pointC + 11) / 10;
        AddNumber(kTextGroundRadius, bonus + radius.base + growth, line_format::kTenths);
    }
    m_out.Blank();
}

void SkillTooltip::AddPowerLines()
{
    const int start = m_out.Count();
    const TechniquePoints& points = m_learned.points;
    const auto addSeconds = [this](int32_t label, double seconds) {
        m_out.Line(m_colour, "{}: {:5.1f}{}", GetTableString(label), seconds,
                   GetTableString(time_unit::kSeconds));
    };

    // A temporary skill carries the displayed level with the learned points, so the next pass
    // shows the next level's delay. The mana cost below is found the same way.
    if (m_row.reuseBase != 0)
        addSeconds(kTextReuseDelay, LearnedSkill{.level = m_level, .points = points}.GetReuseDelay(m_row));

    const double growth = m_row.durationPerLevel;
    // Works in tenths of a second, and points raise only the growth. Level 5, growth 10, 5 points
    // and base 40 give (5 * 10 * 30 / 25 + 40) / 10 = 10 seconds.
    const double duration = (m_level * growth * (points.pointB + 25) / 25 + m_row.durationBase) / 10;
    const bool lastsOnlyOnceLearned =
        m_topTier && IsInTechniques(kFirstMasterTechnique, kLastMasterTechnique);
    // For a top-tier character's master technique the learned level decides, not the displayed
    // one. With nothing learned, base 0 and growth 10, the next pass works out a positive duration
    // but leaves the line out.
    if (lastsOnlyOnceLearned ? m_learned.level * growth != 0 || m_row.durationBase / 10 != 0 : duration > 0)
        addSeconds(tooltip_text::kDuration, duration);

    if (const LevelValue time = m_row.castTime;
        time.base > 0 && IsShown(time) && HasTableString(kTextCastTime))
        AddNumber(kTextCastTime, time.At(m_level), "{}: {:.2f}");

    if (IsShown(m_row.manaCost))
        AddNumber(tooltip_text::kManaCost,
                  LearnedSkill{.level = m_level, .points = points}.GetManaCost(m_row));
    // Points lower only the growth of the cost, and 11 points cancel it. Base 20 with 3 per level
    // at level 10 and 1 point gives 20 + 10 * 3 * 10 / 15 = 40.
    for (const auto& [label, cost] : {ValueLine{403, m_row.v403}, {tooltip_text::kHealthCost, m_row.v83}})
        if (IsShown(cost))
            AddNumber(label, std::round(cost.base + m_level * cost.perLevel * (11 - points.pointA) / 15));
    // The value is a percentage added to a factor of 1, then scaled by points: 50 with 9 points
    // gives 1.5 * 20 / 10 = 3.
    if (const LevelValue value = m_row.v84; IsShown(value))
        AddNumber(84, (value.At(m_level) + 100) / 100 * (points.pointB + 11) / 10);
    m_out.EndSection(start);
}

// ---- What it does

void SkillTooltip::AddDamageLine()
{
    const LevelValue least = m_row.damage.min;
    // The base of the minimum decides for the whole line, even if the damage grows with level or
    // the maximum is set.
    if (least.base == 0)
        return;

    // With this stat code the damage field holds a rate in tenths of a percent, so 155 is shown as
    // 15.5. A fury shows its table value without the character's attack or stats.
    if (m_row.statCode == kRateCode)
        AddNumber(kTextDamageRate, least.At(m_level) / 10, line_format::kFinePercent);
    else if (IsFury())
        m_out.Pair(GetTableString(kTextFuryDamage), ToInt(least.At(m_level)), m_colour);
    else
    {
        // The attack values come from the viewed character, but these factors come from the
        // player's own, or are the defaults if there is none.
        const SkillDamageFactors factors = g_pMyPlayer ? g_pMyPlayer->m_skillDamage : SkillDamageFactors{};
        m_out.Line(m_colour, "{}: {} ~ {}", GetTableString(kTextDamage),
                   DamageOf(least, m_character.attackMin, factors.skillAddMin, factors),
                   DamageOf(m_row.damage.max, m_character.attackMax, factors.skillAddMax, factors));
    }
}

// Gives one end of the damage range; AddDamageLine calls it for the minimum and the maximum. In a
// battle zone the attack, the added damage and the factors are all ignored.
int SkillTooltip::DamageOf(LevelValue damage, int attack, int32_t added,
                           const SkillDamageFactors& factors) const
{
    const double userLevel = m_character.level;
    if (IsCurrentZoneOfType(ZoneType::Battle))
    {
        // There, equipment does not count.
        const int weight = userLevel <= 100 ? 10 : userLevel <= 200 ? 15 : 20;
        // At character level 150 the weight is 15. With skill level 4, 2.6 per level and base 30,
        // the result is 10 + 15 * 150 + 30 = 2290; the growth of 10.4 is cut before the sum.
        return ToInt(std::trunc(m_level * damage.perLevel) + weight * userLevel + damage.base);
    }

    // Widened to double, 0.0001f lies slightly below 0.0001, so writing a plain double here could
    // change a displayed figure by one.
    constexpr double kRateUnit{0.0001f};  // single precision decides where the result is cut
    const double strength = userLevel / 3 + m_character.MainStat() + 100;
    // The skill's damage is cut to a whole number before the attack is added. Damage 50, attack
    // 200, character level 90 and main stat 270 give 250 * (30 + 270 + 100) * 0.0001, about 10.
    const double raw = (std::trunc(damage.At(std::max(m_level, 0))) + attack) * strength * kRateUnit;
    // The added damage skips skillRate but takes both scales. About 10 raw at rate 2 with 5 added
    // and scales 1.2 and 1 gives about 30.
    return ToInt((raw * factors.skillRate + added) * factors.damageScale1 * factors.damageScale2);
}

// Returns false only when the skill has a defence value but no technique. Write then leaves out
// the stat, rate and experience lines, while the values written before that point remain.
bool SkillTooltip::AddValueLines()
{
    const auto addShown = [this](std::initializer_list<ValueLine> lines, const char* format,
                                 double factor = 1) {
        for (const auto& [label, value] : lines)
            if (IsShown(value))
                AddNumber(label, value.At(m_level) * factor, format);
    };
    // Unlike addShown, this tests the value with HasBaseOrGrows, so a negative base is displayed
    // too.
    const auto addGrowing = [this](ValueLine line, const char* format, double divisor = 1) {
        if (HasBaseOrGrows(line.value))
            AddNumber(line.label, line.value.At(m_level) / divisor, format);
    };

    addShown({{36, m_row.v36},
              {85, m_row.v85},
              {40, m_row.v40},
              {86, m_row.v86},
              {44, m_row.v44},
              {87, m_row.v87}},
             line_format::kWhole);
    if (IsAnyPositive(m_row.v90))
        AddAttackBonusLine();
    addShown({{404, m_row.v404}, {405, m_row.v405}}, line_format::kWhole);
    addShown({{492, m_row.v492}}, line_format::kWhole, 12);
    addGrowing({64, m_row.v64}, line_format::kWhole);
    addGrowing({65, m_row.v65}, line_format::kWhole);

    // Wider than HasBaseOrGrows: a defence that only falls with level counts as well.
    if (const LevelValue defence = m_row.v91; defence.base != 0 || defence.perLevel != 0)
    {
        if (!m_technique)
            return false;
        // Under the rate stat code the defence is in tenths of a percent, so 125 is shown as 12.5.
        const bool isRate = m_row.statCode == kRateCode;
        AddNumber(IsFury() ? kTextFuryDefence : 91, defence.At(m_level) / (isRate ? 10 : 1),
                  isRate ? line_format::kFinePercent : line_format::kWhole);
    }

    addGrowing({92, m_row.v92}, line_format::kTenths);
    addGrowing({51, m_row.v51}, "{} : {:.1f}%", 10);
    if (HasBaseOrGrows(m_row.v66.min))
        AddRecoveryLine();
    if (IsAnyPositive(m_row.v94))
    {
        // The main stat raises only the growth. At level 3 with 10 per level and a main stat of
        // 50, it adds 30 * 150 / 100 = 45 to the base.
        const auto scaled = [this](LevelValue value) {
            return m_level * value.perLevel * (m_character.MainStat() + 100.0) / 100 + value.base;
        };
        AddRange(94, scaled(m_row.v94.min), scaled(m_row.v94.max));
    }
    addShown({{49, m_row.v49}, {50, m_row.v50}}, line_format::kPercent);
    return true;
}

// The cases are tested in order. With a low end of 40 plus 6 per level at level 5, a fury shows
// 70, a master technique only the growth of 30, and other techniques a range from 70. A fury at
// level 0 shows the bare base, although its displayed level is 1. Without a technique an empty
// line takes the place of the values.
void SkillTooltip::AddAttackBonusLine()
{
    const LevelValue low = m_row.v90.min;
    const LevelValue high = m_row.v90.max;
    if (!m_technique)
        m_out.Line("", m_colour);
    else if (IsFury())
        AddNumber(kTextFuryAttack, m_learned.level == 0 ? low.base : low.At(m_level));
    else if (IsInTechniques(kFirstMasterTechnique, kLastMasterTechnique))
        AddNumber(90, m_level * low.perLevel);
    else
        AddRange(90, low.At(m_level), high.At(m_level));
}

void SkillTooltip::AddRecoveryLine()
{
    const LevelValue low = m_row.v66.min;
    const LevelValue high = m_row.v66.max;
    const int32_t label = !m_topTier ? kTextHeals : IsFury() ? kTextFuryHealth : 66;
    // Skills with this stat code in techniques 20 to 48 show a single figure even if the upper end
    // grows. Others show a range only when it does.
    const bool fixed = m_row.statCode == kSingleRecoveryCode &&
                       IsInTechniques(kFirstPromotedTechnique, kLastMasterTechnique);
    if (!m_technique)
        m_out.Line("", m_colour);
    else if (!fixed && high.perLevel > 0)
        AddRange(label, low.At(m_level), high.At(m_level));
    else
        AddNumber(label, low.At(m_level));
}

void SkillTooltip::AddStatEffectLine()
{
    const auto* entry = std::find_if(std::begin(kStatTexts), std::end(kStatTexts),
                                     [this](const auto& text) { return text.first == m_row.statCode; });
    const LevelValue stat = m_row.stat;
    // A stat that shrinks with level is left out of the next-level pass.
    if (entry == std::end(kStatTexts) || !HasBaseOrGrows(stat) || (m_next && stat.perLevel < 0))
        return;

    const int32_t label = entry->second;
    const bool weakens = m_row.skillKind == kWeakeningKind;
    // Here the growth is subtracted from the base, and the result is shown as negative whichever
    // is larger: base 50 with 10 per level gives -2 at level 3 and -5 at level 10.
    if (m_topTier && m_row.statCode == kShrinkingCode &&
        IsInTechniques(kFirstMasterTechnique, kLastMasterTechnique))
        AddNumber(label, -std::abs((stat.base - m_level * stat.perLevel) / 10), line_format::kPercent);
    else if (m_row.statFormat == kTenthsOfPercent)
        AddNumber(label, stat.At(m_level) / 10, weakens ? "{}: -{:.1f}%" : line_format::kFinePercent);
    else
        AddNumber(label, stat.At(m_level), weakens ? line_format::kMinus : line_format::kWhole);
}

// The fury counterpart of AddStatEffectLine, with a table of its own for the labels.
void SkillTooltip::AddSkillStatLine()
{
    // The table starts at code 1, so 0 must be refused before 1 is subtracted below; codes above
    // 17 would read past its end.
    if (m_row.statCode == 0 || m_row.statCode > std::size(kFuryStatTexts))
        return;

    const int32_t label = kFuryStatTexts[m_row.statCode - 1];
    const double value = LevelValue(m_row.stat).At(m_level);
    if (m_row.statFormat == kTenthsOfPercent)
        AddNumber(label, value / 10, line_format::kPercent);
    else
        AddNumber(label, value, m_row.statFormat == kNegative ? line_format::kMinus : line_format::kWhole);
}

void SkillTooltip::AddRateLines()
{
    // For other kinds the two rate fields are separate rates that grow with level, held in tenths
    // of a percent. For this kind they are the two ends of one range.
    if (m_row.rateKind != kRateRangeKind)
    {
        const ValueLine rates[] = {{tooltip_text::kSecondRate, m_row.rateValueA},
                                   {tooltip_text::kFirstGradeRate, m_row.rateValueB}};
        for (const auto& [label, rate] : rates)
            if (IsShown(rate))
                m_out.Number(line_format::kFinePercent, GetTableString(label), rate.At(m_level) / 10,
                             m_next ? kRed : kRate);
        return;
    }
    // The figures below use base values and the learned level, so a next-level pass would only
    // repeat them.
    if (m_next)
        return;

    // Widened to double, 0.1f lies slightly above 0.1, so 250 tenths come to just over 25 before
    // the conversion to a whole number.
    const auto percent = [](double tenths) { return ToInt(tenths * double{0.1f}); };
    if (HasTableString(kTextRateRange))
        m_out.Line(kRate, "{}: {}% ~ {}%", GetTableString(kTextRateRange), percent(m_row.rateValueA.base),
                   percent(m_row.rateValueB.base));
    // For this kind the stat field holds the second rate, also in tenths of a percent.
    if (HasTableString(tooltip_text::kSecondRate))
        m_out.Line(kRate, "{}: {}%", GetTableString(tooltip_text::kSecondRate),
                   percent(LevelValue(m_row.stat).At(m_learned.level)));
}
