/*
 * Flies an effect along a chain of targets, one state at a time. LaunchChain must succeed before
 * the first Update, because the flight reads the front of the target list. Each leg ends in
 * Turning, which removes that front target and either starts the next leg or finishes. Hitting,
 * turning and flying on take separate updates.
 */
#include "world/flight/ChainMissile.h"

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "engine/character/Slots.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"

#include <utility>

namespace
{
// A target this close to the origin is shot at from the source's middle instead.
constexpr float kPointBlank = 1.5f;
constexpr float kFallbackSpeed = 30;
constexpr int32_t kFlightEffectRow = 2;

int32_t FlightEffectOf(int sourceSid)
{
    const CHumanEntity* source = g_pLifeEntityMgr->FindHuman(sourceSid);
    const FxLinkRow* row = g_pTableMgr->fxLinks.Find(kFlightEffectRow);
    const int column = source ? source->GetWeaponFXCode() : -1;
    // Gives 0 when the source is no known human or the row has no effect for its weapon code.
    return row && HasIndex(row->effects, column) ? row->effects[column] : 0;
}
}  // namespace

bool CChainMissile::LaunchChain()
{
    for (const int sid : m_shot.targetSids)
    {
        // Targets that are missing now are left out of the chain for good.
        if (const CLifeEntity* target = FindCombatant(sid))
            m_targets.push_back({sid, target->GetMidPos()});
    }
    const CLifeEntity* source = g_pLifeEntityMgr->Find(m_sourceSid);
    if (!source || m_targets.empty())
        return false;

    m_position = m_shot.origin;
    if (ToTarget().Magnitude() <= kPointBlank)
        m_position = source->GetMidPos();

    // 12 units in 0.5 seconds give a speed of 24. Without a leg time the speed is 0, but the leg's
    // end is already reached, so the first Fly hits at once.
    m_speed = m_shot.firstLegTime > 0 ? ToTarget().Magnitude() / m_shot.firstLegTime : 0;
    m_legEnd = GetElapsedTime() + m_shot.firstLegTime;
    return true;
}

void CChainMissile::Update()
{
    switch (m_state)
    {
    case State::Launched: TakeOff(); break;
    case State::FirstLeg:
    case State::LaterLeg: Fly(); break;
    case State::Turning: TurnToNextTarget(); break;
    case State::Finished: break;
    }
}

std::optional<Vector3> CChainMissile::GetChainAim() const
{
    return m_targets.empty() ? std::nullopt : std::optional(m_targets.front().point);
}

void CChainMissile::TakeOff()
{
    m_state = State::FirstLeg;
    if (ShowsEffectsOf(m_sourceSid))
        m_effect = StartEffect(FlightEffectOf(m_sourceSid), m_position, ToTarget().Normalized());
}

void CChainMissile::Fly()
{
    CLifeEntity* target = FindCombatant(m_targets.front().sid);
    if (!target)
    {
        // A target that has vanished is skipped without a hit, and the hit number stays for the
        // next one struck.
        m_state = State::Turning;
        return;
    }

    // The aim follows a moving target while the speed stays as set, so the clock below ends a leg
    // that distance alone might not.
    m_targets.front().point = target->GetMidPos();
    const Vector3 direction = ToTarget().Normalized();
    const float step = m_speed * g_fFrameTime;
    const bool inReach = step > ToTarget().Magnitude();

    // Only the first leg may end early; a later one waits at its target.
    if (GetElapsedTime() >= m_legEnd || (inReach && m_state == State::FirstLeg))
        HitChainTarget(*target);
    else if (!inReach)
        m_position += direction * step;
    SteerEffect(m_effect, m_position, direction);
}

void CChainMissile::HitChainTarget(CLifeEntity& target)
{
    // Time may run out while the effect is still on its way, so it jumps to the target.
    m_position = m_targets.front().point;
    m_state = State::Turning;
    // The exchange empties the hit number, so only the first hit of the chain passes it on.
    SendHitSync(m_sourceSid, std::exchange(m_shot.hitNumber, std::nullopt));

    const bool reacted = g_pLifeEntityMgr->ReactToHit(m_sourceSid, target.GetSID());
    StartEffect(reacted ? target.GetHitEffectColumn(0) : kEffectBlockedHit, m_position,
                target.GetDirection());
    target.ClearHitResult(m_sourceSid);
}

void CChainMissile::TurnToNextTarget()
{
    m_targets.pop_front();
    if (m_targets.empty())
    {
        m_state = State::Finished;
        if (CLifeEntity* source = g_pLifeEntityMgr->Find(m_sourceSid))
            EndPose(*source);
        return;
    }

    const float distance = ToTarget().Magnitude();
    // The fallback avoids a division by zero and a speed of 0 when the next target lies at the
    // same point.
    m_speed = distance > 0 && m_shot.legTime > 0 ? distance / m_shot.legTime : kFallbackSpeed;
    m_legEnd = GetElapsedTime() + m_shot.legTime;
    m_state = State::LaterLeg;
}
