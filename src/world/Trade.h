#pragma once

#include "ui/Pending.h"
#include "ui/Question.h"
#include "world/PlayerData.h"

// The exchange of items that the local player has with another, or has been asked for.
struct Trade
{
    static constexpr int32_t kNobody = -1;

    int32_t partnerSid = kNobody;
    int32_t inviterSid = kNobody;  // who has asked the player, until the trade opens
    Question question{};
    Pending opening{10};  // until the trade opens, or has been called off; without an answer it ends

    bool ownLock = false;
    bool wantedLock = false;  // what the player has asked for its own side: its bag is locked at once
};
inline Trade g_Trade = PlayerFact(&g_Trade);
