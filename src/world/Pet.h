#pragma once

#include "base/Unbuilt.h"
#include "world/LifeEntity.h"

// A creature that belongs to a player and follows it.
class CPet : public CLifeEntity
{
public:
    CPet() : CLifeEntity(EntityKind::Pet) {}

    // Only a pet in a player's or an NPC's shape has them.
    std::optional<std::array<uint16_t, 3>> m_shareBars;
    bool HasOwnForm() const
    {
        UNBUILT();
        return true;
    }
};
