#pragma once

#include "engine/fx/FXRef.h"
#include "platform/gfx/Vertex.h"
#include "world/flight/Missile.h"
#include "world/flight/MissileMgr.h"

class CJ8ShapePart;
class CLifeEntity;
struct MissileTableRow;

// A missile at one target: it flies on a shallow arc to one of its joints, and may stay stuck there.
class CTargetMissile : public CMissile
{
public:
    explicit CTargetMissile(const MissileShot& shot);
    ~CTargetMissile() override;

    // Both are false when the target is not there.
    bool LaunchFromTable(const MissileTableRow& row);
    bool Launch(float speed, const MissileEffects& effects, bool aimsAtPetJoint);

    void Update() override;
    void Render() override;
    bool IsFinished() const override { return m_state == State::Finished; }

private:
    enum class State
    {
        Launched,
        Flying,
        Hit,      // its effect plays, or it sticks
        Falling,  // it has lost its target
        Finished,
    };

    void Aim(const CLifeEntity& target);
    void RefreshTarget(const CLifeEntity& target);
    std::optional<Matrix44> GetJointInWorld(const CLifeEntity& target) const;

    void TakeOff();
    void FlyStraight();
    void FlyOnArc();
    void Advance();
    void Fall();
    void ShowAt(const Vector3& position);

    void HitOnArc(CLifeEntity& target);
    void StickToTarget(const CLifeEntity& target);
    void ShowHitEffect(int32_t number, const Vector3& direction);
    void StayStuck();

    void PlaceModel(const Vector3& position, const Quaternion& rotation);
    void DrawTrail();

    State m_state = State::Launched;
    int m_targetSid;
    bool m_homing;
    uint8_t m_hitNumber;
    bool m_straight = false;  // at the target's middle, and only its effects move
    bool m_isWeapon = false;  // the target reacts, and the local player's hit is reported
    float m_speed = 0;
    float m_lifetime = 0;  // seconds left after the hit, or of the fall

    int m_joint = 0;
    Vector3 m_targetPoint;
    Vector3 m_direction;  // to the target point
    float m_totalDistance = 0;
    Vector3 m_shownPosition;   // on the arc
    Vector3 m_orientation;     // along the arc
    Matrix44 m_stickRotation;  // of the model, relative to the joint

    MissileEffects m_effects;
    FXRef m_effect;  // of the flight, and then of the hit
    std::unique_ptr<CJ8ShapePart> m_model;
    std::vector<gfx::ColorVertex> m_trail;
};
