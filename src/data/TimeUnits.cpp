#include "data/TimeUnits.h"

#include "data/Texts.h"

#include <fmt/format.h>

std::string FormatPeriod(uint32_t minutes)
{
    std::string text;
    const auto add = [&text](uint32_t count, int32_t unit) {
        text += fmt::format("{}{} {}", text.empty() ? "" : " ", count, GetTableString(unit));
    };
    const DaysAndHours period(minutes);
    if (period.days > 0)
        add(period.days, time_unit::kDays);
    if (period.hours > 0)
        add(period.hours, time_unit::kHours);
    if (period.hours > 0 || period.minutes > 0)
        add(period.minutes, time_unit::kMinutes);
    return text;
}
