#pragma once

#include "world/flight/HomingShot.h"

#include <list>

// The homing shots in flight.
class CHomingShotList
{
public:
    // Of a ranged normal attack, which starts this far above the attacker's middle.
    static constexpr float kStartLift = 0.3f;
    static constexpr int32_t kFlightEffect = 13;
    static constexpr int32_t kHitEffect = 14;
    static constexpr float kSpeed = 20;

    CHomingShotList();
    CHomingShotList(const CHomingShotList&) = delete;
    CHomingShotList& operator=(const CHomingShotList&) = delete;
    ~CHomingShotList();

    // The number is that of the local player's hit.
    void Add(int attackerSid, const Vector3& start, int targetSid, std::optional<uint8_t> hitNumber = {},
             int32_t flightEffect = kFlightEffect, int32_t hitEffect = kHitEffect, float speed = kSpeed);
    void Tick();
    size_t GetCount() const { return m_shots.size(); }

private:
    std::list<CHomingShot> m_shots;  // the oldest first
};

inline CHomingShotList* g_pHomingShotList = nullptr;
