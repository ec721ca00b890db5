#pragma once

#include "base/Math.h"

#include <memory>
#include <optional>
#include <vector>

class CMissile;

// Who shoots at whom, and from where.
struct MissileShot
{
    Vector3 start{};
    int sourceSid = 0;
    int targetSid = 0;
    bool homing = true;     // otherwise it flies to where the target was, and hits nothing
    uint8_t hitNumber = 0;  // which hit of the local player it is
};

// Effect numbers; 0 is none.
struct MissileEffects
{
    int32_t launch = 0;
    int32_t flight = 0;
    int32_t hit = 0;
};

// A skill's projectile that hops from one target to the next.
struct ChainShot
{
    std::vector<uint16_t> targetSids{};
    Vector3 origin{};
    int sourceSid = 0;
    float firstLegTime = 0;              // seconds
    float legTime = 0;                   // of each later leg
    std::optional<uint8_t> hitNumber{};  // which hit of the local player the first one reports to the server
};

// Owns the missiles in flight. One whose row, target or source is missing is dropped at once.
class CMissileMgr
{
public:
    CMissileMgr();
    CMissileMgr(const CMissileMgr&) = delete;
    CMissileMgr& operator=(const CMissileMgr&) = delete;
    ~CMissileMgr();

    // A weapon's missile, by its row of the missile table.
    bool AddTableMissile(int32_t missileId, const MissileShot& shot);
    // One that is only effects and that the target does not react to, such as an item being picked up.
    // With `aimsAtPetJoint` it makes for the joint at which a pet takes things.
    void AddMissile(float speed, const MissileShot& shot, const MissileEffects& effects, bool aimsAtPetJoint);
    // False without targets.
    bool AddChainMissile(const ChainShot& shot);

    void Tick();
    void Render();

    // Where the character's newest chain missile is heading; none when it has none in flight.
    std::optional<Vector3> GetChainAim(int sourceSid) const;
    const std::vector<std::unique_ptr<CMissile>>& All() const { return m_missiles; }

private:
    std::vector<std::unique_ptr<CMissile>> m_missiles;  // the oldest first
};

inline CMissileMgr* g_pMissileMgr = nullptr;
