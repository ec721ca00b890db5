#include "world/creatures/PetTargetTable.h"

#include <algorithm>
#include <climits>
#include <cstdint>

void CPetTargetTable::AddThreat(int sid, int amount)
{
    // The owner's mark is added again for as long as the target is selected.
    int& threat = m_Threat[sid];
    threat = static_cast<int>(std::clamp<int64_t>(int64_t{threat} + amount, INT_MIN, INT_MAX));

    if (amount == kChosenByOwner)
        m_nTarget = sid;
    else
        ChooseTarget();
}

void CPetTargetTable::SetFound(int sid)
{
    m_nTarget = sid;
    m_Threat[sid] = kFoundByPet;
}

void CPetTargetTable::RemoveTarget(int sid)
{
    m_Threat.erase(sid);
    ChooseTarget();
}

void CPetTargetTable::Clear()
{
    m_nTarget = kNoSid;
    m_Threat.clear();
}

void CPetTargetTable::ChooseTarget()
{
    if (m_Threat.empty())
        return Clear();

    // Of equal marks the highest id wins, and of equal damage the lowest.
    const auto byThreat = [](const auto& a, const auto& b) { return a.second < b.second; };
    const auto lowest = std::min_element(m_Threat.rbegin(), m_Threat.rend(), byThreat);
    m_nTarget = lowest->second <= 0 ? lowest->first : std::ranges::max_element(m_Threat, byThreat)->first;
}
