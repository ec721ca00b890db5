#pragma once

#include "world/player/Interaction.h"

// Has the local player go there, and use or address what it finds, as soon as its body is free. The type is
// that of an item on the ground.
void WalkUpTo(InteractKind kind, int targetSid, const Vector3& position, int objectType = 0);
