#pragma once

#include "world/PlayerData.h"

enum class InitiationRole
{
    Invited = 0,
    Inviter = 1,
    None = 2,
};

// The part that the local player has in an initiation, until the server has sent its character anew.
inline InitiationRole g_InitiationRole = PlayerFact(&g_InitiationRole, InitiationRole::None);
