/*
 * Throws the striker's weapon at one or more targets and shows a hit when the weapon's state tells
 * that one has been reached. Launch records the mount and the targets, in step with the points of
 * the throw. Check, before the body's tick, gives up a flight whose weapon is gone or changed;
 * Tick, after it, acts when the state differs from the last one.
 */
#include "world/flight/PlugStrike.h"

#include "engine/character/J8CPlug.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/flight/ShotEffects.h"

CJ8ThrowWeapon* PlugStrike::FindWeapon() const
{
    const CJ8CPlug* plug = m_striker.Model().GetPlug(body_plug::kWeapon);
    return plug ? m_striker.Model().GetThrowWeapon(plug->GetMountIndex()) : nullptr;
}

CJ8ThrowWeapon* PlugStrike::Flying() const
{
    return m_striker.Model().GetThrowWeapon(m_mountIndex);
}

CLifeEntity* PlugStrike::FirstTarget() const
{
    return m_targets.empty() ? nullptr : FindCombatant(m_targets.front());
}

std::optional<Vector3> PlugStrike::GetAim() const
{
    const CJ8ThrowWeapon* weapon = Flying();
    if (!weapon)
        return std::nullopt;
    const CLifeEntity* target = FirstTarget();
    return target ? target->GetPosition() : weapon->GetFlightPosition();
}

void PlugStrike::Start(const CLifeEntity& target, float interval, std::optional<uint8_t> hitNumber)
{
    const uint16_t sid = static_cast<uint16_t>(target.GetSID());
    Launch({&sid, 1}, interval, 0, Flight::Arc, hitNumber);
}

bool PlugStrike::StartMulti(std::span<const uint16_t> targetSids, float secondsToFirst, float secondsToNext,
                            std::optional<uint8_t> hitNumber)
{
    return Launch(targetSids, secondsToFirst, secondsToNext, Flight::Path, hitNumber);
}

bool PlugStrike::Launch(std::span<const uint16_t> targetSids, float value, float secondsToNext, Flight flight,
                        std::optional<uint8_t> hitNumber)
{
    CJ8ThrowWeapon* weapon = FindWeapon();
    // An arc may be replaced in mid-flight, a path may not. The test comes before Reset, so a
    // refusal leaves the flight as it is.
    if (!weapon || (Flying() && Flying()->GetFlight() == Flight::Path))
        return false;

    Reset();
    std::vector<Vector3> points;
    for (const int sid : targetSids)
    {
        if (const CLifeEntity* target = FindCombatant(sid))
        {
            m_targets.push_back(sid);
            points.push_back(target->GetMidPos());
        }
    }
    if (points.empty())
        return false;

    // Reset does not clear the number, so one not yet reported outlasts a new throw that brings
    // none.
    if (hitNumber)
        m_hitNumber = hitNumber;
    m_mountIndex = m_striker.Model().GetPlug(body_plug::kWeapon)->GetMountIndex();
    weapon->Throw(points, value, secondsToNext, flight, static_cast<int>(m_striker.m_attackKind));
    return true;
}

void PlugStrike::Check()
{
    if (m_mountIndex == kNoMount)
        return;

    CJ8ThrowWeapon* weapon = Flying();
    // FindWeapon goes by the weapon worn now, Flying by the mount of the throw; if they differ,
    // the weapon was changed in flight.
    if (!weapon || weapon != FindWeapon())
        CatchWeapon();
    else if (weapon->GetFlight() == Flight::Path && weapon->GetState() == State::ToFirstPoint &&
             !FirstTarget())
        weapon->SkipPoint();
}

void PlugStrike::Tick()
{
    const CJ8ThrowWeapon* weapon = Flying();
    // The new state is stored as it is compared, so each change acts once. Launch leaves
    // m_lastState empty, so the first Tick counts as a change.
    if (!weapon || weapon->GetState() == std::exchange(m_lastState, weapon->GetState()))
        return;

    const State state = weapon->GetState();
    if (state == State::Returning || state == State::ToNextPoint)
    {
        HitFirstTarget();
    }
    else if (state == State::Idle && weapon->GetFlight() == Flight::Arc)
    {
        HitFirstTarget();
        Reset();
    }
    else if (state == State::Idle)
    {
        EndPose(m_striker);
        CatchWeapon();
    }
}

void PlugStrike::HitFirstTarget()
{
    if (CLifeEntity* target = FirstTarget())
    {
        const int strikerSid = m_striker.GetSID();
        const bool reacted = g_pLifeEntityMgr->ReactToHit(strikerSid, target->GetSID());
        StartEffect(reacted ? target->GetHitEffectColumn(0) : kEffectBlockedHit, target->GetMidPos(),
                    target->GetDirection());
        SendHitSync(strikerSid, std::exchange(m_hitNumber, std::nullopt));
        target->ClearHitResult(strikerSid);
    }
    // The last target stays, so an arc that has hit it at Returning can hit it again at Idle. Of
    // targets 5 and 8, the first hit leaves 8, and the second leaves 8 too.
    if (m_targets.size() > 1)
        m_targets.erase(m_targets.begin());
}

void PlugStrike::CatchWeapon()
{
    // Before Reset, which forgets the mount that Flying needs to find the weapon.
    if (CJ8ThrowWeapon* weapon = Flying())
        weapon->Rest();
    m_striker.StopWeaponFX(WeaponFXSlot::Flight);
    Reset();
}

void PlugStrike::Reset()
{
    m_mountIndex = kNoMount;
    m_targets.clear();
    m_lastState.reset();
}
