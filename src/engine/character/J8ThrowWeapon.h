#pragma once

#include "base/Prefetch.h"
#include "base/TimePoint.h"
#include "engine/core/J8Transform.h"

#include <memory>
#include <span>
#include <vector>

class CJ8IllusionTrail;

// A mount on a character's joint, which can be thrown with the plugs that hang on it. Its own
// transform is its place on the joint.
class CJ8ThrowWeapon : public CJ8Transform
{
public:
    enum class State
    {
        Idle = 0,
        ToFirstPoint,
        Returning,
        ToNextPoint,
        Arrived,
    };

    enum class Flight
    {
        Path = 0,  // through every point, and back to the thrower
        Arc = 1,   // in a sideways curve to the first point, leaving a trail
    };

    CJ8ThrowWeapon();
    ~CJ8ThrowWeapon() override;

    int GetJointIndex() const { return m_jointIndex; }
    void SetJointIndex(int index) { m_jointIndex = index; }

    // On a path, `value` is the seconds to the first point and `legTime` those to each further one; in an
    // arc, `value` adds to the speed. The spin kind is the skill's attack kind. Without points nothing
    // happens.
    void Throw(std::span<const Vector3> points, float value, float legTime, Flight flight, int spinKind);
    // On a path, goes on as if the next point had been reached.
    void SkipPoint();
    // Back on its joint at once, which a path's end alone does not do.
    void Rest();
    Flight GetFlight() const { return m_flight; }
    State GetState() const { return m_state; }
    const Vector3& GetFlightPosition() const { return m_flightPosition; }

    // On its joint, with no trail left to shrink. Then Tick need only be called before the matrices are read.
    bool IsAtRest() const { return m_state == State::Idle && m_flight == Flight::Arc && !m_trail; }
    void Prefetch() const { PrefetchBytes(&m_state, 1); }
    using CJ8Transform::Tick;
    // Either matrix may be null.
    void Tick(const Matrix44* character, const Matrix44* joint);
    // Where it rests, in the character's own space.
    const Matrix44& GetCarriedMatrix() const { return m_carriedMatrix; }
    // What its plugs are drawn with, whether it flies or rests.
    const Matrix44& GetFlightMatrix() const { return m_flightMatrix; }

    const CJ8IllusionTrail* GetTrail() const { return m_trail.get(); }
    void RenderTrail() const;

private:
    void StepArc();
    void ShrinkTrail();
    void StepPath();
    void MoveToPoint(float step);
    void MoveToThrower(const Vector3& thrower, float step);
    void BeginNextLeg();
    float SpinAngle() const;

    // These come first and together: they are all that a frame reads of a mount at rest where nothing hangs.
    State m_state = State::Idle;
    Flight m_flight = Flight::Arc;
    std::unique_ptr<CJ8IllusionTrail> m_trail;  // outlasts its arc

    int m_jointIndex = -1;
    Matrix44 m_carriedMatrix;
    Matrix44 m_flightMatrix;

    std::vector<Vector3> m_path;  // the points still to reach
    Vector3 m_flightPosition;
    float m_flightTime = 0;
    float m_speed = 0;

    // Of an arc.
    Vector3 m_side;
    float m_totalDistance = 0;
    bool m_firstStep = true;

    // Of a path.
    int m_spinKind = -1;
    float m_initialSpeed = 0;
    float m_legTime = 0;
    TimePoint m_legEnd;  // when the next point must be reached
};
