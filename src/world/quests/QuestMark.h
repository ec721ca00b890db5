#pragma once

#include <cstdint>

// What the mark over an NPC, and that on a map, says of its quests.
enum class QuestMark : uint8_t
{
    None = 0,
    UnderWay = 1,
    Ready = 3,
    ToDo = 4,
};
