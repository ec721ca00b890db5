/*
 * Scoped one-byte enums number the sub-commands of five combat commands, one enum for each. The
 * same number means different things in different enums, so a value has meaning only beside its
 * command byte.
 */
#pragma once

#include <cstdint>

// The second byte of Command::Duel, KillerSearch, PK, Casting and TimedStates.

enum class DuelSub : uint8_t
{
    Challenge = 1,
    Answer = 2,
};

enum class KillerSearchSub : uint8_t
{
    PKState = 241,
    List = 242,
    Locate = 243,
    Remove = 244,
    Standing = 253,
    Rank = 254,
    Faction = 255,
};

enum class PKSub : uint8_t
{
    Register = 1,
    Answer = 2,
    List = 3,
    Entry = 4,
    Penalty = 8,
};

enum class CastingSub : uint8_t
{
    Start = 16,
    Cancel = 17,
};

enum class TimedStateSub : uint8_t
{
    Time = 0,
    CoolDowns = 1,
    Update = 2,
    Remove = 3,
};
