#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"
#include "engine/fx/FXRef.h"

#include <optional>

// The projectile of a ranged normal attack: an effect that makes for its target at a fixed speed.
class CHomingShot
{
public:
    CHomingShot(int attackerSid, const Vector3& start, int targetSid, std::optional<uint8_t> hitNumber,
                int32_t flightEffect, int32_t hitEffect, float speed);
    CHomingShot(const CHomingShot&) = delete;
    CHomingShot& operator=(const CHomingShot&) = delete;
    ~CHomingShot() { m_effect.Stop(true); }

    // False once it has hit, or lost its target.
    bool Update();

private:
    int m_attackerSid;
    int m_targetSid;
    std::optional<uint8_t> m_hitNumber;
    int32_t m_hitEffect;
    float m_speed;
    TimePoint m_lastTime;
    Vector3 m_position;
    FXRef m_effect;
    bool m_launched = false;  // the effect has started; should it end early, the shot still lands
};
