// What the local player's body is doing, and where its motions differ from another player's.

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
// For this long after an attack the body holds its last pose for a frame or two, in case another follows.
constexpr float kComboSeconds = 2;
// FallBackToStanding restarts the stand clip once its count passes this. After an attack that
// count runs 1, 2, 3 over successive calls, and 3 > 2 plays the clip on the third.
constexpr int kMostIdleFallbacks = 2;

// StartMove sets the action state from this mapping and IsErrandOver compares against it, so a
// purpose given a state of its own changes both. Purposes not listed, such as Plain, count as
// ordinary moving.
ActionState StateOfMove(MovePurpose purpose)
{
    switch (purpose)
    {
    case MovePurpose::Attack: return ActionState::ApproachToAttack;
    case MovePurpose::Interaction: return ActionState::ApproachToInteract;
    case MovePurpose::Skill: return ActionState::ApproachToCast;
    case MovePurpose::RunUp: return ActionState::Jumping;
    default: return ActionState::Moving;
    }
}

bool IsBlow(Motion motion)
{
    return IsOneOf(motion, Motion::MeleeAttack, Motion::MultiAttack, Motion::RangedAttack);
}

// What the player wants of a move for this purpose.
ClickCommand OrderBehind(MovePurpose purpose)
{
    switch (purpose)
    {
    case MovePurpose::Plain: return ClickCommand::Walk;
    case MovePurpose::Attack: return ClickCommand::Attack;
    case MovePurpose::Interaction: return ClickCommand::Interact;
    case MovePurpose::Skill: return ClickCommand::Skill;
    // A run-up ends up here. When it is interrupted, no click command is left to take up again.
    default: return ClickCommand::None;
    }
}

// What the server has answered, and what only delays the player.
bool IsAnswer(Motion motion)
{
    return IsBlow(motion) || IsSkillMotion(motion) || IsOneOf(motion, Motion::MountJump, Motion::MountHold);
}

// A motion missing from this list makes OnMotionChanged cut short a walk or light step that is
// under way.
bool LeavesMoveRunning(Motion next)
{
    using enum Motion;
    return IsOneOf(next, Walk, Move, Approach, Chase, Follow, ApproachToAttack, PendingSkill, LightStep);
}
}  // namespace

bool CMyPlayer::IsInSpecialAction() const
{
    using enum ActionState;
    return IsOneOf(m_actionState, ApproachToAttack, ApproachToInteract, ApproachToCast);
}

// True when the state still shows an approach but the move's purpose has changed. After GoIdle
// sets the purpose to Plain, for example, ApproachToAttack no longer equals Moving, and the errand
// counts as over.
bool CMyPlayer::IsErrandOver() const
{
    return IsInSpecialAction() && m_actionState != StateOfMove(m_move.purpose);
}

// Narrows what the base class allows and never widens it. SetMove asks with Move, which is not in
// the list below, so a track that leads away is refused while a blow is being struck.
bool CMyPlayer::GivesWayTo(ActionType type) const
{
    using enum ActionType;
    if (!CPlayer::GivesWayTo(type) || IsOwnAndEngaged() || IsLeaping())
        return false;
    // A blow makes way for what the server has granted since.
    return !IsOneOf(m_actionState, ActionState::MeleeAttack, ActionState::MultiAttack,
                    ActionState::RangedAttack) ||
           IsOneOf(type, MeleeAttack, MultiAttack, RangedAttack, Skill, Cast);
}

bool CMyPlayer::IsMotionLocked() const
{
    return IsCommitted() || IsLeaping() || m_lifeState == LifeState::Dying;
}

// JumpToStoredPoint clears m_bArrived before it sets off, and the leap lasts until the flag is set
// again. Meanwhile SetMove refuses tracks and BreakOffMove does nothing.
bool CMyPlayer::IsLeaping() const
{
    return m_actionState == ActionState::LightStep && !m_bArrived;
}

bool CMyPlayer::AwaitsAnswer() const
{
    return m_skillLocks.request || m_skillLocks.skill;
}

bool CMyPlayer::HasPendingAction()
{
    // Asking also clears the flag, so the first call after it was set returns false whatever else
    // is going on. The next call goes through the real checks.
    if (std::exchange(m_skillInHand.needsOtherWeapon, false))
        return false;
    return m_iShopState != ShopState::None || m_casting.running || IsMotionLocked() || m_attack.repeats ||
           m_move.purpose != MovePurpose::Plain;
}

bool CMyPlayer::IsReadyForCommand() const
{
    // Same pairing of mode and clip as in StartMove: GetRunClip serves walking, GetPlayerRunClip
    // the faster modes.
    const int movingClip = m_moveMode == MoveMode::Walk ? GetRunClip() : GetPlayerRunClip();
    const bool isFree = GetMotion() == Motion::Stand ||
                        IsOneOf(GetClip(), GetStandClip(), GetGestureClip(), GetGuardClip(), movingClip);
    // An approach to attack may still be replaced by a new command. An approach for a skill, an
    // interaction or a run-up may not.
    return isFree && !m_casting.running && IsOneOf(m_move.purpose, MovePurpose::Plain, MovePurpose::Attack);
}

bool CMyPlayer::IsUsingSkill() const
{
    return IsSkillMotion(GetMotion());
}

void CMyPlayer::GiveAction(const Action& action)
{
    if (g_pLifeEntityMgr)
        g_pLifeEntityMgr->SetActionOf(GetSID(), action);
}

void CMyPlayer::GoIdle()
{
    // A purpose that stayed would bar attacks and changes of equipment until the next walk.
    m_move.purpose = MovePurpose::Plain;
    ClearMotionQueue();
    GiveAction({ActionType::Stand});
}

// Does nothing until a motion is due. Then it plays the next queued clip or, if none is left,
// takes the next motion first. With both queues empty and Stand as the resting motion,
// FallBackToStanding takes over and no clip is taken here.
void CMyPlayer::UpdateMotion()
{
    if (!IsMotionDue())
        return;

    FinishClip();
    if (m_clipQueue.empty())
    {
        if (m_motionQueue.empty() && GetRestingMotion() == Motion::Stand)
            return FallBackToStanding();
        // A real motion breaks the run of fallbacks, so the count starts afresh after it.
        m_idleFallbacks = 0;
        TakeNextMotion();
    }
    TakeNextClip(!m_chr.Primary().clip);
    // How it stands may change at any time: with the stance, or with an enemy selected.
    m_bAdvanceNow |= GetMotion() == Motion::Stand && GetClip() == GetStandClip();
}

// Puts the state to standing at once but may leave the old pose on the body for a few calls.
// m_idleFallbacks counts those calls, and the stand clip plays when the count runs out or the clip
// itself changes.
void CMyPlayer::FallBackToStanding()
{
    // Has to be read before m_motion is overwritten below. On the next call the motion is Stand,
    // so this holds only for the first fallback after the attack.
    const bool afterAttack = GetMotion() == Motion::MeleeAttack;
    m_previousClip = std::exchange(m_clip, {GetStandClip()});
    m_motion = {Motion::Stand};
    m_actionState = ActionState::Standing;

    const bool clipChanges = m_clip.clip != m_previousClip.clip;
    // More than two seconds after the last attack no follow-up is waited for, and the stand clip
    // plays right away. At 1.5 seconds the count begins instead and the pose is held.
    if (afterAttack && GetElapsedTime() - m_attack.lastTime > kComboSeconds)
    {
        m_idleFallbacks = 0;
        if (clipChanges)
            PlayClip(m_clip);
    }
    else if (afterAttack || m_idleFallbacks != 0)
        ++m_idleFallbacks;

    // The first call after an attack is settled above. Later ones come here, where a changed stand
    // clip, as after a change of stance, does not wait for the count.
    if (!afterAttack && (clipChanges || m_idleFallbacks > kMostIdleFallbacks))
    {
        PlayClip(m_clip);
        m_idleFallbacks = 0;
        RefreshWeaponPose();
    }
    // Asks for another pass soon, since the count above advances only when this method is called
    // again.
    m_bAdvanceNow = true;
}

// Begins the state that belongs to the move's purpose, then queues the clip for the move mode.
// FollowGround also calls this, with interrupt set, when the player comes down from an object.
void CMyPlayer::StartMove(bool interrupt)
{
    BeginAction(StateOfMove(m_move.purpose));
    const AbilityTableRow* ability = AbilityTable::Find(m_iClass);
    // Without a row for the class the action state has changed already, but no clip is queued.
    if (!ability)
        return;

    // Keeps the steps in time with the ground covered: a speed of 6 on a base of 4 plays the clip
    // at 1.5. A base of 0 gives 1 and avoids the division.
    const float pace = ability->baseSpeed > 0 ? m_fMoveSpeed / ability->baseSpeed : 1;
    if (m_moveMode == MoveMode::Walk)
        QueueClip({.clip = GetRunClip(), .interrupt = interrupt, .speed = pace});
    else if (IsOneOf(m_moveMode, MoveMode::Run, MoveMode::LightStep))
    {
        StartArtAfterimage();
        QueueClip({.clip = GetPlayerRunClip(), .interrupt = interrupt, .speed = pace});
        StartRunTrail();
    }
}

// GetMotion() is read here as the motion that ends, while next is the one about to begin. Marks,
// meditation, the hit report and the move are settled in that order.
void CMyPlayer::OnMotionChanged(Motion next)
{
    CPlayer::OnMotionChanged(next);
    if (!IsSkillMotion(next))
        m_setMarked.clear();
    // It was asked for before the player sat down, or by an item.
    if (m_bMeditating && IsAnswer(next))
        StandUpFromMeditation();
    // The server waits for what has been cut short.
    const bool isSkillAtWork =
        IsSkillMotion(GetMotion()) && IsOneOf(next, Motion::SkillDash, Motion::SkillCast);
    // The exchange stands last, so m_bStrikeDone is set only when every other condition holds, and
    // a strike is reported once at most. Going from a skill motion into its dash or cast is no
    // interruption and sends nothing.
    if ((IsBlow(GetMotion()) || IsSkillMotion(GetMotion())) && !isSkillAtWork && IsLifeNormal() &&
        !std::exchange(m_bStrikeDone, true))
        SendHitSync(GetSID(), m_actionInProgress.hitNumber);

    if (!IsBusy() && !IsRunningUp())
    {
        // A cast that ends leaves a track of speed 0 from the mover's position to itself. SetMove
        // accepts it because it does not lead away.
        if (GetMotion() == Motion::SkillCast)
            SetMove(TrackInPlace());
    }
    else if (!LeavesMoveRunning(next) && IsOneOf(GetMotion(), Motion::Walk, Motion::Move, Motion::LightStep))
        InterruptMove(IsAnswer(next));
}

void CMyPlayer::InterruptMove(bool isToGoOn)
{
    // One that has arrived may still wait to do what it has come for.
    isToGoOn = isToGoOn && (m_move.purpose != MovePurpose::Plain || Mover().IsMoving(GetElapsedTime()));
    // Purpose and goal must be copied before BreakOffMove, which gives the mover a standing
    // record, and before the purpose is reset.
    WaitingClick order{.command = OrderBehind(m_move.purpose), .goal = Mover().GetTarget()};
    if (const SkillErrand& errand = m_move.skill; order.command == ClickCommand::Skill)
    {
        const SkillTableRow* skill = SkillTable::Find(errand.skillId);
        order.skillId = errand.skillId;
        order.targetSid = errand.targetSid;
        // Only a skill aimed at the ground keeps its point. Otherwise, or if the skill has no row,
        // the goal stays empty and the target's id is what remains.
        order.goal = skill && IsAimedAtGround(*skill) ? std::optional(errand.point) : std::nullopt;
    }
    BreakOffMove();
    m_move.purpose = MovePurpose::Plain;
    StopStateFX(StateSlot::MoveTrail);
    // What waits already was ordered later.
    if (isToGoOn && m_click.command == ClickCommand::None)
        m_click = order;
}

// ---- Fighting

void CMyPlayer::SetCombatStance(bool on, bool silent)
{
    CPlayer::SetCombatStance(on, silent);
    if (!on)
        EndAutoAttack();
}

// Stops the repetition that is running. The player's choice in m_iAttackRepeat stays, so the next
// StartAttack on a living target can set it going again.
void CMyPlayer::EndAutoAttack()
{
    m_attack.repeats = false;
}

void CMyPlayer::GiveUpAttack()
{
    EndAutoAttack();
    GoIdle();
}

// kind picks the state from the table and must be 0, 1 or 2: melee, multi or ranged. The state
// begins before the target is looked up, so it is set even when the target is gone.
void CMyPlayer::StartAttack(bool ready, int kind)
{
    constexpr ActionState kStates[] = {ActionState::MeleeAttack, ActionState::MultiAttack,
                                       ActionState::RangedAttack};
    BeginAction(kStates[kind]);

    const CLifeEntity* target = FindCombatant(m_action.targetSid);
    if (!target)
        return EndAutoAttack();

    // With single attacks chosen, m_attack.repeats is left alone. A target without HP ends the
    // repetition, yet this one attack still goes on to the base class.
    if (m_iAttackRepeat == kRepeatingAttack)
    {
        if (target->GetHP() > 0)
            m_attack.repeats = true;
        else
            EndAutoAttack();
    }
    CPlayer::StartAttack(ready, kind);
}

void CMyPlayer::MarkId(int id)
{
    if (id != 0)
        m_setMarked.insert(id);
}

// The hit targets are dropped even if the id was not marked. Only id 0, which MarkId never stores,
// leaves them untouched.
void CMyPlayer::UnmarkId(int id)
{
    if (id == 0)
        return;
    m_setMarked.erase(id);
    m_hitTargets.clear();
}
