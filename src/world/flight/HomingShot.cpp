/*
 * Flies an effect towards the target's present middle, so the shot turns as the target moves. Each
 * Update takes a step for the time since the last; the one that reaches the target shows the hit,
 * has the target react, reports it and returns false. After that Update must not be called again,
 * or the hit could repeat.
 */
#include "world/flight/HomingShot.h"

#include "base/Clock.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/sound/J8SoundMgr.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"

#include <utility>

namespace
{
constexpr int kSoundHit = 4404;
}

CHomingShot::CHomingShot(int attackerSid, const Vector3& start, int targetSid,
                         std::optional<uint8_t> hitNumber, int32_t flightEffect, int32_t hitEffect,
                         float speed)
    : m_attackerSid(attackerSid), m_targetSid(targetSid), m_hitNumber(hitNumber), m_hitEffect(hitEffect),
      m_speed(speed), m_lastTime(GetElapsedTime()), m_position(start)
{
    if (const CLifeEntity* target = FindCombatant(targetSid))
        m_effect = StartEffect(flightEffect, start, (target->GetMidPos() - start).Normalized());
    // Without a target or an effect this stays false, and the first Update ends the shot.
    m_launched = m_effect.Get() != nullptr;
}

bool CHomingShot::Update()
{
    const CLifeEntity* target = FindCombatant(m_targetSid);
    if (!target || !m_launched)
        return false;

    const TimePoint now = GetElapsedTime();
    const float step = m_speed * (now - std::exchange(m_lastTime, now));
    const Vector3 aim = target->GetMidPos();
    const Vector3 direction = (aim - m_position).Normalized();
    // With a speed of 20 and 0.05 elapsed the step is 1, so a target within 1 is hit and not
    // overshot.
    if (step < m_position.Distance(aim))
    {
        m_position += direction * step;
        if (CJ8FXBundle* effect = m_effect.Get())
            effect->SetPosition(m_position);
        return true;
    }

    StartEffect(m_hitEffect, aim, direction);
    g_pLifeEntityMgr->ReactToHit(m_attackerSid, m_targetSid);
    SendHitSync(m_attackerSid, m_hitNumber);
    // The player hears its own hits from any distance.
    if (g_pSoundMgr)
        g_pSoundMgr->PlaySoundByID(kSoundHit, IsMyPlayerSid(m_attackerSid) ? nullptr : &aim);
    return false;
}
