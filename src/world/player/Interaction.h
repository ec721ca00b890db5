#pragma once

#include "base/Math.h"
#include "ui/Pending.h"
#include "world/characters/ServerId.h"

enum class InteractKind
{
    GroundObject = 0,
    Npc = 1,
    Companion = 2,
    House = 3,
};

// What the local player walks up to in order to use it.
struct Interaction
{
    InteractKind kind = InteractKind::GroundObject;
    int targetSid = 0;
    Vector3 position;
    int objectType = 0;
    int talkPartnerSid = kNoSid;  // the NPC or companion that was last talked to

    Pending talk{10};      // what is said or opened until then may be its answer
    Pending pickUp{1.5f};  // one piece of loot after the other
};
