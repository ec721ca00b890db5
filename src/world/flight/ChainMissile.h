#pragma once

#include "base/TimePoint.h"
#include "engine/fx/FXRef.h"
#include "world/flight/Missile.h"
#include "world/flight/MissileMgr.h"

#include <deque>

class CLifeEntity;

// An effect that hops from one target to the next, each leg in a set time.
class CChainMissile : public CMissile
{
public:
    explicit CChainMissile(const ChainShot& shot) : CMissile(shot.sourceSid), m_shot(shot) {}
    ~CChainMissile() override { m_effect.Stop(); }

    // False when the source or all of the targets are missing.
    bool LaunchChain();

    void Update() override;
    bool IsFinished() const override { return m_state == State::Finished; }
    std::optional<Vector3> GetChainAim() const override;

private:
    enum class State
    {
        Launched,
        FirstLeg,
        Turning,  // done with the first of the targets
        LaterLeg,
        Finished,
    };

    struct Target
    {
        int sid;
        Vector3 point;
    };

    Vector3 ToTarget() const { return m_targets.front().point - m_position; }
    void TakeOff();
    void Fly();
    void HitChainTarget(CLifeEntity& target);
    void TurnToNextTarget();

    ChainShot m_shot;
    State m_state = State::Launched;
    std::deque<Target> m_targets;
    float m_speed = 0;
    TimePoint m_legEnd;
    FXRef m_effect;
};
