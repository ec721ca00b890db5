#pragma once

#include <cstdint>

// The second byte of Command::Dungeon.

enum class DungeonSub : uint8_t
{
    Invite = 3,
    Answer = 4,
    Remove = 5,
    Leave = 6,
    ChangeRoom = 18,
    GiveUp = 26,
};
