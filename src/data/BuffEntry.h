#pragma once

#include "base/TimePoint.h"

#include <cstdint>
#include <optional>

struct BuffTableRow;

// A status effect that a character carries.
struct BuffEntry
{
    // False, and no change, when the buff table lacks the id.
    bool Set(int32_t buffId, uint8_t newLevel, uint8_t newCount);
    // From now on; a negative time stands for an effect that never ends.
    void SetTime(int32_t newSeconds);
    // Nothing without an end, or when the server has not told it.
    std::optional<int32_t> SecondsLeft() const;
    bool operator==(const BuffEntry&) const = default;

    const BuffTableRow* row = nullptr;
    uint8_t level = 0;
    uint8_t count = 0;  // of the stack

    // The server tells it only of the local player's.
    int32_t seconds = 0;
    std::optional<TimePoint> timedAt{};
};
