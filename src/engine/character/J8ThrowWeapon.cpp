/*
 * Flies a weapon frame by frame, either in an arc to one point or along a path of points and back
 * to the thrower. Throw copies the points and sets the state; each Tick then advances the flight
 * and updates the matrix that is drawn. An arc ends at Idle, after which the trail loses a piece
 * each Tick until it is gone. A path passes through Arrived between legs, where a Tick drops the
 * reached point without moving. It ends at Idle too, but the weapon stays at the character's
 * origin until Rest or a new throw.
 */
#include "engine/character/J8ThrowWeapon.h"

#include "base/Clock.h"
#include "engine/character/J8IllusionTrail.h"

#include <algorithm>

namespace
{
constexpr Vector3 kUp{0, 1, 0};
constexpr size_t kMaxPoints = 255;

constexpr float kArcBaseSpeed = 20;
constexpr float kArcBulge = 1.0f / 8;  // of the distance thrown
constexpr float kArcSpin = -4 * kTwoPi;
constexpr float kTrailHalfWidth = 0.5f;

constexpr float kPathSpin = 3 * kTwoPi;
constexpr int kForwardSpinKinds[] = {1, 2, 6, 7, 9};
constexpr int kBackwardSpinKind = 4;
constexpr float kDefaultLegSpeed = 30;
constexpr float kSlowestReturn = 8;
constexpr float kCatchDistance = 1.5f;
constexpr float kCatchHeight = 0.8f;

Quaternion TurnUpTowards(const Vector3& direction)
{
    const Vector3 axis = kUp.Cross(direction);
    // A direction straight up, straight down or of zero length gives no axis. Down takes a half
    // turn, the others none.
    if (axis == Vector3{})
        return direction.y < 0 ? Quaternion::RotationAxis({1, 0, 0}, kPi) : Quaternion{};
    return Quaternion::RotationAxis(axis, std::acos(std::clamp(direction.y, -1.0f, 1.0f)));
}
}  // namespace

CJ8ThrowWeapon::CJ8ThrowWeapon()
{
    SetOnlyType(ObjectType::ThrowWeapon);
}

CJ8ThrowWeapon::~CJ8ThrowWeapon() = default;

void CJ8ThrowWeapon::Throw(std::span<const Vector3> points, float value, float legTime, Flight flight,
                           int spinKind)
{
    if (points.empty())
        return;
    points = points.first(std::min(points.size(), kMaxPoints));
    m_path.assign(points.begin(), points.end());

    m_state = State::ToFirstPoint;
    m_flight = flight;
    m_spinKind = spinKind;
    m_flightTime = 0;
    // The throw starts wherever the last Tick left the weapon, even in the middle of another
    // flight.
    m_flightPosition = m_flightMatrix.GetPos();
    m_totalDistance = m_path.front().Distance(m_flightPosition);

    if (flight == Flight::Path)
    {
        // 12 units in 0.5 seconds make a speed of 24. With 0 seconds the leg's time is already up,
        // so the next Tick jumps to the first point.
        m_speed = m_initialSpeed = value > 0 ? m_totalDistance / value : 0;
        m_legTime = legTime;
        m_legEnd = GetElapsedTime() + value;
        return;
    }

    m_speed = value + kArcBaseSpeed;
    m_firstStep = true;
    m_side = (m_path.front() - m_flightPosition).Cross(kUp).Normalized();
    if (!m_trail)
    {
        m_trail = std::make_unique<CJ8IllusionTrail>();
        m_trail->SetWidth(m_side * kTrailHalfWidth);
        m_trail->AddPoint(m_flightPosition);
    }
}

void CJ8ThrowWeapon::SkipPoint()
{
    // The weapon stays where it is and starts its next leg from there. The path is empty once it
    // returns, so then this does nothing.
    if (m_flight == Flight::Path && !m_path.empty())
        m_state = State::Arrived;
}

void CJ8ThrowWeapon::Rest()
{
    m_path.clear();
    m_state = State::Idle;
    m_flight = Flight::Arc;
}

void CJ8ThrowWeapon::Tick(const Matrix44* character, const Matrix44* joint)
{
    if (m_flight == Flight::Arc)
    {
        m_carriedMatrix = joint ? m_matrix * *joint : m_matrix;
        m_flightMatrix = character ? m_carriedMatrix * *character : m_carriedMatrix;
        if (m_state == State::Idle)
            ShrinkTrail();
        else
            StepArc();
    }
    else if (m_state == State::Arrived)
    {
        BeginNextLeg();
    }
    else
    {
        // StepPath reads the thrower's position from this matrix and then turns it, so it must be
        // set anew before each step.
        m_flightMatrix = character ? *character : m_matrix;
        if (m_state != State::Idle)
            StepPath();
    }
}

void CJ8ThrowWeapon::RenderTrail() const
{
    if (m_trail)
        m_trail->Render();
}

void CJ8ThrowWeapon::StepArc()
{
    m_flightTime += g_fFrameTime;
    const float step = m_speed * g_fFrameTime;
    const Vector3 toTarget = m_path.front() - m_flightPosition;
    float remaining = toTarget.Magnitude();
    if (remaining > step)
    {
        m_flightPosition += toTarget.Normalized() * step;
        remaining -= step;
    }
    else if (!m_firstStep)  // even the shortest throw is seen for one frame
    {
        // Leaves the flight matrix as Tick set it, so the weapon is on its joint again in this
        // same frame.
        m_path.clear();
        m_state = State::Idle;
        m_trail->RemoveFront();
        m_trail->RemoveFront();
        return;
    }
    m_firstStep = false;

    // 0 at both ends and 1 halfway: a throw of 16 swings out by 16 / 8 = 2 in the middle.
    // m_flightPosition itself keeps to the straight line.
    const float bulge = m_totalDistance > 0 ? std::sin(kPi * remaining / m_totalDistance) : 0;
    m_flightMatrix = Matrix44::RotationY(kArcSpin * m_flightTime);
    m_flightMatrix.SetPos(m_flightPosition - m_side * (bulge * m_totalDistance * kArcBulge));
    m_trail->AddPoint(m_flightMatrix.GetPos());
}

void CJ8ThrowWeapon::ShrinkTrail()
{
    if (!m_trail)
        return;
    m_trail->RemoveFront();
    if (m_trail->Vertices().empty())
        m_trail.reset();
}

void CJ8ThrowWeapon::StepPath()
{
    m_flightTime += g_fFrameTime;
    const float step = m_speed * g_fFrameTime;
    const Vector3 thrower = m_flightMatrix.GetPos();

    Vector3 heading;
    if (m_state == State::Returning)
    {
        heading = thrower - m_flightPosition;
        MoveToThrower(thrower, step);
    }
    else
    {
        heading = m_path.front() - thrower;
        MoveToPoint(step);
    }

    // This also swings the matrix's position around the origin, so SetPos must come after it.
    m_flightMatrix *=
        Matrix44::Rotation(TurnUpTowards(heading.Normalized()) * Quaternion::RotationAxis(kUp, SpinAngle()));
    m_flightMatrix.SetPos(m_flightPosition + kUp * (m_state == State::Returning ? kCatchHeight : 0));
}

void CJ8ThrowWeapon::MoveToPoint(float step)
{
    const Vector3 toPoint = m_path.front() - m_flightPosition;
    const bool reached = step > toPoint.Magnitude();
    // At a further point the weapon waits until the leg's time is up.
    if (GetElapsedTime() >= m_legEnd || (reached && m_state == State::ToFirstPoint))
    {
        m_flightPosition = m_path.front();
        m_state = State::Arrived;
    }
    else if (!reached)
    {
        m_flightPosition += toPoint.Normalized() * step;
    }
}

void CJ8ThrowWeapon::MoveToThrower(const Vector3& thrower, float step)
{
    const Vector3 toThrower = thrower - m_flightPosition;
    const float distance = toThrower.Magnitude();
    // With a step of 0.5, a distance between 1 and 2 counts as caught. The band is two steps wide,
    // so the weapon's own step cannot carry it across unnoticed.
    if (distance <= step || std::abs(distance - kCatchDistance) < step)
    {
        m_flightPosition = thrower;
        m_state = State::Idle;
    }
    else
    {
        m_flightPosition += toThrower.Normalized() * step;
    }
}

void CJ8ThrowWeapon::BeginNextLeg()
{
    m_flightTime += g_fFrameTime;
    // Arrived is only set while a point is left, so there is one to erase.
    m_path.erase(m_path.begin());
    if (m_path.empty())
    {
        m_speed = std::max(m_initialSpeed, kSlowestReturn);
        m_state = State::Returning;
        return;
    }

    const float distance = m_path.front().Distance(m_flightPosition);
    m_speed = distance > 0 && m_legTime > 0 ? distance / m_legTime : kDefaultLegSpeed;
    m_legEnd = GetElapsedTime() + m_legTime;
    m_state = State::ToNextPoint;
}

float CJ8ThrowWeapon::SpinAngle() const
{
    // Three turns a second, counted from the throw through all legs and reversed on the way back.
    // Kinds in neither group do not spin.
    const float angle = m_flightTime * (m_state == State::Returning ? -kPathSpin : kPathSpin);
    if (std::count(std::begin(kForwardSpinKinds), std::end(kForwardSpinKinds), m_spinKind) > 0)
        return angle;
    return m_spinKind == kBackwardSpinKind ? -angle : 0;
}
