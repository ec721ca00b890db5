#pragma once

#include <cstdint>

// The first byte of a packet's body.
enum class Command : uint8_t
{
    KeepAlive = 24,
    YesNo = 118,
};
