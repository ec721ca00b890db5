#pragma once

#include "world/characters/ServerId.h"

// The nearest of those whom both factions try to win over, while the local player stands close to one.
inline int g_occupationSid = kNoSid;
