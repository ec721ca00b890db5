#pragma once

#include <cstdint>

struct BuffTableRow;

// A status effect that a character carries.
struct BuffEntry
{
    const BuffTableRow* row = nullptr;
    int32_t seconds = 0;  // left, as last reported
    uint8_t level = 0;
    uint8_t count = 0;  // of the stack

    // False, and no change, when the buff table lacks the id.
    bool Set(int32_t buffId, uint8_t newLevel, uint8_t newCount);
};
