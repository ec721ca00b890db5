#pragma once

#include <array>
#include <cstdint>

// What the server keeps for a quest's script.
using QuestValues = std::array<uint32_t, 10>;

enum class QuestKind : uint8_t
{
    None = 0,
    Accepted = 1,
    Finished = 2,
    Offered = 3,
    Running = 4,  // shown like an accepted one
    Failed = 5,
};

// A quest that has been loaded.
struct MsInfo
{
    QuestKind kind = QuestKind::None;
    QuestValues values{};
};
