// An item's numbers. The labels of the stat tables are the ids that the fields are named after.
#include "data/TableMgr.h"
#include "data/TimeUnits.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/CurrentZone.h"
#include "world/ZoneIds.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextCount = 35;
constexpr int32_t kTextAverage = 62;
constexpr int32_t kTextLow = 154;
constexpr int32_t kTextHigh = 155;
constexpr int32_t kTextAppraisalHeader = 715;
constexpr int32_t kTextNoTrade = 3021;
constexpr int32_t kTextBottleContents = 3062;
constexpr int32_t kTextFreeExtraSlots = 3107;
constexpr int32_t kUITextInverseRate = 1028;

constexpr uint8_t kWarnedSubKind = 2;
constexpr int kGradeCodeCount = 5;

// How `ValueText()` writes a stat's number.
enum class Form
{
    Whole,
    Plus,
    PlusInRow,  // only as a set's bonus
    Percent,
    Tenths,
    TenthsOfPercent,
    Milliseconds,
};

enum StatFlag : unsigned
{
    kDimmed = 1,  // does not count in some zones
    // The label is looked up among the UI strings instead of the table strings.
    kUILabel = 2,
    kRowOnly = 4,  // is not summed over what is set into an item
    // `AddStatLinesB()` leaves the stat out when its label has no text; `AddRowStatLines()` does
    // not look at this flag.
    kNeedsLabel = 8,
    kRenamedInBottle = 16,
};

using Block = ItemStatBlock;
using Appraisal = ItemJudgementRow;

// Taking the member as a template argument makes a separate plain function for each field. Fields
// of different number types can thus share one table of function pointers, and all are read as
// double.
template <auto Member, class Record>
double Read(const Record& record)
{
    return record.*Member;
}

// One row of the tables below, which the section methods walk from top to bottom, so the order of
// the rows is the order of the lines. `appraisalBonus` is null where an appraisal does not raise
// the stat.
struct Stat
{
    double (*value)(const Block&);
    int32_t label;
    Form form = Form::Whole;
    unsigned flags = 0;
    double (*appraisalBonus)(const Appraisal&) = nullptr;
};

constexpr Stat kAttributeStats[] = {
    {Read<&Block::opt29>, 29},
    {Read<&Block::opt30>, 30},
    {Read<&Block::opt31>, 31},
    {Read<&Block::opt379>, 379, Form::Whole, 0, Read<&Appraisal::judgeBonus379>},
    {Read<&Block::opt380>, 380, Form::Whole, 0, Read<&Appraisal::judgeBonus380>},
    {Read<&Block::opt381>, 381, Form::Whole, 0, Read<&Appraisal::judgeBonus381>},
};

// Four for each element.
constexpr Stat kElementStats[][4] = {
    {{Read<&Block::opt36>, 36},
     {Read<&Block::opt37>, 37, Form::Whole, kDimmed},
     {Read<&Block::opt38>, 38},
     {Read<&Block::opt39>, 39, Form::Milliseconds}},
    {{Read<&Block::opt40>, 40},
     {Read<&Block::opt41>, 41, Form::Whole, kDimmed},
     {Read<&Block::opt42>, 42},
     {Read<&Block::opt43>, 43, Form::Milliseconds}},
    {{Read<&Block::opt44>, 44},
     {Read<&Block::opt45>, 45, Form::Whole, kDimmed},
     {Read<&Block::opt46>, 46},
     {Read<&Block::opt47>, 47, Form::Milliseconds}},
};
// A set's bonus shows the fourth stat of an element directly after the first, while
// `AddStatLinesA()` keeps the order of the table. The numbers index the four stats above.
constexpr size_t kElementOrderInRow[] = {0, 3, 1, 2};

constexpr Stat kOtherStats[] = {
    {Read<&Block::opt49>, 49, Form::Percent, kRowOnly},
    {Read<&Block::opt50>, 50, Form::Percent, kRowOnly},
    {Read<&Block::opt51>, 51, Form::Plus, 0, Read<&Appraisal::judgeBonus51>},
    {Read<&Block::opt52>, 52, Form::Percent},
    {Read<&Block::opt53>, 53, Form::Plus, 0, Read<&Appraisal::judgeBonus53>},
    {Read<&Block::opt54>, 54, Form::Percent},
    {Read<&Block::opt92>, 92, Form::Tenths},
    {Read<&Block::opt55>, 55, Form::Percent, kRowOnly},
    {Read<&Block::opt56>, 56},
    {Read<&Block::opt57>, 57},
    {Read<&Block::opt58>, 58, Form::Percent},
    {Read<&Block::opt59>, 59},
    {Read<&Block::opt60>, 60},
    {Read<&Block::opt61>, 61, Form::Percent},
    {Read<&Block::opt62>, 62, Form::Whole, kDimmed},
    {Read<&Block::opt62Pct>, 62, Form::Percent, kDimmed},
    {Read<&Block::opt63>, 63, Form::Whole, kDimmed | kNeedsLabel, Read<&Appraisal::judgeBonus63>},
    {Read<&Block::opt63Pct>, 63, Form::Percent, kDimmed},
    {Read<&Block::optUi734>, 734, Form::PlusInRow, kUILabel},
    {Read<&Block::optUi736>, 736, Form::PlusInRow, kUILabel},
    {Read<&Block::optUi735>, 735, Form::TenthsOfPercent, kUILabel | kDimmed},
    {Read<&Block::optUi737>, 737, Form::TenthsOfPercent, kUILabel | kDimmed},
    {Read<&Block::opt64>, 64, Form::Plus},
    {Read<&Block::opt65>, 65, Form::Plus},
    {Read<&Block::opt525>, 525, Form::Plus, kRowOnly},
    {Read<&Block::opt66>, 66, Form::Whole, kRenamedInBottle},
    {Read<&Block::opt67>, 67},
};

// The label that stands alone for a value of optFlags.
constexpr std::pair<uint8_t, int32_t> kFlagLabels[] = {{0xC0, 68}, {0x80, 69}, {0x40, 70}};

// A value that comes from the appraisal itself, as opposed to `Stat::appraisalBonus`, which is
// added to a stat of the item.
struct AppraisalLine
{
    double (*value)(const Appraisal&);
    int32_t label;
    const char* format = line_format::kWhole;
};

constexpr AppraisalLine kAppraisalLines[] = {
    {Read<&Appraisal::judgeVal3125>, 3125}, {Read<&Appraisal::judgeVal3126>, 3126},
    {Read<&Appraisal::judgeVal3127>, 3127}, {Read<&Appraisal::judgeVal3114>, 3114},
    {Read<&Appraisal::judgeVal3115>, 3115}, {Read<&Appraisal::judgeVal3113>, 3113, line_format::kTenths},
    {Read<&Appraisal::judgeVal3120>, 3120},
};

// Grey replaces the wanted colour only in a zone that dims options and is not the battle realm.
// Without a current zone the colour stays.
Color ZoneDimColour(Color colour)
{
    const ZoneTableRow* zone = GetCurrentZone();
    return zone && zone->id != zone_id::kBattleRealm && zone->dimsOptions == 1 ? kGrey : colour;
}

Color ColourOf(const Stat& stat, Color colour)
{
    return stat.flags & kDimmed ? ZoneDimColour(colour) : colour;
}

std::string_view LabelOf(const Stat& stat)
{
    return stat.flags & kUILabel ? std::string_view(GetUIString(stat.label)) : GetLabel(stat.label);
}

std::string ValueText(Form form, double value)
{
    // The forms differ in scale: `Tenths` prints the value as it is with one decimal,
    // `TenthsOfPercent` divides by ten, and `Milliseconds` by a thousand, so 1500 becomes 1.5 with
    // the unit for seconds.
    const int64_t whole = ToInt<int64_t>(value);
    switch (form)
    {
    case Form::Plus:
    case Form::PlusInRow: return fmt::format("+{}", whole);
    case Form::Percent: return fmt::format("{}%", whole);
    case Form::Tenths: return fmt::format("{:.1f}", value);
    // The decimal is dropped when it would be zero: 25 becomes 2.5% and 20 becomes 2%.
    case Form::TenthsOfPercent: return fmt::format("{:.{}f}%", value / 10, whole % 10 == 0 ? 0 : 1);
    case Form::Milliseconds: return fmt::format("{:.1f}{}", value / 1000, GetLabel(time_unit::kSeconds));
    case Form::Whole: break;
    }
    return std::to_string(whole);
}

void AddStat(TooltipWriter& out, const Stat& stat, const Block& block, Color colour)
{
    // Values of zero or less get no line, so the tables can list all stats and only those present
    // are shown.
    if (const double value = stat.value(block); value > 0)
        out.Pair(LabelOf(stat), ValueText(stat.form, value), ColourOf(stat, colour));
}

void AddFlagLabel(TooltipWriter& out, const Block& block, Color colour)
{
    // The whole byte has to match, so 0xC0 gives its own label and not those of 0x80 and 0x40 as
    // well. Other combinations give no line.
    for (const auto& [flags, label] : kFlagLabels)
        if (block.optFlags == flags)
            out.Line(GetLabel(label), colour);
}

void AddPerMille(TooltipWriter& out, int32_t label, uint16_t perMille, Color colour)
{
    out.Number(line_format::kPercent, GetLabel(label), perMille / 10.0, colour);
}

// Codes 1 to 5 map to consecutive label ids, so code 3 takes the first id plus 2. Code 0 and codes
// above 5 have no label.
std::optional<int32_t> GradeRateLabel(const ItemTableRow& row)
{
    if (row.gradeCode == 0 || row.gradeCode > kGradeCodeCount)
        return std::nullopt;
    return tooltip_text::kFirstGradeRate + row.gradeCode - 1;
}

// Keeps the bonus visible beside the value, as in "120 + 8", instead of adding the two up.
std::string WithBonus(uint64_t value, uint32_t bonus)
{
    return bonus != 0 ? fmt::format("{} + {}", value, bonus) : std::to_string(value);
}
}  // namespace

void ItemTooltip::AddBaseStatLines()
{
    const auto& parts = m_row.avgStat;
    // Widening the first part makes the whole sum 64 bits wide. The test looks at the sum and not
    // at the average, so a sum of 1 still writes a line, with an average of 0.
    if (const uint64_t sum = uint64_t{parts[0]} + parts[1] + parts[2]; sum > 0)
        m_out.Line(ZoneDimColour(kWhite), "{} : {}", GetLabel(kTextAverage),
                   WithBonus(sum / parts.size(), m_appraisal ? m_appraisal->judgeAvgBonus : 0));

    // `shown` is the sorted bound, `own` the field of the row that the line stands for. With
    // `lowStat` 20 and `highStat` 0 the low line is left out, and the high line shows 20 without
    // the bonus because the row's own high value is 0.
    const auto addBound = [this](int32_t label, uint16_t shown, uint16_t own) {
        const uint32_t bonus = m_appraisal && own != 0 ? m_appraisal->judgeRangeBonus : 0;
        if (shown > 0 && HasTableString(label))
            m_out.Pair(GetTableString(label), WithBonus(shown, bonus));
    };
    addBound(kTextLow, std::min(m_row.lowStat, m_row.highStat), m_row.lowStat);
    addBound(kTextHigh, std::max(m_row.lowStat, m_row.highStat), m_row.highStat);

    if (KindOf(m_row.kind).Is(item_trait::kShowsCount))
        m_out.Pair(GetLabel(kTextCount), m_item.count);
    if (m_row.subKind == kWarnedSubKind && !KindOf(m_row.kind).Is(item_trait::kHidesWarning))
        m_out.LineIfKnown(kTextNoTrade, kRed);
    // This hint and the list from `AddExtraOptionLines()` exclude each other: one needs the extra
    // options to be empty, the other needs at least one.
    if (m_row.extraOptionSlots > 0 && ExtraOptions().empty())
        m_out.LineIfKnown(kTextFreeExtraSlots, kGreen);
}

// Writes the element stats from the icon's block rather than from the table row. `HasOptions()`
// guards this because the option bytes of some items hold other data.
void ItemTooltip::AddStatLinesA()
{
    if (!HasOptions())
        return;

    const int start = m_out.Count();
    for (const auto& element : kElementStats)
        for (const Stat& stat : element)
            AddStat(m_out, stat, m_icon.GetStatBlock(), kYellow);
    m_out.EndSection(start);
}

// A used-up item loses these lines unless it is a bottle, which goes on showing its contents.
void ItemTooltip::AddStatLinesB()
{
    const bool isBottle = KindOf(m_row.kind).Is(item_trait::kBottle);
    if (!HasOptions() || (m_item.state == ItemState::Filled && !isBottle))
        return;

    const Block& block = m_icon.GetStatBlock();
    // Takes the stat by value, since form and label may be changed below while the constant table
    // has to stay as it is.
    const auto add = [&](Stat stat) {
        if (stat.flags & kRowOnly || (stat.flags & kNeedsLabel && !HasTableString(stat.label)))
            return;
        // The plus sign of this form belongs to set bonuses, so here the number is written plain.
        if (stat.form == Form::PlusInRow)
            stat.form = Form::Whole;
        if (stat.flags & kRenamedInBottle && isBottle)
            stat.label = kTextBottleContents;

        // An appraisal only raises what the item has of its own.
        const double bonus = m_appraisal && stat.appraisalBonus ? stat.appraisalBonus(*m_appraisal) : 0;
        // The suffix needs a value in the item's own row and not just in the block. With 40 in the
        // block, 25 in the row and a bonus of 5, the line reads "+40" with the suffix "+5". With 0
        // in the row the same 40 goes through `AddStat()` without a suffix.
        if (bonus > 0 && stat.value(m_row.stats) > 0 && stat.value(block) > 0)
            m_out.AddSuffixedLine(
                fmt::format("{}: {}", LabelOf(stat), ValueText(Form::Plus, stat.value(block))),
                ColourOf(stat, kYellow), " " + ValueText(Form::Plus, bonus), ColourOf(stat, m_suffixColour));
        else
            AddStat(m_out, stat, block, kYellow);
    };

    const int start = m_out.Count();
    for (const Stat& stat : kAttributeStats)
        add(stat);
    for (const Stat& stat : kOtherStats)
        add(stat);
    AddFlagLabel(m_out, block, kYellow);
    m_out.EndSection(start);
}

// Writes the bonuses of a set from the row of the bonus item, including stats marked `kRowOnly`.
// The caller's colour tells whether the bonus is lit, but dimmed stats can still turn grey through
// `ColourOf()`.
void ItemTooltip::AddRowStatLines(const ItemTableRow& row, Color colour)
{
    const int start = m_out.Count();
    for (const Stat& stat : kAttributeStats)
        AddStat(m_out, stat, row.stats, colour);
    for (const auto& element : kElementStats)
        for (const size_t index : kElementOrderInRow)
            AddStat(m_out, element[index], row.stats, colour);
    for (const Stat& stat : kOtherStats)
        AddStat(m_out, stat, row.stats, colour);
    AddFlagLabel(m_out, row.stats, colour);

    if (row.ratePercent != 0)
        m_out.Line(colour, "{} % {}", row.ratePercent, GetLabel(tooltip_text::kBonusUnit));
    if (row.gradeCode == 0)
        return;
    if (const std::optional<int32_t> label = GradeRateLabel(row))
        AddPerMille(m_out, *label, row.gradeRateA, colour);
    if (row.gradeRateB != 0)
        AddPerMille(m_out, tooltip_text::kSecondRate, row.gradeRateB, colour);
    m_out.EndSection(start);
}

void ItemTooltip::AddAppraisalLines()
{
    // The grade rates come from the table row, so they are written before the test for an
    // appraisal and also appear on items that have none.
    if (const std::optional<int32_t> label = GradeRateLabel(m_row); label && HasTableString(*label))
    {
        AddPerMille(m_out, *label, m_row.gradeRateA, kRate);
        AddPerMille(m_out, tooltip_text::kSecondRate, m_row.gradeRateB, kRate);
    }
    if (!m_appraisal)
        return;

    // A missing header text leaves out only the header; the values below are still listed.
    if (HasTableString(kTextAppraisalHeader))
    {
        m_out.Line("", kSectionHeader);
        m_out.Line(GetTableString(kTextAppraisalHeader), kSectionHeader);
    }
    for (const AppraisalLine& line : kAppraisalLines)
        if (const double value = line.value(*m_appraisal); value > 0)
            m_out.Number(line.format, GetLabel(line.label), value, m_suffixColour);
}

void ItemTooltip::AddInverseRateLine()
{
    const std::string& label = GetUIString(kUITextInverseRate);
    // The row stores the opposite share, so a `chanceA` of 15 is shown as 85.00%. A value of 0
    // gives no line rather than 100%.
    if (KindOf(m_row.kind).Is(item_trait::kWeapon) && m_row.chanceA != 0 && !label.empty())
        m_out.Line(kOrange, "{}: {:.2f}%", label, 100.0 - m_row.chanceA);
}
