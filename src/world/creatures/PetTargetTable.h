#pragma once

#include "world/characters/ServerId.h"

#include <map>

// Whom a fighter pet has reason to fight. Damage collects as threat; a value of 0 or less is a mark, which
// goes before any damage, the lowest first.
class CPetTargetTable
{
public:
    static constexpr int kFoundByPet = -1;
    static constexpr int kChosenByOwner = -9999999;

    // kNoSid for none.
    int GetTarget() const { return m_nTarget; }

    void AddThreat(int sid, int amount);
    // The result of the pet's own search.
    void SetFound(int sid);
    void RemoveTarget(int sid);
    void Clear();

private:
    void ChooseTarget();

    int m_nTarget = kNoSid;
    std::map<int, int> m_Threat;
};
