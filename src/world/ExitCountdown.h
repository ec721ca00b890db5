#pragma once

#include "base/TimePoint.h"
#include "ui/Pending.h"
#include "world/PlayerData.h"

#include <cstdint>
#include <optional>

enum class ExitKind : uint8_t
{
    LeaveGame = 0,
    ToLogin = 1,
    ToCharacterSelect = 2,
};

// The player has chosen a way out. The main procedure takes it when the countdown is over.
struct ExitCountdown
{
    bool IsRunning() const { return start.has_value(); }
    // False when none runs.
    bool Cancel();

    ExitKind kind = ExitKind::LeaveGame;
    std::optional<TimePoint> start{};
    bool quickSlotsSaved = false;  // the server has answered
    Pending hangUp{};              // which ends the game, once it has been left
};
inline ExitCountdown g_ExitCountdown = PlayerFact(&g_ExitCountdown);
