#pragma once

#include <cstdint>
#include <string>

// The words for the units of time, in the string table.
namespace time_unit
{
inline constexpr int32_t kSeconds = 48;
inline constexpr int32_t kDays = 319;
inline constexpr int32_t kHours = 320;
inline constexpr int32_t kMinutes = 321;
}  // namespace time_unit

inline constexpr uint32_t kMinutesPerDay = 1440;

struct DaysAndHours
{
    explicit constexpr DaysAndHours(uint32_t total)
        : days(total / kMinutesPerDay), hours(total % kMinutesPerDay / 60), minutes(total % 60)
    {}

    uint32_t days;
    uint32_t hours;
    uint32_t minutes;
};

// Days, hours and minutes, without the units that add nothing.
std::string FormatPeriod(uint32_t minutes);
