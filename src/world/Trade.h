#pragma once

#include "ui/LastAnswer.h"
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

    // From the player's own press to lock its side until the server has unlocked it.
    bool IsLocked() const { return ownLock || wantedLock; }

    bool ownLock = false;      // as the server says
    bool wantedLock = false;   // as the player has asked for
    LastAnswer lockAnswer{};   // to that
    bool isToConfirm = false;  // unless that answer takes the lock back
};
inline Trade g_Trade = PlayerFact(&g_Trade);
