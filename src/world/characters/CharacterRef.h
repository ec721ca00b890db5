#pragma once

#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

// A character that is to be found again later. By then its server id may be somebody else's.
class CharacterRef
{
public:
    explicit CharacterRef(const CLifeEntity& character) : m_sid(character.GetSID()), m_tid(character.GetTID())
    {}

    // Null once it has gone.
    CLifeEntity* Find() const
    {
        CLifeEntity* character = g_pLifeEntityMgr ? FindEntity(m_sid) : nullptr;
        return character && character->GetTID() == m_tid ? character : nullptr;
    }

private:
    int m_sid;
    int m_tid;
};
