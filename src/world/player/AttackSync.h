#pragma once

#include "base/TimePoint.h"
#include "world/characters/EntityTypes.h"

#include <vector>

// The hits that the server has decided and that the local player has yet to show.
class CAttackSync
{
public:
    // Steps the number that the next attack or skill request carries, and gives it.
    uint8_t NextSequence();
    void Add(uint8_t sequence, int targetSid, HitKind kind, int skillId);
    void RemoveOthers(uint8_t sequence, int targetSid, HitKind kind, int skillId);
    // The number of the matching hit, which is removed; without one, the current number.
    uint8_t Take(int targetSid, HitKind kind, int skillId);
    void Expire();
    void Clear();

private:
    struct PendingHit
    {
        bool Is(int sid, HitKind hitKind, int skill) const
        {
            return targetSid == sid && kind == hitKind && skillId == skill;
        }

        int targetSid;
        HitKind kind;
        int skillId;
        uint8_t sequence;
        TimePoint time;
    };

    std::vector<PendingHit> m_pending;
    uint8_t m_sequence = 0;
};
