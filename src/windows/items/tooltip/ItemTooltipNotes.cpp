// The lines below an item's numbers: rates, times, hints and the description.
#include "base/Clock.h"
#include "base/Math.h"
#include "data/TableMgr.h"
#include "data/TimeUnits.h"
#include "ui/TextWrap.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextThirdChance = 62;
constexpr int32_t kTextSecondChance = 63;
constexpr int32_t kTextExperience = 103;
constexpr int32_t kTextOtherPeriod = 324;
constexpr int32_t kTextRateA = 363;
constexpr int32_t kTextRateB = 364;
constexpr int32_t kTextFirstChance = 414;
constexpr int32_t kTextDefenceRate = 415;
constexpr int32_t kTextAttackRate = 422;
constexpr int32_t kTextIncrease = 496;
constexpr int32_t kTextPercent = 601;
constexpr int32_t kTextCharmNote = 602;
constexpr int32_t kTextCharmHeader = 603;
constexpr int32_t kTextFurther = 604;
// The tier labels are consecutive ids: `AddItemLevelLine()` adds the tier less one, so the five
// tiers take 653 to 657.
constexpr int32_t kTextFirstTier = 653;
constexpr int32_t kTextTierUnit = 658;
constexpr int32_t kTextUsedUp = 3025;
constexpr int32_t kTextNoPreview = 3027;
constexpr int32_t kTextTakesCostume = 10020;
constexpr int32_t kTextHasCostume = 10023;
constexpr int32_t kUITextUnknownOption = 623;

constexpr std::pair<uint8_t, int32_t> kUseHints[] = {
    {trade_rule::kBound, 996}, {trade_rule::kBoundToBag, 997}, {trade_rule::kNoAuction, 1146}};

constexpr Color kItemLevelColour = 0xFF86008B;
constexpr Color kCostumeColour = 0xFFE9163C;
constexpr Color kDescriptionColour = 0xE9E18500;

constexpr size_t kExtraOptionCountByte = 15;
constexpr int kLevelsPerTier = 100;
constexpr int kTierCount = 5;
constexpr CodeSet kTakesCostume{{item_slot::kHead, item_slot::kSecondWeapon}, item_slot::kBoots};

// A minute that has begun counts as a whole one. With a duration of 600 and 90 seconds run, 510 /
// 60 gives 8, and the added one makes 9; before any second has run the result is 10.
int MinutesLeft(const CDelayTimer::State& countdown)
{
    const int length = ToInt(countdown.duration);
    // The inner `std::max` keeps the upper bound from falling below zero, because `std::clamp` is
    // undefined when its bounds are crossed. A start time in the future counts as nothing run.
    const int run = std::clamp(ToInt(GetElapsedTime() - countdown.startTime), 0, std::max(length, 0));
    return (length - run) / 60 + (run > 0 ? 1 : 0);
}
}  // namespace

void ItemTooltip::AddRateAndTimeLines()
{
    // Both rates are stored in thousandths, so 125 is shown as 12.5. A non-zero `hideRates`
    // suppresses the two together.
    for (const auto& [label, perMille] : {std::pair{kTextRateA, m_row.rateA}, {kTextRateB, m_row.rateB}})
        if (m_row.hideRates == 0 && perMille != 0)
            m_out.Number(line_format::kPercent, GetTableString(label), perMille / 10.0, kWhite);

    const auto addPercent = [this](int32_t label, uint8_t percent, int32_t ending) {
        if (percent != 0)
            m_out.Line(kWhite, "{} {} % {}", GetTableString(label), percent, GetTableString(ending));
    };
    if (m_row.kind != item_kind::kChanceCharm)
        addPercent(tooltip_text::kBonus, m_row.ratePercent, tooltip_text::kBonusUnit);
    if (m_row.kind == item_kind::kCoupon)
    {
        addPercent(kTextFirstChance, m_row.chanceA, kTextIncrease);
        addPercent(kTextSecondChance, m_row.chanceB, kTextIncrease);
        addPercent(kTextThirdChance, m_row.chanceC, kTextIncrease);
    }

    // A running cooldown item shows the countdown of its icon in place of the period from the
    // table. That countdown belongs to the icon, not to the item.
    if (m_row.kind == item_kind::kCooldown && m_item.state == ItemState::Running)
        AddMinutesLine(MinutesLeft(m_icon.delay.GetState()), kWhite);
    else if (m_row.periodType != item_period::kPermanent)
        AddPeriodLine();
}

void ItemTooltip::AddMinutesLine(int64_t minutes, Color colour)
{
    m_out.Line(colour, "{} {} {}", GetTableString(tooltip_text::kTimeLeft), minutes,
               GetTableString(time_unit::kMinutes));
}

// The period type decides what `count` means: for `kMinutes` it is already the number of minutes,
// for `kDays` it is split by `DaysAndHours`, and the periods that begin with the first use ignore
// it and read `remainTime` or the row's duration.
void ItemTooltip::AddPeriodLine()
{
    switch (m_row.periodType)
    {
    case item_period::kMinutes: AddMinutesLine(m_item.count, kWhite); break;
    case item_period::kDays:
    {
        const DaysAndHours left(m_item.count);
        std::string text =
            fmt::format("{} {} {} {} {}", GetTableString(tooltip_text::kTimeLeft), left.days,
                        GetTableString(time_unit::kDays), left.hours, GetTableString(time_unit::kHours));
        // A count of zero or less ends the text after the hours.
        if (m_item.count > 0)
            text += fmt::format(" {} {}", left.minutes, GetTableString(time_unit::kMinutes));
        m_out.Line(text);
        break;
    }
    case item_period::kFromFirstUse:
    case item_period::kBoundFromFirstUse:
    {
        // The item's own remaining time is used only once it has started and is above zero; until
        // then the full duration from the table is shown.
        const bool started = m_item.state == ItemState::Started && m_item.remainTime > 0;
        const uint32_t minutes = started ? static_cast<uint32_t>(m_item.remainTime) : m_row.duration;
        // The used-up state is tested first, since such an item would otherwise fall back to the
        // full duration and look unused.
        if (m_item.state == ItemState::Filled)
            m_out.Line(GetTableString(kTextUsedUp));
        else if (minutes == 0)
            AddMinutesLine(0, kGreen);
        else
            m_out.Line(FormatPeriod(minutes), kGreen);
        break;
    }
    default: m_out.Line(GetTableString(kTextOtherPeriod));
    }
}

// The charm's row lends its ordinary fields to this list: `chanceA` and `chanceB` come above the
// header, and `ratePercent`, `opt61` and `opt63Pct` below it. Zero values are printed too, unlike
// in the other sections.
void ItemTooltip::AddChanceLines()
{
    const auto add = [this](std::string_view label, uint8_t percent) {
        m_out.Line(kWhite, "{} [{}]{} {}", label, percent, GetTableString(kTextPercent),
                   GetTableString(kTextIncrease));
    };
    const auto addFurther = [&add](int32_t label, uint8_t percent) {
        add(GetTableString(label) + " " + GetTableString(kTextFurther), percent);
    };

    add(GetTableString(kTextFirstChance), m_row.chanceA);
    add(GetTableString(kTextSecondChance), m_row.chanceB);
    m_out.Line(GetTableString(kTextCharmNote) + " ");
    m_out.Line(GetTableString(kTextCharmHeader));
    addFurther(kTextExperience, m_row.ratePercent);
    addFurther(kTextAttackRate, m_row.stats.opt61);
    addFurther(kTextDefenceRate, m_row.stats.opt63Pct);
}

void ItemTooltip::AddItemLevelLine()
{
    // Rounds up, so each tier runs from 1 to 100. Level 250 gives (250 + 99) / 100 = 3 and is
    // shown as 50 of the third tier, while level 100 is still 100 of the first. Level 0 gives tier
    // 0 and level 501 gives tier 6, and both leave without a line.
    const int tier = (m_row.itemLevel + kLevelsPerTier - 1) / kLevelsPerTier;
    if (tier <= 0 || tier > kTierCount)
        return;

    m_out.Line(kItemLevelColour, "{} {}{}", GetLabel(kTextFirstTier + tier - 1),
               m_row.itemLevel - (tier - 1) * kLevelsPerTier, GetLabel(kTextTierUnit));
    m_out.Blank();
}

void ItemTooltip::AddAppearanceHintLine()
{
    if (!kTakesCostume.Holds(m_row.equipPos))
        return;

    if (m_item.appearanceId != 0)
        m_out.Line(GetLabel(kTextHasCostume), kCostumeColour);
    else
        m_out.Line(GetLabel(kTextTakesCostume), kYellow);
}

// Byte 15 of the options holds how many ids follow from byte 16 on. The count is cut to the room
// that is left, so a larger one cannot lead past the end of the array. The result is a view into
// the item and not a copy.
std::span<const uint8_t> ItemTooltip::ExtraOptions() const
{
    const std::span<const uint8_t> room = std::span(m_item.options).subspan(kExtraOptionCountByte + 1);
    return room.first(std::min<size_t>(m_item.options[kExtraOptionCountByte], room.size()));
}

void ItemTooltip::AddExtraOptionLines()
{
    if (ExtraOptions().empty())
        return;

    m_out.Blank();
    for (const uint8_t id : ExtraOptions())
    {
        // An id without a row still gets a line, with a general text, so the number of lines
        // matches the count in the item.
        const ItemTableRow* option = ItemTable::Find(id);
        m_out.Line(option ? option->optionText : GetUIString(kUITextUnknownOption), kGreen);
    }
    m_out.Blank();
}

// Trade hints come first and do not depend on the description. A description that reads "null"
// stands for none; otherwise each "|" starts a new line and empty parts are dropped, so "a||b"
// gives two lines.
void ItemTooltip::AddDescriptionLines()
{
    for (const auto& [rule, hint] : kUseHints)
        if (rule == m_row.tradeRule && !GetUIString(hint).empty())
            m_out.Line(GetUIString(hint), kDescriptionColour);

    if (m_row.description == "null")
        return;
    for (const std::string_view line : SplitText(m_row.description, "|"))
        if (!line.empty())
            m_out.Line(line, kDescriptionColour);
}

void ItemTooltip::AddPreviewHintLine()
{
    if (m_setting.previewHidden)
        m_out.Line(GetTableString(kTextNoPreview), kRed);
}
