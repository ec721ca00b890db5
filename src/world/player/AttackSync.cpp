#include "world/player/AttackSync.h"

#include "base/Clock.h"
#include "base/Log.h"

#include <algorithm>

namespace
{
constexpr uint8_t kLastSequence = 250;
constexpr size_t kMostExpected = 2;
constexpr float kLifetime = 5;
}  // namespace

uint8_t CAttackSync::NextSequence()
{
    m_sequence = m_sequence >= kLastSequence ? 1 : static_cast<uint8_t>(m_sequence + 1);
    return m_sequence;
}

void CAttackSync::Add(uint8_t sequence, int targetSid, HitKind kind, int skillId)
{
    if (m_pending.size() > kMostExpected)
        WriteLog("attack sync size error ({})", m_pending.size());

    m_sequence = sequence;
    m_pending.push_back({targetSid, kind, skillId, sequence, GetElapsedTime()});
}

void CAttackSync::RemoveOthers(uint8_t sequence, int targetSid, HitKind kind, int skillId)
{
    std::erase_if(m_pending, [&](const PendingHit& hit) {
        return hit.Is(targetSid, kind, skillId) && hit.sequence != sequence;
    });
}

uint8_t CAttackSync::Take(int targetSid, HitKind kind, int skillId)
{
    const auto found = std::ranges::find_if(
        m_pending, [&](const PendingHit& hit) { return hit.Is(targetSid, kind, skillId); });
    if (found == m_pending.end())
        return m_sequence;

    const uint8_t sequence = found->sequence;
    m_pending.erase(found);
    return sequence;
}

void CAttackSync::Expire()
{
    const TimePoint now = GetElapsedTime();
    std::erase_if(m_pending, [now](const PendingHit& hit) { return hit.time + kLifetime < now; });
}

void CAttackSync::Clear()
{
    m_pending.clear();
    m_sequence = 0;
}
