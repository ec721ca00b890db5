/*
 * Turns a fighter's actions into clips, movement and shown hits. ProcessMotion starts a motion by
 * queueing its clip and setting an action state, and TickActionState then runs the update of that
 * state in the frames that follow. A skill passes through three phases that share m_pSkill and
 * m_skillMoveSpeed, so the first must have set the skill before the others run. Hits follow the
 * events of the playing clip, and m_bAdvanceNow is raised when a phase has nothing to play or a
 * melee target is gone.
 */
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/FighterPet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/HomingShotList.h"
#include "world/flight/MissileMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/movement/WorldHeight.h"
#include "world/player/Relations.h"

namespace
{
constexpr float kSkillNameSeconds = 5;
constexpr int kHumanSkillClip = 456;
constexpr int kHumanHeldSkillClip = 696;

// A dead pet lies for 1 second, then goes down 0.5 a second until it is 0.9 lower: 1.8 seconds of
// sinking, some 2.8 in all.
constexpr float kSinkDelay = 1;
constexpr float kSinkSpeed = 0.5f;
constexpr float kSinkDepth = 0.9f;

Vector3 HitPointOn(const CLifeEntity& target, const SkillTableRow& skill)
{
    const auto point = static_cast<BodyPoint>(skill.hitAnchor);
    return target.GetBodyPos(IsOneOf(point, BodyPoint::Top, BodyPoint::Quarter) ? point : BodyPoint::Middle);
}
}  // namespace

// Motions

void CFighterPet::ProcessMotion()
{
    CPet::ProcessMotion();

    const auto attack = [this](ActionState state) {
        BeginAction(state);
        // Cleared with each attack, or UpdateProjectile would take the last one's shot for this
        // one's and send none.
        m_projectileLaunched = false;
        PlayAttack(false);
    };
    // A phase that could not start raises the flag so that the pet does not wait on it; a flag
    // already raised stays so.
    const auto goOnUnless = [this](bool started) { m_bAdvanceNow = m_bAdvanceNow || !started; };
    switch (GetMotion())
    {
    case Motion::MeleeAttack: return attack(ActionState::MeleeAttack);
    case Motion::MultiAttack: return attack(ActionState::MultiAttack);
    case Motion::RangedAttack: return attack(ActionState::RangedAttack);
    case Motion::Hit: return QueueClip({GetHitClip(), true});
    case Motion::ReadyAttack: return PlayAttack(true);
    case Motion::SkillStart: return goOnUnless(StartSkillCast());
    case Motion::SkillDash: return goOnUnless(StartSkillCharge());
    case Motion::SkillCast: return goOnUnless(StartSkillFinish());
    default: return;
    }
}

void CFighterPet::Die()
{
    CPet::Die();
    m_heightAtDeath = GetPosition().y;
    m_sinkDelay = kSinkDelay;
}

// False when the target is gone.
bool CFighterPet::FaceTarget(const Action& action)
{
    const CLifeEntity* target = FindEntity(action.targetSid);
    LookAt(target, true);
    return target != nullptr;
}

void CFighterPet::PlayAttack(bool ready)
{
    if (!FaceTarget(m_actionInProgress))
        return;

    if (ready)
        QueueClip({GetReadyClip()});
    else
        QueueClip({m_iCriticalAttack != 0 && !IsHuman() ? GetCriticalAttackClip() : GetAttackClip(), true});
}

bool CFighterPet::StartSkillCast()
{
    // Also without a target, or the last phase would be that of the skill before this one.
    m_pSkill = SkillTable::Find(m_action.skillId);
    if (!FaceTarget(m_action) || !m_pSkill)
        return false;

    m_skillLabel.Show(m_pSkill->name + "!!", kSkillNameSeconds);
    return StartDash(m_pSkill->phases[kCastPhase]);
}

bool CFighterPet::StartSkillCharge()
{
    if (!FaceTarget(m_action) || !m_pSkill)
        return false;

    const SkillPhase& phase = m_pSkill->phases[kChargePhase];
    // Taken before the test below, so a charge that is skipped does not leave the speed of the
    // phase before it.
    m_skillMoveSpeed = phase.moveSpeed;
    if (phase.clip == 0 && phase.moveSpeed == 0)
        return false;

    // A clip that GetChargeClip has no match for leaves the state to run without a new clip,
    // rather than ending the phase.
    if (const int clip = phase.clip != 0 ? GetChargeClip(phase.clip) : kNoClip; clip != kNoClip)
        QueueClip({clip});
    BeginAction(ActionState::Skill);
    return true;
}

bool CFighterPet::StartSkillFinish()
{
    return m_pSkill && StartDash(m_pSkill->phases[kFinishPhase]);
}

bool CFighterPet::StartDash(const SkillPhase& phase)
{
    m_skillMoveSpeed = phase.moveSpeed;
    // The state begins even for a phase with neither clip nor speed. The false returned then makes
    // ProcessMotion raise m_bAdvanceNow.
    BeginAction(ActionState::SkillCast);
    if (phase.clip != 0)
        QueueClip({phase.clip});
    return phase.clip != 0 || phase.moveSpeed != 0;
}

// The skill's row numbers the clips of the pet's own model.
int CFighterPet::GetChargeClip(int rowClip) const
{
    // A pet that is neither human nor in a form of its own uses one skill clip whatever the row
    // says. For a human form the first two skill clips become 456, the held one 696, and others
    // none.
    if (!IsHuman())
        return HasOwnForm() ? rowClip : npc_clip::kFirstSkill;
    if (IsOneOf(rowClip, npc_clip::kFirstSkill, npc_clip::kFirstSkill + 1))
        return kHumanSkillClip;
    return rowClip == npc_clip::kHeldSkill ? kHumanHeldSkillClip : kNoClip;
}

// Each frame

void CFighterPet::TickActionState()
{
    // The names cross over: the first and last skill phases run as SkillCast and go to UpdateDash,
    // while the motion SkillDash runs as Skill and goes to UpdateCharge.
    switch (m_actionState)
    {
    case ActionState::Moving: return UpdateLocalMove();
    case ActionState::SkillCast: return UpdateDash();
    case ActionState::Dying: return UpdateSink();
    case ActionState::MeleeAttack: return UpdateAttackHit();
    case ActionState::MultiAttack: return UpdateMultiHit();
    case ActionState::RangedAttack: return UpdateProjectile();
    case ActionState::Skill: return UpdateCharge();
    default: return;
    }
}

void CFighterPet::UpdateLocalMove()
{
    StepAlongTrack(OnGround);
}

void CFighterPet::UpdateAttackHit()
{
    CLifeEntity* target = FindCombatant(m_action.targetSid);
    m_bAdvanceNow = m_bAdvanceNow || !target;
    if (!target || m_attackKind == AttackKind::Bow)
        return;

    LookAt(target, true);
    const int event = m_chr.GetMotionEvent();
    if (event == 0)
        return;

    SwayObjectsNear(GetPosition());
    if (LaunchesProjectile())
        return g_pHomingShotList->Add(m_iSID, GetMidPos() + Vector3{0, CHomingShotList::kStartLift, 0},
                                      target->GetSID());

    const bool reacted = g_pLifeEntityMgr->ReactToHit(m_iSID, target->GetSID());
    if (reacted && event == kLastEvent && target->IsMyPlayer() && target->GetHitStyle())
        g_pGameEng->StartShake();
    ShowHitOn(*target, *target);
    // Kept until the last event, so that a clip with several blows finds the result at each of
    // them.
    if (event == kLastEvent)
        target->ClearHitResult(m_iSID);
}

void CFighterPet::UpdateMultiHit()
{
    using enum AttackKind;
    const int event = m_chr.GetMotionEvent();
    if (event == 0 || IsOneOf(m_attackKind, Bow, Thrown, Fan, Charm))
        return;

    const int mainSid = m_actionInProgress.targetSid;
    g_pPetMgr->ReactToHit(m_iSID, mainSid);
    // The main target has reacted above, even if it is not among those hit, and is passed over for
    // that in the loop. The first target still found turns the pet and sways the surroundings, so
    // several targets do not make it turn back and forth.
    bool first = true;
    for (const int sid : m_hitTargets)
    {
        CLifeEntity* target = FindCombatant(sid);
        if (!target)
            continue;

        if (sid != mainSid)
            g_pPetMgr->ReactToHit(m_iSID, sid);
        if (std::exchange(first, false))
        {
            SwayObjectsNear(GetPosition());
            LookAt(target, true);
        }
        ShowHitOn(*target, *this);
        if (event == kLastEvent)
            target->ClearHitResult(m_iSID);
    }
}

void CFighterPet::UpdateProjectile()
{
    // FaceTarget comes first in the test so that the pet keeps turning to its target after the
    // shot has left.
    if (!FaceTarget(m_action) || m_projectileLaunched || m_chr.GetMotionEvent() == 0)
        return;

    m_projectileLaunched = true;
    const int missileId = GetProjectileId();
    if (missileId == 0)
        return;

    const Vector3 start = GetShotPoint();
    g_pMissileMgr->AddTableMissile(missileId, {start, m_iSID, m_action.targetSid});
    SwayObjectsNear(start);
}

int CFighterPet::GetProjectileId() const
{
    const NpcTableRow* row = NpcTable::Find(m_nProjectileNpc);
    return row ? row->missileId : 0;
}

void CFighterPet::UpdateDash()
{
    const CLifeEntity* target = FindEntity(m_action.targetSid);
    if (target && m_skillMoveSpeed != 0 && !IsDashAtEnd(*target))
        SetPosition(OnGround(GetPosition() + GetDashStep(m_skillMoveSpeed)));
}

void CFighterPet::UpdateCharge()
{
    // Until the clip reaches its last event, the charge neither moves the pet nor shows hits.
    if (m_chr.GetMotionEvent() != kLastEvent || !m_pSkill || !FindEntity(m_actionInProgress.targetSid))
        return;

    ShowSkillHits(*m_pSkill);
    SetPosition(OnGround(GetPosition() + GetDashStep(m_skillMoveSpeed)));
    if (GetElapsedTime() - m_fClipStart > m_fClipLength)
        m_bAdvanceNow = true;
}

void CFighterPet::ShowSkillHits(const SkillTableRow& skill)
{
    for (const int sid : m_hitTargets)
    {
        if (CLifeEntity* target = FindCombatant(sid))
            ShowSkillHit(skill, *target);
    }
}

void CFighterPet::ShowSkillHit(const SkillTableRow& skill, CLifeEntity& target)
{
    if (!target.IsOwnAndEngaged() && !IsOneOf(target.m_iNPCType, NpcType::Fixed, NpcType::Gate))
        target.LookAt(this, true);
    if (IsOneOf(skill.projectileKind, 1, 2))
        return;

    if (static_cast<TargetType>(skill.targetType) == TargetType::Enemy)
    {
        // For an enemy the effect depends on a reaction, and the result is cleared whether or not
        // there was one. Targets of other types go straight to the effect.
        const int sid = target.GetSID();
        const bool reacted = g_pLifeEntityMgr->ReactToHit(m_iSID, sid);
        target.ClearHitResult(m_iSID);
        if (!reacted)
            return;
    }
    if (AreEffectsOn())
        StartEffect(skill.hitEffect, HitPointOn(target, skill), target.GetDirection());
}

void CFighterPet::UpdateSink()
{
    if (m_sinkDelay > 0)
    {
        m_sinkDelay -= g_fFrameTime;
        return;
    }

    SetPosition(GetPosition() - Vector3{0, kSinkSpeed * g_fFrameTime, 0});
    // Measured from the height at death, so the depth is the same on high ground and low.
    if (m_heightAtDeath - GetPosition().y >= kSinkDepth)
    {
        m_lifeState = LifeState::Gone;
        SetLeaving(true);
    }
}
