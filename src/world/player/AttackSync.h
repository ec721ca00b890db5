#pragma once

#include <cstdint>

// The running number of the local player's blows and skills.
//
// The server decides what each of them does, and then waits until the player has shown it. So the number goes
// along with what strikes: with the action, and from there with the shot or the weapon that flies. It is
// reported as that lands (SendHitSync), and is gone with a blow that never does.
class CAttackSync
{
public:
    // Steps the number that the next attack or skill request carries, and gives it.
    uint8_t NextSequence();
    // The server has granted one by this number, and counts on from there.
    void Follow(uint8_t sequence) { m_sequence = sequence; }
    void Clear() { m_sequence = 0; }

private:
    uint8_t m_sequence = 0;
};
