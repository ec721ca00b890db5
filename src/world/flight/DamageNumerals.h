#pragma once

#include "world/flight/DamageNumeral.h"

#include <vector>

class CLifeEntity;

// The damage numbers that float over one character or pet, the newest lowest.
class DamageNumerals
{
public:
    // Shows the hit points that the owner has just lost, or the word that its m_iDamageWord names.
    void Show(const CLifeEntity& owner, int style);
    void Tick(const CLifeEntity& owner);
    void Draw(const CLifeEntity& owner) const;

    void Clear() { m_numerals.clear(); }
    size_t GetCount() const { return m_numerals.size(); }

private:
    std::vector<CDamageNumeral> m_numerals;  // the oldest first
};
