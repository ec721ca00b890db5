#pragma once

#include "world/PlayerData.h"

// The local player is in a conversation that fills the screen, and no names show over heads.
inline bool g_bFullScreenTalk = PlayerFact(&g_bFullScreenTalk);
