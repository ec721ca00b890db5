/*
 * Flies one skill projectile at its target and plays out the hit on arrival. The constructor
 * decides whether it flies at all, and Tick then moves it until Update says the flight is over.
 * Skill, caster and target are looked up by id every time, so the flight just ends, without a hit,
 * when one of them is gone.
 */
#include "world/flight/SkillEntity.h"

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"

namespace
{
constexpr uint8_t kNoProjectile = 0;
constexpr uint8_t kLastFlyingKind = 2;
constexpr int kStruckBySkill = 3;
constexpr Vector3 kEndEffectLift{0, 0.5f, 0};
}  // namespace

CSkillEntity::CSkillEntity(const CLifeEntity& caster, const SkillShot& shot)
    : m_caster(&caster), m_casterSid(caster.GetSID()), m_targetSid(shot.targetSid), m_skillId(shot.skillId),
      m_position(shot.start)
{
    const SkillTableRow* skill = SkillTable::Find(m_skillId);
    if (!skill || skill->projectileKind == kNoProjectile)
        return;

    // Kept from here on, even if the effect then fails to start; a skill that does not fly leaves
    // it empty.
    m_hitNumber = shot.hitNumber;
    if (shot.flightEffect != 0 && ShowsEffectsOf(m_casterSid))
    {
        m_effect = StartEffect(shot.flightEffect, shot.start, (shot.aim - shot.start).Normalized());
        if (!m_effect)
            return;
    }
    m_active = true;
}

void CSkillEntity::Tick()
{
    m_active = m_active && Update();
}

void CSkillEntity::Report() const
{
    SendHitSync(m_casterSid, m_hitNumber);
}

bool CSkillEntity::Update()
{
    const SkillTableRow* skill = SkillTable::Find(m_skillId);
    const CLifeEntity* caster = g_pLifeEntityMgr->Find(m_casterSid);
    CLifeEntity* target = FindCombatant(m_targetSid);
    if (!skill || skill->projectileKind > kLastFlyingKind || !caster || !target)
        return false;

    const float step = skill->flightSpeed * g_fFrameTime;
    const Vector3 aim = target->GetPosition() + Vector3{0, target->GetHeight() / 2, 0};
    // At speed 20 and a frame of 0.05 s the step is 1: a target 0.8 away is hit now, one exactly 1
    // away in the next frame.
    if (step > m_position.Distance(aim))
    {
        Arrive(*skill, *caster, *target, aim);
        return false;
    }

    const Vector3 direction = (aim - m_position).Normalized();
    m_position += direction * step;
    SteerEffect(m_effect, m_position, direction);
    // Without speed it would never arrive, so the flight ends here.
    return skill->flightSpeed > 0;
}

void CSkillEntity::Arrive(const SkillTableRow& skill, const CLifeEntity& caster, CLifeEntity& target,
                          const Vector3& aim)
{
    target.LookAt(&caster, true);
    if (CHumanEntity* human = target.AsHuman())
        human->m_iAttackResultCode = kStruckBySkill;

    const bool shown = ShowsEffectsOf(m_casterSid);
    if (!g_pLifeEntityMgr->ReactToHit(m_casterSid, m_targetSid))
        StartEffect(kEffectBlockedHit, aim, target.GetDirection());
    else if (shown)
        StartEffect(skill.hitEffect, aim, target.GetDirection());
    target.ClearHitResult(m_casterSid);

    FadeEffect(m_effect);
    // Played where the projectile was last, since arriving does not move it to the aim point.
    if (shown)
        g_pFXManager->TriggerFX(skill.endEffect, m_position + kEndEffectLift);
}
