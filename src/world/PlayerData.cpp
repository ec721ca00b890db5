#include "world/PlayerData.h"

#include "ui/Invitations.h"
#include "ui/Pending.h"

namespace
{
// The globals are declared before any code runs, and so may be before a global of this file.
std::vector<std::function<void()>>& Resets()
{
    static std::vector<std::function<void()>> resets;
    return resets;
}
}  // namespace

void OnPlayerLeft(std::function<void()> reset)
{
    Resets().push_back(std::move(reset));
}

void ResetPlayerData()
{
    Pending::EndAll();
    g_Invitations = {};
    for (const std::function<void()>& reset : Resets())
        reset();
}
