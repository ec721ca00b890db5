#pragma once

#include <cstdint>

// The second byte of Command::BoardGame and Command::Memorial.

enum class BoardGameSub : uint8_t
{
    Challenge = 1,
    Answer = 2,
    Move = 3,
    GiveUp = 6,
};

enum class MemorialSub : uint8_t
{
    List = 1,
    Save = 2,
    Delete = 3,
    Select = 4,
};
