#pragma once

#include "engine/character/J8ThrowWeapon.h"

#include <optional>

class CHumanEntity;
class CLifeEntity;

// The flight of a character's weapon through its targets, with the hit shown on each as it is reached.
// It remembers the weapon's mount by number, since weapon and model may change in mid-flight.
class PlugStrike
{
public:
    explicit PlugStrike(CHumanEntity& striker) : m_striker(striker) {}

    // The mount that holds the striker's weapon, or null.
    CJ8ThrowWeapon* FindWeapon() const;
    // Where the flying weapon is bound for; nothing while it rests.
    std::optional<Vector3> GetAim() const;

    // Neither starts while the weapon is on its way through several targets. The number is that of the blow
    // or skill; one that is struck twice has it only once.
    void Start(const CLifeEntity& target, float interval, std::optional<uint8_t> hitNumber);
    bool StartMulti(std::span<const uint16_t> targetSids, float secondsToFirst, float secondsToNext,
                    std::optional<uint8_t> hitNumber);

    // Before and after the body's tick.
    void Check();
    void Tick();
    void Reset();

private:
    using State = CJ8ThrowWeapon::State;
    using Flight = CJ8ThrowWeapon::Flight;

    CJ8ThrowWeapon* Flying() const;
    CLifeEntity* FirstTarget() const;
    bool Launch(std::span<const uint16_t> targetSids, float value, float secondsToNext, Flight flight,
                std::optional<uint8_t> hitNumber);
    void HitFirstTarget();
    void CatchWeapon();

    static constexpr int kNoMount = -1;

    CHumanEntity& m_striker;
    int m_mountIndex = kNoMount;
    std::vector<int> m_targets;          // those still to be hit
    std::optional<uint8_t> m_hitNumber;  // until it has been reported
    std::optional<State> m_lastState;
};
