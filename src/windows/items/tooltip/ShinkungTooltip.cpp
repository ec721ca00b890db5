// The labels in this file's tables are the string-table ids that the row's fields are named after.
#include "windows/items/tooltip/ShinkungTooltip.h"

#include "data/TableMgr.h"
#include "data/TimeUnits.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/LevelValue.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/items/tooltip/TooltipWriter.h"
#include "world/ViewedCharacter.h"
#include "world/player/LightStep.h"
#include "world/player/SkillBook.h"

using namespace tooltip_colour;
using namespace line_format;

namespace
{
constexpr int32_t kTextLevel = 151;
constexpr int32_t kTextFuryAttack = 286;
constexpr int32_t kTextFuryDefence = 292;
constexpr int32_t kTextExperienceToLearn = 3131;

constexpr uint8_t kFuryArt = 3;

// The stat codes of the skills that fury arts stand for.
constexpr uint8_t kFuryOfAttack = 200;
constexpr uint8_t kFuryOfDefence = 201;
constexpr uint8_t kFuryOfSpirit = 202;

// Fields of different number types fit in one list because LevelValue converts from any Growth. A
// line that names no format is written as a whole number.
struct ValueLine
{
    int32_t label;
    LevelValue value;
    const char* format = kWhole;
};

// The base alone decides whether a line appears, at any level: base 0 with 5 per level stays
// hidden even at level 3, where the value would be 15.
void AddValues(TooltipWriter& out, std::initializer_list<ValueLine> lines, int level, Color colour)
{
    for (const ValueLine& line : lines)
        if (line.value.base > 0)
            out.Number(line.format, GetTableString(line.label), line.value.At(level), colour);
}

void AddShinkungStatLines(TooltipWriter& out, const ShinkungTableRow& row, int level, Color colour)
{
    // Taken before the first line, so that EndSection knows where this section began.
    const int start = out.Count();
    AddValues(out,
              {{152, row.v152},
               {36, row.v36},
               {37, row.v37},
               {40, row.v40},
               {41, row.v41},
               {44, row.v44},
               {45, row.v45}},
              level, colour);
    // Stored in milliseconds and shown in seconds: base 5000 with 500 per level gives 6000 at step
    // 2, shown as 6.0.
    if (const LevelValue milliseconds = row.v81; milliseconds.base > 0)
        out.Line(colour, "{}: {:.1f} {}", GetTableString(tooltip_text::kDuration),
                 milliseconds.At(level) / 1000, GetTableString(time_unit::kSeconds));
    out.EndSection(start);
}

void AddShinkungBonusLines(TooltipWriter& out, const ShinkungTableRow& row, int level, Color colour)
{
    // Each list is a section of its own, closed separately from the other.
    const auto addSection = [&](std::initializer_list<ValueLine> lines) {
        const int start = out.Count();
        AddValues(out, lines, level, colour);
        out.EndSection(start);
    };

    // clang-format off
    addSection({{51, row.v51, kPlus}, {66, row.v66, kPercent}, {53, row.v53, kPlus}, {67, row.v67, kPercent},
                {92, row.v92, kTenths}, {153, row.v153}, {154, row.v154, kPlus}, {155, row.v155, kPlus}});
    // Labels 62 and 63 each appear twice, once for a flat bonus and once for a percentage, so both
    // lines can show together.
    addSection({{58, row.v58, kPercent}, {59, row.v59, kPlus}, {60, row.v60, kPlus}, {61, row.v61, kPercent},
                {62, row.v62, kPlus}, {62, row.v62Pct, kPercent}, {156, row.v156, kPercent},
                {63, row.v63, kPlus}, {63, row.v63Pct, kPercent}, {157, row.v157, kPlus},
                {64, row.v64, kPlus}, {65, row.v65, kPlus}, {158, row.v158, "{} : +{:.0f}"},
                {49, row.v49, kPercent}, {50, row.v50, kPercent}});
    // clang-format on
}

// The art's effect is held by the skill with the same id. Without that skill only the name is
// written.
void AddFuryArt(TooltipWriter& out, const ShinkungTableRow& row)
{
    out.Line(row.name);
    const SkillTableRow* skill = SkillTable::Find(row.id);
    if (!skill)
        return;

    for (const std::string& line : DescribeFurySkill(*skill))
        out.Line(line);
    out.Blank();
}

// Writes one part of the tooltip, for the learned level or the one after it. Three counts are in
// play: with 3 learned, the current part has level 3, takes most values at step 2 and the health
// cost at step 1; the next part uses 4, 3 and 2.
void AddArt(TooltipWriter& out, const ShinkungTableRow& row, int learned, bool next)
{
    const Color colour = next ? kRed : kWhite;
    const int level = learned + (next ? 1 : 0);
    // The base values are those of level 1, and the health cost starts to grow one level later still.
    const int steps = std::max(level - 1, 0);

    // The next-level part comes under its own header, so the name is not repeated.
    if (!next)
        out.Line(row.name, colour);
    if (learned > 0)
        out.Pair(GetTableString(kTextLevel), level, colour);
    if (!next && steps > 0 && HasTableString(tooltip_text::kMaxLevel))
        out.Pair(GetTableString(tooltip_text::kMaxLevel), row.maxLevel, kMaxLevel);
    // This takes the level itself, not the steps that the other values use.
    if (row.manaCost.base > 0)
        out.Pair(GetTableString(tooltip_text::kManaCost), GetStepManaCost(row, level), colour);
    // The lower limit keeps levels 0 and 1 at the base cost; without it the steps would become -1
    // and lower the cost.
    AddValues(out, {{tooltip_text::kHealthCost, row.v83}}, std::max(steps - 1, 0), colour);
    out.Blank();
    AddShinkungStatLines(out, row, steps, colour);
    AddShinkungBonusLines(out, row, steps, colour);

    if (steps > row.maxLevel)
        return;
    // An unlearned art shows what learning it takes, and the next-level part what the next level
    // takes. The current part of a learned art has no such line. The lookup uses the learned level
    // in both cases.
    if (learned == 0 || next)
        out.Pair(GetTableString(next ? tooltip_text::kExperienceNeeded : kTextExperienceToLearn),
                 GetLevelExperience(learned, row.expColumn), kExperience);
    out.Blank();
}
}  // namespace

// Fury arts take a separate path. Others are written by AddArt, once for the current level and, if
// there is one to show, again for the next.
void BuildShinkungTooltip(TooltipWriter& out, const CUIItemIcon& icon)
{
    const ShinkungTableRow* row = ShinkungTable::Find(icon.item.itemId);
    if (!row || row->id == 0)
        return;

    // It has no levels.
    if (row->shinkungKind == kFuryArt)
        return AddFuryArt(out, *row);

    // A missing skill book or an art not in it counts as level 0, so the art is shown as not yet
    // learned.
    const SkillBook* book = GetSkillBookOf(icon.otherCharacter);
    const LearnedSkill* art = book ? book->FindArt(row->id) : nullptr;
    const int learned = art ? art->level : 0;
    // The sealed note belongs to each part, so a sealed art with a next level shows it twice.
    const auto addPart = [&](bool next) {
        if (icon.item.state == ItemState::Sealed)
        {
            out.Blank();
            out.Line(GetTableString(tooltip_text::kSealed), kRed);
        }
        AddArt(out, *row, learned, next);
    };

    addPart(false);
    // An unlearned art already shows its first-level values above, and one at the maximum has no
    // next level. With 4 of 10 learned, both parts appear, for levels 4 and 5.
    if (learned == 0 || learned == row->maxLevel)
        return;
    out.Line(GetUIString(tooltip_ui_text::kNextLevel), kHeader);
    addPart(true);
}

std::vector<std::string> DescribeFurySkill(const SkillTableRow& skill)
{
    // The duration is stored in tenths of a second: 300 is shown as 30.
    const std::string duration = fmt::format("{} : {}{}", GetTableString(tooltip_text::kDuration),
                                             skill.durationBase / 10, GetTableString(time_unit::kSeconds));
    // Other stat codes return an empty list, so the duration is dropped too and AddFuryArt adds
    // only the name and a blank line.
    switch (skill.statCode)
    {
    case kFuryOfAttack:
        return {duration, fmt::format("{} : {}", GetTableString(kTextFuryAttack), skill.damage.min.base)};
    case kFuryOfDefence:
        return {duration, fmt::format("{} : {}", GetTableString(kTextFuryDefence), skill.extraValue)};
    case kFuryOfSpirit: return {duration, GetTableString(tooltip_text::kFuryNote)};
    default: return {};
    }
}
