#pragma once

#include "engine/character/J8ThrowWeapon.h"
#include "world/ServerId.h"

#include <optional>

class CHumanEntity;
class CLifeEntity;

// The flight of a character's weapon through its targets, with the hit shown on each as it is reached.
// It remembers the weapon's mount by number, since weapon and model may change in mid-flight.
class PlugStrike
{
public:
    explicit PlugStrike(CHumanEntity& striker) : m_striker(striker) {}

    // The mount of the striker's weapon, or null.
    CJ8ThrowWeapon* FindWeapon() const;

    // Neither starts while the weapon is on its way through several targets.
    void Start(const CLifeEntity& target, float interval);
    void StartMulti(std::span<const CLifeEntity* const> targets, float secondsToFirst, float legSeconds);

    // Before and after the body's tick.
    void Check();
    void Tick();
    void Reset();

private:
    CJ8ThrowWeapon* Flying() const;
    void Launch(std::span<const CLifeEntity* const> targets, float value, float legSeconds,
                CJ8ThrowWeapon::Flight flight);
    void HitFirstTarget(bool bySkill);

    CHumanEntity& m_striker;
    int m_mountIndex = -1;
    std::vector<int> m_targets;
    int m_firstHitSid = kNoSid;  // until its hit has been reported
    std::optional<CJ8ThrowWeapon::State> m_lastState;
};
