#pragma once

#include <cstdint>

// The second byte of Command::BattleRealm.

enum class BattleRealmSub : uint8_t
{
    OpenGate = 1,
    Travel = 2,
    Owners = 3,
    CloseGate = 5,
};
