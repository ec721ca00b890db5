/*
 * Flies a missile at one character, straight at its middle or on a shallow arc to a joint, and
 * then sticks it there or lets it fall. One of the two launch methods must succeed first, as it
 * sets the speed, the joint and the distance; Update then does the work of the current state once
 * per call. On the arc, m_position moves along the straight line beneath it, and ShowAt puts the
 * model and the effect at the raised position. The target is looked up by id each time, so its
 * loss only changes the state.
 */
#include "world/flight/TargetMissile.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "data/rows/EffectRows.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/Device.h"
#include "engine/fx/J8FXBundle.h"
#include "platform/gfx/Device.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"

#include <algorithm>

namespace
{
constexpr uint8_t kStraightMode = 1;
constexpr int kPetJoint = 3;
// The top of the arc, as a share of the distance.
constexpr float kArcRise = 0.1f;

constexpr Color kTrailColour = 0xFF646464;
constexpr size_t kMaxTrailPoints = 3;

Matrix44 WithoutTranslation(Matrix44 matrix)
{
    matrix.SetPos({});
    return matrix;
}

// Models point along -z.
Quaternion RotationToFlight(const Vector3& orientation)
{
    // Cutting to four decimals turns the tiny axis of a flight almost along -z into an exact zero,
    // which gives no rotation: an x of 0.00005 is dropped.
    const auto toFourDecimals = [](float value) { return std::trunc(value * 10000) / 10000; };
    const Vector3 exact = Vector3{0, 0, -1}.Cross(orientation);
    const Vector3 axis{toFourDecimals(exact.x), toFourDecimals(exact.y), toFourDecimals(exact.z)};
    if (axis == Vector3{})
        return {};
    // The dot product of -z and the flight is -orientation.z. A flight along +x gives the axis (0,
    // -1, 0) and acos(0), a quarter turn. The clamp keeps a rounding error beyond 1 from making
    // the angle NaN.
    return Quaternion::RotationAxis(axis, std::acos(std::clamp(-orientation.z, -1.0f, 1.0f)));
}
}  // namespace

CTargetMissile::CTargetMissile(const MissileShot& shot)
    : CMissile(shot.sourceSid), m_targetSid(shot.targetSid), m_homing(shot.homing),
      m_hitNumber(shot.hitNumber)
{
    m_position = m_shownPosition = m_targetPoint = shot.start;
}

CTargetMissile::~CTargetMissile()
{
    m_effect.Stop();
}

bool CTargetMissile::LaunchFromTable(const MissileTableRow& row)
{
    const CLifeEntity* target = FindCombatant(m_targetSid);
    if (!target)
        return false;

    m_isWeapon = true;
    m_straight = row.mode == kStraightMode;
    m_speed = row.speed;
    m_lifetime = row.lifetime;
    m_effects = {row.launchEffect, row.flightEffect, row.hitEffect};
    // Drawn once, so the missile keeps to this joint in flight and while it is stuck.
    m_joint = Random::Below(static_cast<int>(target->Model().GetJointMatrices().size()));

    if (!row.modelFile.empty())
    {
        m_model = std::make_unique<CJ8ShapePart>();
        m_model->LoadFromFile(row.modelFile);
        PlaceModel(m_position, m_model->GetRot());
    }
    Aim(*target);
    return true;
}

bool CTargetMissile::Launch(float speed, const MissileEffects& effects, bool aimsAtPetJoint)
{
    const CLifeEntity* target = FindCombatant(m_targetSid);
    if (!target)
        return false;

    m_speed = speed;
    m_effects = effects;
    m_joint = aimsAtPetJoint ? kPetJoint : 0;
    Aim(*target);
    return true;
}

// Needs m_joint to be set. The distance measured here stays fixed for the whole flight and scales
// the arc.
void CTargetMissile::Aim(const CLifeEntity& target)
{
    RefreshTarget(target);
    m_totalDistance = m_position.Distance(m_targetPoint);
    m_orientation = m_direction;
}

void CTargetMissile::RefreshTarget(const CLifeEntity& target)
{
    // If the model lacks the joint, the last target point and direction stay in force.
    if (const std::optional<Matrix44> joint = GetJointInWorld(target))
    {
        m_targetPoint = joint->GetPos();
        m_direction = (m_targetPoint - m_position).Normalized();
    }
}

std::optional<Matrix44> CTargetMissile::GetJointInWorld(const CLifeEntity& target) const
{
    const Matrix44* joint = target.Model().GetJointMatrix(m_joint);
    // The joint is relative to the model, so the model's matrix takes it into the world.
    return joint ? std::optional(*joint * target.Model().GetMatrix()) : std::nullopt;
}

void CTargetMissile::Update()
{
    switch (m_state)
    {
    case State::Launched: TakeOff(); break;
    case State::Flying: m_straight ? FlyStraight() : FlyOnArc(); break;
    case State::Hit: StayStuck(); break;
    case State::Falling: Fall(); break;
    case State::Finished: break;
    }

    if (!m_model)
        return;
    m_model->Tick();
    if (!m_model->Meshes().empty())
        m_trail.push_back({m_model->GetPos(), kTrailColour});
}

// The first update only starts the effects; the missile begins to move in the next. The launch
// effect is not kept, so it plays out by itself.
void CTargetMissile::TakeOff()
{
    m_state = State::Flying;
    if (ShowsEffectsOf(m_sourceSid))
    {
        StartEffect(m_effects.launch, m_position, m_direction);
        m_effect = StartEffect(m_effects.flight, m_position, m_direction);
    }
}

void CTargetMissile::FlyStraight()
{
    const CLifeEntity* target = FindCombatant(m_targetSid);
    if (!target)
    {
        m_state = State::Falling;
        return;
    }

    const float step = m_speed * g_fFrameTime;
    m_targetPoint = target->GetMidPos();
    m_direction = (m_targetPoint - m_position).Normalized();
    if (m_position.Distance(m_targetPoint) > step)
    {
        m_shownPosition = m_position += m_direction * step;
        SteerEffect(m_effect, m_position, m_direction);
        return;
    }

    // This must come before the hit effect, which takes over m_effect: StickToTarget fades
    // whatever that holds, and should find the flight's effect there.
    StickToTarget(*target);
    ShowHitEffect(m_effects.hit, m_direction);
    g_pLifeEntityMgr->ReactToHit(m_sourceSid, m_targetSid);
    SendHitSync(m_sourceSid, m_hitNumber);
}

// A missile that does not home keeps the point it was launched at and finishes there without a
// hit. One that homes follows the joint, and starts to fall in the same update in which its target
// is gone.
void CTargetMissile::FlyOnArc()
{
    CLifeEntity* target = m_homing ? FindCombatant(m_targetSid) : nullptr;
    if (target)
        RefreshTarget(*target);
    else if (m_homing)
        m_state = State::Falling;

    if (m_state == State::Falling || m_speed * g_fFrameTime <= m_position.Distance(m_targetPoint))
    {
        Advance();
        return;
    }

    m_position = m_targetPoint;
    ShowAt(m_position);
    if (target)
        HitOnArc(*target);
    else
        m_state = State::Finished;
}

void CTargetMissile::Advance()
{
    const float step = m_speed * g_fFrameTime;
    const float left = m_position.Distance(m_targetPoint) - step;
    // The height is half a sine wave over the distance left. With a total of 10, it is 0 at both
    // ends, and with 5 left it is sin(pi / 2) * 10 * 0.1 = 1. A total of 0 would divide by zero.
    const float rise = m_totalDistance > 0 ? std::sin(kPi * left / m_totalDistance) : 0;

    m_position += m_direction * step;
    ShowAt(m_position + Vector3{0, rise * m_totalDistance * kArcRise, 0});
}

void CTargetMissile::Fall()
{
    // Launch sets no lifetime, so its missiles end here at once; those from the table fly on for
    // the time in their row.
    if (m_lifetime <= 0)
    {
        m_state = State::Finished;
        return;
    }
    Advance();
    m_lifetime -= g_fFrameTime;
}

void CTargetMissile::ShowAt(const Vector3& position)
{
    // Taken from the last shown position, before that is overwritten, so the model tilts with the
    // arc. After hardly any movement there is no usable difference, and the straight direction
    // serves instead.
    m_orientation =
        position.IsNear(m_shownPosition) ? m_direction : (position - m_shownPosition).Normalized();
    m_shownPosition = position;

    const Quaternion rotation = RotationToFlight(m_orientation);
    if (m_model)
        PlaceModel(position, rotation);
    if (CJ8FXBundle* effect = m_effect.Get())
    {
        effect->SetPosition(position);
        effect->SetDirection(m_orientation);
        effect->SetRotation(Matrix44::Rotation(rotation));
    }
}

void CTargetMissile::HitOnArc(CLifeEntity& target)
{
    // Only a weapon makes the target react, so other missiles are never blocked.
    const bool blocked = m_isWeapon && !g_pLifeEntityMgr->ReactToHit(m_sourceSid, m_targetSid);
    StickToTarget(target);
    if (ShowsEffectsOf(m_sourceSid))
        ShowHitEffect(blocked ? kEffectBlockedHit : m_effects.hit, m_orientation);

    if (m_isWeapon)
    {
        target.ClearHitResult(m_sourceSid);
        SendHitSync(m_sourceSid, m_hitNumber);
    }
}

void CTargetMissile::StickToTarget(const CLifeEntity& target)
{
    m_state = State::Hit;
    FadeEffect(m_effect);

    const std::optional<Matrix44> joint = GetJointInWorld(target);
    // The model's rotation with the joint's taken out. StayStuck multiplies it by the joint's
    // current rotation, so a joint that has not turned gives back the rotation at impact.
    if (m_model && joint)
        m_stickRotation = Matrix44::Rotation(m_model->GetRot()) * WithoutTranslation(*joint).Inverse();
}

void CTargetMissile::ShowHitEffect(int32_t number, const Vector3& direction)
{
    // If no new effect starts, m_effect keeps the fading one of the flight.
    if (const FXRef effect = StartEffect(number, m_position, direction))
        m_effect = effect;
}

void CTargetMissile::StayStuck()
{
    // Both must be over. With 2 seconds of lifetime and an effect of 3, Render stops drawing the
    // model after 2, when the lifetime falls below zero, and the missile finishes after 3.
    if (!m_effect && m_lifetime <= 0)
    {
        m_state = State::Finished;
        return;
    }

    m_lifetime -= g_fFrameTime;
    const CLifeEntity* target = m_homing && m_model ? FindCombatant(m_targetSid) : nullptr;
    if (!target)
        return;

    // A death ends it at once, whatever lifetime or effect is left.
    if (target->IsDead())
    {
        m_state = State::Finished;
    }
    else if (const std::optional<Matrix44> joint = GetJointInWorld(*target))
    {
        const Matrix44 rotation = m_stickRotation * WithoutTranslation(*joint);
        PlaceModel(joint->GetPos(), Quaternion::FromMatrix(rotation).Normalized());
    }
}

void CTargetMissile::PlaceModel(const Vector3& position, const Quaternion& rotation)
{
    m_model->PosSet(position);
    m_model->RotSet(rotation);
    m_model->ReCalcMatrix();
}

void CTargetMissile::Render()
{
    if (!m_model)
        return;

    if (!m_trail.empty())
        DrawTrail();
    if (m_state != State::Hit || m_lifetime >= 0)
        m_model->Render();
}

void CTargetMissile::DrawTrail()
{
    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetFog(false);
    device.SetBlending(false);
    device.SetLighting(false);
    device.SetModulatedTexture(nullptr);
    // The trail's points are the model's positions in the world and need no further transform.
    device.SetWorld(Matrix44::Identity());
    device.Draw(gfx::Primitive::LineStrip, m_trail);

    // With one update per frame the line is drawn with one to four points, then starts afresh.
    if (m_trail.size() > kMaxTrailPoints)
        m_trail.clear();
}
