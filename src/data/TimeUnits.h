#pragma once

#include <cstdint>

// The words for the units of time, in the string table.
namespace time_unit
{
inline constexpr int32_t kSeconds = 48;
inline constexpr int32_t kDays = 319;
inline constexpr int32_t kHours = 320;
inline constexpr int32_t kMinutes = 321;
}  // namespace time_unit
