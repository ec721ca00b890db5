#pragma once

#include "base/Math.h"

#include <optional>

enum class ClickCommand
{
    None = 0,
    Walk = 1,
    Attack = 2,
    Skill = 3,
    Interact = 4,
};

// A mouse order that waits for the local player's body to be free.
struct WaitingClick
{
    ClickCommand command = ClickCommand::None;
    int skillId = 0;
    std::optional<int> targetSid{};  // of a skill; otherwise whoever is selected by then
    std::optional<Vector3> goal{};   // of a walk, or of a skill that is aimed at the ground
};
