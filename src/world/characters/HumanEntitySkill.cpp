/*
 * Takes a skill through its start, dash and cast motions and deals its strikes when the clip
 * raises a motion event. StartSkill looks up m_pSkill and copies the action, and the later steps
 * work from these; a start that returns false makes ProcessMotion go on at once. TickSkill turns
 * and dashes the caster and passes the event to OnSkillEvent. That either launches a held skill,
 * which goes from target to target while the caster follows it with its eyes, or has
 * ApplySkillHits deal with the targets in one go.
 */
#include "world/characters/HumanEntity.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/MissileMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/flight/SkillEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/player/SkillBook.h"

namespace
{
// These index the phases of a skill's row, so their order must match the table.
enum Phase
{
    kStart,
    kDash,
    kCast,
};

constexpr float kSkillNameSeconds = 5;
constexpr int kNpcLookDashEffect = 120011;
constexpr uint8_t kCodeWithoutAfterimage = 100;

constexpr float kHoldSeconds = 2.3f;
constexpr float kSecondsBetweenTargets = 1;
constexpr int kBowJoint = 64;
constexpr int kFistJoint = 81;

constexpr int kFirstUnturningTid = 45043;
constexpr int kLastUnturningTid = 45046;

// Its weapon, or a shot from it, goes from target to target while the caster holds the pose.
bool IsHeld(const SkillTableRow& skill)
{
    return IsOneOf(skill.statCode, 20, 21);
}

bool IsFlying(const SkillTableRow& skill)
{
    return IsOneOf(skill.projectileKind, 1, 2);
}

bool ThrowsWeapon(AttackKind kind)
{
    using enum AttackKind;
    return IsOneOf(kind, Sword, Sabre, Spear, Thrown, Staff, TwinBlades);
}

bool ShootsChain(AttackKind kind)
{
    return IsOneOf(kind, AttackKind::Bow, AttackKind::Gauntlet, AttackKind::Claw);
}

// Which of a skill's two voices a class has, by the last digit of its code; nothing for a silent one.
std::optional<size_t> VoiceOf(int classCode)
{
    // Code 64 ends in 4 and has the second voice, 62 the first, and 65 none. Codes outside 50 to
    // 79 are silent whatever their last digit.
    const int line = classCode % 10;
    if (classCode < 50 || classCode > 79 || IsOneOf(line, 5, 8))
        return std::nullopt;
    return IsOneOf(line, 1, 4, 7, 9) ? 1 : 0;
}

Vector3 HitPointOn(const CLifeEntity& target, const SkillTableRow& skill)
{
    switch (static_cast<BodyPoint>(skill.hitAnchor))
    {
    case BodyPoint::Top: return target.GetTopPos();
    case BodyPoint::Quarter: return target.GetTopPos() - Vector3{0, target.GetHeight(), 0};
    default: return target.GetMidPos();
    }
}
}  // namespace

// The three motions

bool CHumanEntity::StartSkill()
{
    const CLifeEntity* target = FindCombatant(m_action.targetSid);
    LookAt(target, true);
    // Also without a target, or the next two motions would play the skill before this one.
    m_pSkill = SkillTable::Find(m_action.skillId);
    // The ticks and hits read this copy, so an order that replaces m_action while the skill plays
    // does not change its hit number or its area point.
    m_actionInProgress = m_action;
    m_bStrikeDone = false;
    if (!m_pSkill || !target)
        return false;

    PlaySkillVoice();
    m_skillLabel.Show(m_pSkill->name + "!!", kSkillNameSeconds);
    const SkillPhase& phase = m_pSkill->phases[kStart];
    m_fSkillMoveSpeed = phase.moveSpeed;
    if (!StartSkillAfterimage())
        return false;

    // The state decides whether TickChase looks for the end of the dash, which it does only in
    // SkillCast.
    BeginAction(IsHeld(*m_pSkill) ? ActionState::Skill : ActionState::SkillCast);
    if (phase.clip != 0 && !m_bNpcLook)
        QueueClip({phase.clip});
    return phase.clip != 0 || phase.moveSpeed != 0;
}

bool CHumanEntity::StartSkillDash()
{
    LookAt(FindCombatant(m_action.targetSid), true);
    if (!m_pSkill)
        return false;

    const SkillPhase& phase = m_pSkill->phases[kDash];
    // Set even if the phase turns out to be empty, so that the speed of the start phase does not
    // carry on.
    m_fSkillMoveSpeed = phase.moveSpeed;
    if (phase.clip == 0 && phase.moveSpeed == 0)
        return false;

    // In an NPC's look the skill's own clip is replaced by one of two that such a body has.
    if (phase.clip != 0 && m_bNpcLook)
    {
        StartEffect(kNpcLookDashEffect, GetPosition());
        QueueClip({m_pSkill->holdValue > 0 ? npc_clip::kHeldSkill : npc_clip::kFirstSkill});
    }
    else if (phase.clip != 0)
    {
        QueueClip({phase.clip});
    }
    BeginAction(ActionState::Skill);
    return true;
}

bool CHumanEntity::StartSkillCast()
{
    // A time left over from an earlier held skill would make TickSkill return before it saw the
    // motion event, and this one would never strike.
    m_fCastHitTime = 0;
    if (!m_pSkill)
        return false;

    const SkillPhase& phase = m_pSkill->phases[kCast];
    m_fSkillMoveSpeed = phase.moveSpeed;
    if (m_pSkill->statCode != 0)
        UnmarkId(m_pSkill->id);
    m_actionState = ActionState::SkillCast;
    if (phase.clip != 0 && !m_bNpcLook)
        QueueClip({phase.clip});
    return true;
}

void CHumanEntity::PlaySkillVoice() const
{
    // NPCs use the first voice and the own player that of the class, unless in an NPC's look.
    // Other players stay silent, and so does a sound number of 0.
    std::optional<size_t> voice;
    if (IsNpc())
        voice = 0;
    else if (IsMyPlayer() && !m_bNpcLook)
        voice = VoiceOf(m_iClass);
    if (voice && g_pOptionMgr->voiceOn && m_pSkill->voiceSounds[*voice] != 0)
        g_pMsgMgr->PlaySound(m_pSkill->voiceSounds[*voice], &GetPosition());
}

bool CHumanEntity::StartSkillAfterimage()
{
    // These cases need no afterimage and pass. Beyond them the skill must be in the skill book, or
    // StartSkill gives up; only a mastered one holds the afterimage.
    if (!IsMyPlayer() || g_pOptionMgr->motionBlurLevel == 0 || m_pSkill->statCode == kCodeWithoutAfterimage)
        return true;

    const LearnedSkill* learned = g_SkillBook.Find(*m_pSkill);
    if (learned && learned->IsMastered())
        HoldAfterimage();
    return learned != nullptr;
}

void CHumanEntity::HoldAfterimage()
{
    m_bAfterimageHeld = true;
    m_chr.SetMark();
}

// Each frame

void CHumanEntity::TickSkill()
{
    if (!m_pSkill)
        return;
    // Once launched, a held skill needs nothing but the turning. Going on would let another motion
    // event launch it again.
    if (IsHeld(*m_pSkill) && m_fCastHitTime > 0)
        return FaceHeldSkill();

    // A held skill has no single target to face; FaceHeldSkill follows its flight instead.
    if (!IsHeld(*m_pSkill))
        LookAt(FindCombatant(m_actionInProgress.targetSid), true);
    if (m_chr.GetMotionEvent() != 0)
        OnSkillEvent();

    // A slowed caster strikes later, but dashes no farther.
    const float elapsed = GetElapsedTime() - m_fClipStart;
    if (elapsed <= m_fClipLength)
        Dash(Mover().GetPos(GetElapsedTime()));
    // A clip of 2 seconds at speed 0.5 dashes for 2 seconds but ends after 4. A speed above 1
    // counts as 1, so haste does not end the skill before the clip's length has passed.
    if (elapsed * std::min(m_chr.GetSpeed(), 1.0f) > m_fClipLength)
        m_bAdvanceNow = true;
}

void CHumanEntity::OnSkillEvent()
{
    if (IsMyPlayer() && m_pSkill->shakesCamera != 0 && g_pOptionMgr->skillShaking)
        g_pGameEng->StartShake();
    if (m_pSkill->statCode != 0)
        MarkId(m_pSkill->id);

    // A caster with bare hands, a fan or a charm has nothing to send from one to the next: it strikes at
    // once.
    if (!IsHeld(*m_pSkill) || !LaunchHeldSkill())
        return ApplySkillHits();
    // Set only after a launch that worked, since this time is what makes TickSkill hold the pose.
    m_fCastHitTime = kHoldSeconds;
    m_bStrikeDone = true;
}

void CHumanEntity::FaceHeldSkill()
{
    // Stays empty if nothing in flight can be followed, and the caster then keeps its facing.
    std::optional<Vector3> aim;
    if (ThrowsWeapon(m_attackKind) && !m_bNpcLook)
        aim = m_Strike.GetAim();
    else if (ShootsChain(m_attackKind) && g_pMissileMgr)
        aim = g_pMissileMgr->GetChainAim(m_iSID);
    if (aim)
        LookAtPos(*aim, true);
}

bool CHumanEntity::LaunchHeldSkill()
{
    // Let go before the launch is tried, so the mark is cleared even when nothing flies and the
    // targets are struck at once.
    if (std::exchange(m_bAfterimageHeld, false))
        m_chr.ClearMark();

    if (m_bNpcLook)
        return LaunchChain(GetShotPoint());
    if (ThrowsWeapon(m_attackKind))
    {
        const bool flies = m_Strike.StartMulti(m_hitTargets, m_pSkill->strikeSeconds, kSecondsBetweenTargets,
                                               m_actionInProgress.hitNumber);
        if (flies)
            StartWeaponFX(WeaponFXSlot::Flight);
        return flies;
    }
    if (!ShootsChain(m_attackKind))
        return false;

    const Vector3 middle = GetMidPos();
    const Matrix44* hand = m_chr.GetJointMatrix(m_attackKind == AttackKind::Bow ? kBowJoint : kFistJoint);
    // The joint's position is relative to the model, and the character's matrix brings it into the
    // world. Only its x and z are used: the chain leaves at the middle of the body however high
    // the hand is.
    const Vector3 origin = hand ? hand->GetPos() * m_chr.GetMatrix() : middle;
    return LaunchChain({origin.x, middle.y, origin.z});
}

bool CHumanEntity::LaunchChain(const Vector3& origin) const
{
    // The first leg gets the skill's own strike time and the later ones a second each. Without a
    // missile manager this counts as not launched, and OnSkillEvent strikes directly.
    return g_pMissileMgr && g_pMissileMgr->AddChainMissile({.targetSids = m_hitTargets,
                                                            .origin = origin,
                                                            .sourceSid = m_iSID,
                                                            .firstLegTime = m_pSkill->strikeSeconds,
                                                            .legTime = kSecondsBetweenTargets,
                                                            .hitNumber = m_actionInProgress.hitNumber});
}

void CHumanEntity::ApplySkillHits()
{
    // Copies, since a reaction runs the struck one's motions, and that may be this character.
    const SkillTableRow& skill = *m_pSkill;
    const std::vector<uint16_t> targets = m_hitTargets;

    for (const int sid : targets)
    {
        // The own player strikes only those that FindCombatant accepts, other casters anyone still
        // present. A target that is gone is skipped without using up a hit number.
        CLifeEntity* target = IsMyPlayer() ? FindCombatant(sid) : g_pLifeEntityMgr->Find(sid);
        if (!target)
            continue;

        TurnSkillTarget(*target);
        // The hit number travels with the flying entity, so no sync is sent for this target here.
        if (IsFlying(skill))
        {
            // It shows on its arrival whether the target was on its guard.
            LaunchSkillEntity(skill, *target, TakeHitNumber());
            continue;
        }
        // ReactToHit is called only for skills that ask for a reaction. A warded target is spared
        // the effect, but its sync still goes out.
        const bool isWarded = skill.reactionFlag == 1 && !g_pLifeEntityMgr->ReactToHit(m_iSID, sid);
        if (!isWarded && AreEffectsOn())
            StartSkillEffect(skill.hitEffect, HitPointOn(*target, skill), target->GetDirection());
        SendHitSync(m_iSID, TakeHitNumber());  // a miss too, or the server would not tell of it
        target->ClearHitResult(m_iSID);
    }

    if (skill.areaEffect == 0)
        return;
    StartSkillEffect(skill.areaEffect, m_actionInProgress.point, GetDirection());
    // The area counts as a hit of its own: a skill that does not fly, with three targets and an
    // area effect, sends four syncs. An empty target list sends none, though the effect is still
    // shown.
    if (!targets.empty())
        SendHitSync(m_iSID, TakeHitNumber());
}

void CHumanEntity::TurnSkillTarget(CLifeEntity& target) const
{
    // Both ends of the TID range are included. It has no bearing on players and pets, which turn
    // only while standing idle so that the hit does not twist them out of what they are doing.
    const bool unturning = target.GetTID() >= kFirstUnturningTid && target.GetTID() <= kLastUnturningTid;
    const bool turns = target.IsPlayer() || target.GetKind() == EntityKind::Pet
                           ? IsStandingIdle(target)
                           : !target.IsOwnAndEngaged() && !unturning;
    if (turns)
        target.LookAt(this, true);
}

void CHumanEntity::LaunchSkillEntity(const SkillTableRow& skill, const CLifeEntity& target,
                                     std::optional<uint8_t> hitNumber) const
{
    Vector3 start = GetMidPos();
    // A zero vector means that the class has no joint to send from. The weapon in flight is tried
    // next, and the middle of the body is the last resort.
    if (const Vector3 hand = GetClassJointPos(m_iClass); hand != Vector3{})
        start = hand;
    else if (const CJ8ThrowWeapon* weapon = m_Strike.FindWeapon())
        start = weapon->GetFlightMatrix().GetPos();

    if (!g_pSkillEntityMgr)
        return;
    g_pSkillEntityMgr->Add(
        *this, {skill.id, skill.flightEffect, target.GetSID(), start, target.GetPosition(), hitNumber});
}

void CHumanEntity::StartSkillEffect(int number, const Vector3& position, const Vector3& direction) const
{
    // The leading colons pick the free function, past any member of that name.
    PaceEffect(::StartEffect(number, position, direction).Get());
}
