/*
 * Numbers attacks from 1 to 250, then starts again at 1, skipping 0.
 */
#include "world/player/AttackSync.h"

namespace
{
constexpr uint8_t kLastSequence = 250;
}  // namespace

uint8_t CAttackSync::NextSequence()
{
    m_sequence = m_sequence >= kLastSequence ? 1 : static_cast<uint8_t>(m_sequence + 1);
    return m_sequence;
}
