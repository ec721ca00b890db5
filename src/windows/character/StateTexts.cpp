/*
 * Builds the words that go with a status effect: its description with numbers filled in, a short
 * label for its time and a longer line for the tooltip. For the description, ValuesOf walks the
 * columns of a row in a fixed order and ValueTexts turns what is not zero into text.
 * BuildDescription then hands these texts to the marks from left to right, so the order of the
 * columns decides which number lands where. The two time functions are separate from this and work
 * on plain seconds.
 */
#include "windows/character/StateTexts.h"

#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "data/rows/BuffRows.h"
#include "windows/items/OwnItems.h"
#include "windows/items/tooltip/TooltipTexts.h"

#include <fmt/format.h>

#include <vector>

namespace
{
constexpr int32_t kTextTimeLeft = 3139;
constexpr int32_t kMinute = 60;
constexpr int32_t kHour = 3600;

// Collects the texts of the values that are not zero.
class ValueTexts
{
public:
    ValueTexts(int level, bool tenths) : m_level(level), m_tenths(tenths) {}

    template <class... Columns>
    void AddAll(const Columns&... columns)
    {
        (Add(columns), ...);
    }

    void AddTenths(std::span<const int16_t> values)
    {
        for (const int16_t value : values)
            if (value != 0)
                AddWhole(value, true);
    }

    std::vector<std::string> texts;

private:
    template <class T, size_t N>
    void Add(const std::array<T, N>& values)
    {
        for (const T& value : values)
            Add(value);
    }

    template <class T>
    void Add(const BuffPair<T>& pair)
    {
        // Both parts must be zero for a pair to be left out. A base of 10 with -5 per level comes
        // to 0 at level 2 and still takes a mark.
        if (pair.base == 0 && pair.perLevel == 0)
            return;
        // A base of 15 with 5 per level gives 30 at level 3, or 3.0 with tenths. Whole numbers are
        // multiplied in 64 bits so that the product cannot overflow.
        if constexpr (std::is_floating_point_v<T>)
            texts.push_back(fmt::format("{:.2f}", (pair.base + static_cast<float>(m_level) * pair.perLevel) /
                                                      (m_tenths ? 10.0f : 1.0f)));
        else
            AddWhole(pair.base + int64_t{m_level} * pair.perLevel, m_tenths);
    }

    void Add(int single)
    {
        if (single != 0)
            AddWhole(single, m_tenths);
    }

    void AddWhole(int64_t value, bool tenths)
    {
        texts.push_back(tenths ? fmt::format("{:.1f}", static_cast<double>(value) / 10)
                               : std::to_string(value));
    }

    int m_level;
    bool m_tenths;
};

std::vector<std::string> ValuesOf(const BuffTableRow& row, int level)
{
    const BuffValues& v = row.values;
    ValueTexts values(level, row.showTenths == 1);
    values.AddAll(v.firstInts, v.firstFloats, v.bytes, v.firstShorts, v.secondFloat, v.secondInts,
                  v.unsignedShorts, v.secondShorts, v.thirdInts, v.thirdShorts, v.fourthInts);
    // These columns count in tenths whatever showTenths says, so they must not go through AddAll.
    values.AddTenths(v.firstTenths);
    values.AddAll(v.singleShort, v.fifthInt, v.fourthShorts);
    values.AddTenths(v.secondTenths);
    values.AddAll(v.singleByte);
    return std::move(values.texts);
}
}  // namespace

std::string BuildDescription(const BuffTableRow& row, int level)
{
    std::string text = row.description;
    if (text.find("NULL") != std::string::npos || text.find("null") != std::string::npos)
        return {};

    // Both characters of a mark are replaced, so the next search finds the mark after it. Values
    // beyond the last mark are dropped, and marks without a value stay in the text.
    for (const std::string& value : ValuesOf(row, level))
        if (const size_t mark = text.find('['); mark != std::string::npos)
            text.replace(mark, 2, value);
    return text;
}

std::string FormatStateLabel(int32_t seconds)
{
    const auto withUnit = [](int32_t count, int32_t unitText, std::string_view fallback) {
        const std::string_view unit = GetTableString(unitText);
        return fmt::format("{}{}", count, unit.empty() ? fallback : unit);
    };
    // Exactly 3600 seconds is not above an hour and goes on to the minutes, where it shows as 59.
    if (seconds > kHour)
        return withUnit(seconds / kHour, time_unit::kHours, "h");
    if (seconds <= kMinute)
        return withUnit(seconds, time_unit::kSeconds, "s");

    // A round time is that of a state that has just begun, and its first minute is running already.
    const bool round = seconds % 10 == 0;
    // 600 seconds show as 9 minutes, but 599 also as 9 and 605 as 10. The lower bound keeps 70
    // seconds at 1 instead of 0.
    return withUnit(round ? std::max(seconds / kMinute - 1, 1) : seconds / kMinute, time_unit::kMinutes, "m");
}

std::string FormatStateTimeLeft(int32_t remaining, int32_t duration)
{
    std::string text = GetTableString(kTextTimeLeft);
    std::vector<int32_t> parts = {remaining / kHour, remaining % kHour / kMinute, remaining % kMinute};
    // For a short state the first mark goes, with the text up to the second one, and the minutes
    // are no longer cut at the hour. 1805 seconds left then give 30 and 5, while 3725 of a longer
    // state give 1, 2 and 5.
    if (const size_t hours = text.find("[]"); duration <= kHour && hours != std::string::npos)
    {
        text.erase(hours, text.find("[]", hours + 1) - hours);
        parts = {remaining / kMinute, remaining % kMinute};
    }

    // The number goes between the brackets, which stay. A filled mark no longer matches the
    // search, so the next number finds the next one.
    for (const int32_t part : parts)
        if (const size_t mark = text.find("[]"); mark != std::string::npos)
            text.insert(mark + 1, std::to_string(part));
    return text;
}
