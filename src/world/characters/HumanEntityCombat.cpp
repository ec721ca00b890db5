/*
 * Carries out a character's blows frame by frame. Each ticking function looks up the target named
 * in m_actionInProgress, keeps the character turned to it and waits for the motion to give an
 * event. An event shows the hit, throws something or sends a missile, and kLastEvent closes a
 * melee blow by clearing the target's stored result. The blows share m_bStrikeDone, which lets the
 * hit number out only once for as long as it stays set.
 */
#include "world/characters/HumanEntity.h"

#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/HomingShotList.h"
#include "world/flight/MissileMgr.h"
#include "world/items/ItemKinds.h"

namespace
{

// The values are not in order of height: the body is 2, while what is below it is 1.
enum HitHeight
{
    kAboveHead = 0,
    kLow = 1,
    kBody = 2,
};
}  // namespace

void CHumanEntity::TickMeleeHit()
{
    CLifeEntity* target = FindCombatant(m_actionInProgress.targetSid);
    if (!target || !HasWeaponFor(ActionState::MeleeAttack))
        return;

    FaceTarget(*target);
    // Zero means that nothing is due this frame. The turn above comes first, so the character goes
    // on following its target between events.
    const int event = m_chr.GetMotionEvent();
    if (event == 0)
        return;

    SwayObjectsNear(GetPosition());
    if (LaunchesProjectile())
        return LaunchProjectile(target->GetSID());
    // Not every NPC's shape has the weapon to throw.
    if (m_attackKind == AttackKind::Thrown && m_Strike.FindWeapon())
        return m_Strike.Start(*target, GetAttackInterval(), TakeHitNumber());

    // The reaction stands on the left of the test so that it runs at every event. Only the shake
    // waits for the last one.
    if (g_pLifeEntityMgr->ReactToHit(m_iSID, target->GetSID()) && event == kLastEvent)
        ShakeCameraFor(*target);
    // A transformed character with three events reports three times: the first report carries the
    // hit number, the other two carry none.
    if (IsReportDue(event))
        SendHitSync(m_iSID, TakeHitNumber());
    ShowHitOn(*target, *target);
    if (event == kLastEvent)
        target->ClearHitResult(m_iSID);
}

void CHumanEntity::TickMultiHit()
{
    const int mainSid = m_actionInProgress.targetSid;
    const int event = m_chr.GetMotionEvent();
    if (event == 0 || !HasWeaponFor(ActionState::MultiAttack))
        return;

    // The main target reacts once, here, and the loop skips it for that reason. Its answer alone
    // decides whether the camera shakes for the others.
    const bool reacted = g_pLifeEntityMgr->ReactToHit(m_iSID, mainSid);
    bool first = true;
    // A copy, since a reaction runs the struck one's motions, and that may be this character.
    for (const int sid : std::vector(m_hitTargets))
    {
        CLifeEntity* target = FindCombatant(sid);
        if (!target)
            continue;

        if (sid != mainSid)
            g_pLifeEntityMgr->ReactToHit(m_iSID, sid);
        if (reacted && event == kLastEvent)
            ShakeCameraFor(*target);
        // This is the first target still found, not the first in the list, as missing ones are
        // passed over above. However many are struck, there is one turn and at most one report per
        // event.
        if (std::exchange(first, false))
        {
            SwayObjectsNear(GetPosition());
            FaceTarget(*target);
            if (IsReportDue(event))
                SendHitSync(m_iSID, TakeHitNumber());
        }
        ShowHitOn(*target, *target);
        if (event == kLastEvent)
            target->ClearHitResult(m_iSID);
    }
}

// The shot leaves at the first event at which a missile can be added. If none could be,
// m_bStrikeDone stays false and the next event tries again. The hit number is read directly, not
// through TakeHitNumber, so a failed try does not use it up.
void CHumanEntity::TickShot()
{
    CLifeEntity* target = FindCombatant(m_actionInProgress.targetSid);
    if (!target)
        return;

    FaceTarget(*target);
    if (m_bStrikeDone || m_chr.GetMotionEvent() == 0)
        return;

    // Some shapes have nothing to shoot. The blow is then reported at its end.
    const Vector3 start = GetShotPoint();
    m_bStrikeDone = g_pMissileMgr && g_pMissileMgr->AddTableMissile(
                                         GetMissileID(), {.start = start,
                                                          .sourceSid = m_iSID,
                                                          .targetSid = target->GetSID(),
                                                          .hitNumber = m_actionInProgress.hitNumber});
    SwayObjectsNear(start);
}

bool CHumanEntity::HasWeaponFor(ActionState blow) const
{
    // The local player had it when it asked. It may have changed it since, but the server awaits the blow.
    if (IsMyPlayer())
        return true;

    const bool hitsSeveral = blow == ActionState::MultiAttack;
    if (m_iTransformNpcId == 0)
        return m_attackKind != AttackKind::Bow &&
               !(hitsSeveral &&
                 IsOneOf(m_attackKind, AttackKind::Thrown, AttackKind::Fan, AttackKind::Charm));
    // A shape may always strike a single target. To strike several, the first piece of its
    // equipment must be a spear; an unknown shape or an empty hand counts as no.
    if (!hitsSeveral)
        return true;

    const NpcTableRow* shape = NpcTable::Find(m_iTransformNpcId);
    const NpcItemRow* weapon = shape ? g_pTableMgr->npcItems.Find(shape->equipment[0]) : nullptr;
    return weapon && KindOf(weapon->kind).attack == AttackKind::Spear;
}

void CHumanEntity::LaunchProjectile(int targetSid)
{
    const float saddle = IsRiding() && m_pMount ? m_pMount->CModelEntity::GetHeight() / 2 : 0;
    // TakeHitNumber is called only if the list exists, so without one the number is not spent.
    if (g_pHomingShotList)
        g_pHomingShotList->Add(m_iSID, GetMidPos() + Vector3{0, CHomingShotList::kStartLift + saddle, 0},
                               targetSid, TakeHitNumber());
}

void CHumanEntity::FaceTarget(CLifeEntity& target)
{
    LookAt(&target, true);
    // A struck player turns to face the blow only while it stands idle, so that no other motion is
    // turned aside.
    if (target.IsPlayer() && !target.m_bNpcLook && IsStandingIdle(target))
        target.LookAt(this, true);
}

bool CHumanEntity::IsStandingIdle(const CLifeEntity& character)
{
    return IsOneOf(character.GetClip(), character.GetStandClip(), character.GetGestureClip());
}

void CHumanEntity::ShakeCameraFor(const CLifeEntity& target) const
{
    const CHumanEntity* human = target.AsHuman();
    const bool critical = target.GetHitStyle() || (IsMyPlayer() && human && human->m_iCriticalAttack != 0);
    if (critical && (IsMyPlayer() || target.IsMyPlayer()))
        g_pGameEng->StartShake();
}

bool CHumanEntity::IsReportDue(int motionEvent) const
{
    return motionEvent == kLastEvent || m_iTransformNpcId != 0;
}

// The server has decided one hit, however many the clip shows: the first to be reported takes the number.
std::optional<uint8_t> CHumanEntity::TakeHitNumber()
{
    if (std::exchange(m_bStrikeDone, true))
        return std::nullopt;
    return m_actionInProgress.hitNumber;
}

float CHumanEntity::GetSeatOffset() const
{
    return IsRiding() ? GetRideHeight() - GetHeight() / 2 : 0;
}

float CHumanEntity::GetSeatHeight() const
{
    return GetPosition().y + GetSeatOffset();
}

// The seat's offset is taken off first, so a rider is measured as if on foot. With an offset of
// 1.5, a hit at 3.2 counts as 1.7: under a top of 1.8 and over a quarter point of 0.5, that is
// kBody. A hit exactly at the top is still kBody.
void CHumanEntity::SetHitHeight(float y)
{
    const float height = y - GetSeatOffset();
    m_iHitHeight = height > GetTopPos().y ? kAboveHead : height > GetQuarterPos().y ? kBody : kLow;
}

void CHumanEntity::ShowDamage(int /*sid*/, int style)
{
    m_DamageTexts.Show(*this, style);
}
