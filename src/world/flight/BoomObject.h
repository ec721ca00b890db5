#pragma once

#include "base/TimePoint.h"
#include "engine/character/J8Shape.h"
#include "engine/fx/FXRef.h"

// A firework that a character sends up: it stands for a moment and then climbs on a fixed arc.
class CBoomObject : public CJ8Shape
{
public:
    ~CBoomObject() override { m_effect.Stop(); }

    // Sets it down a little ahead of `start`. The direction is level and of unit length.
    void Launch(const Vector3& start, const Vector3& direction);
    void Update();
    bool IsActive() const { return m_phase != Phase::Ended; }

private:
    enum class Phase
    {
        Waiting,
        Flying,
        Ended,
    };

    void BeginPhase(Phase phase);
    void Fly(float seconds);
    void Place(const Vector3& position, float tiltDegrees);

    Phase m_phase = Phase::Ended;
    TimePoint m_phaseStart;
    Vector3 m_launchPoint;
    Vector3 m_direction;
    FXRef m_effect;
};
