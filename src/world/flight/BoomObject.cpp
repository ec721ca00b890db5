/*
 * Moves a firework through waiting, flight and end by the time spent in each phase. Launch places
 * it and starts the wait; Update must then run each frame to change phases and move it. The flight
 * is worked out from the launch point and the elapsed time, so the frame rate does not alter the
 * arc.
 */
#include "world/flight/BoomObject.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXBundle.h"
#include "world/flight/ShotEffects.h"

namespace
{
constexpr int32_t kFireworkItem = 92001033;
constexpr int32_t kEffectTrail = 310015;
constexpr int32_t kSoundTakeOff = 79;
constexpr int32_t kSoundBurst = 80;

constexpr float kWaitTime = 1.4f;
constexpr float kFlightTime = 1.5f;
constexpr float kSpeed = 5.2f;
constexpr float kClimb = 2.7f;  // for each unit of the level direction
constexpr float kGravity = 9.9f;
constexpr float kScale = 0.9f;

// Degrees from upright. In flight the nose follows the arc.
constexpr float kWaitingTilt = 23;
constexpr float kLevelTilt = 115;
constexpr float kTiltPerClimb = 100;

// 1.6 to 2.3.
float RandomLead()
{
    return static_cast<float>(Random::Below(8)) / 10 + 1.6f;
}
}  // namespace

void CBoomObject::Launch(const Vector3& start, const Vector3& direction)
{
    m_launchPoint = start;
    m_direction = {direction.x, kClimb, direction.z};
    // Comes before the item lookup, so a firework without its item still runs through its phases
    // and ends.
    BeginPhase(Phase::Waiting);

    const ItemTableRow* item = ItemTable::Find(kFireworkItem);
    if (!item)
        return;
    LoadFromFile(item->groundModel);

    // Each axis draws its own lead, so the spot can lie slightly off the line of the direction.
    m_launchPoint.x += direction.x * RandomLead();
    m_launchPoint.z += direction.z * RandomLead();
    ScaleSet(kScale, kScale, kScale);
    Place(m_launchPoint, kWaitingTilt);
    m_effect = StartEffect(kEffectTrail, m_launchPoint, m_direction);
}

void CBoomObject::Update()
{
    Tick();

    const float seconds = GetElapsedTime() - m_phaseStart;
    // Tested before the phase, so a wait that one long frame carries past 1.5 seconds ends without
    // a flight.
    if (seconds >= kFlightTime)
    {
        BeginPhase(Phase::Ended);
        g_pMsgMgr->PlaySound(kSoundBurst, &m_launchPoint);
    }
    else if (m_phase == Phase::Flying)
    {
        Fly(seconds);
    }
    else if (seconds >= kWaitTime)
    {
        BeginPhase(Phase::Flying);
        g_pMsgMgr->PlaySound(kSoundTakeOff, &m_launchPoint);
    }
}

void CBoomObject::BeginPhase(Phase phase)
{
    m_phase = phase;
    m_phaseStart = GetElapsedTime();
}

void CBoomObject::Fly(float seconds)
{
    Vector3 position = m_launchPoint + m_direction * (kSpeed * seconds);
    // With a unit level direction, 1.5 seconds carry it 7.8 units ahead and 21.06 - 11.14 = 9.92
    // up, just past the top of the arc.
    position.y -= kGravity * seconds * seconds / 2;
    // GetPos still gives the last frame's position, so the difference is this frame's movement. A
    // level step tilts by 115 degrees and a straight climb by 15.
    Place(position, kLevelTilt - kTiltPerClimb * (position - GetPos()).Normalized().y);

    if (CJ8FXBundle* effect = m_effect.Get())
    {
        effect->SetPosition(position);
        effect->SetDirection(m_direction);
    }
}

void CBoomObject::Place(const Vector3& position, float tiltDegrees)
{
    // The axis is level and at right angles to the direction, so the tilt stays in the plane of
    // flight.
    RotSet(Quaternion::RotationAxis({m_direction.z, 0, -m_direction.x}, ToRadians(tiltDegrees)));
    PosSet(position);
    ReCalcMatrix();
}
