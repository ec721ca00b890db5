/*
 * Turns actions into what a body visibly does, in stages. SetAction accepts or refuses an order
 * and fills the motion queue from a table of recipes. UpdateMotion does nothing until the running
 * clip may be left; then it takes the next motion if no clips are waiting, and starts the next
 * clip. ProcessMotion sits between the two queues: it sets the action state and queues clips for a
 * motion. The flag m_bAdvanceNow ties the stages together, as it lets the next pass go ahead
 * without waiting for the clip.
 */
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "engine/fx/J8FXManager.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

#include <algorithm>

namespace
{
constexpr int kMountClip = 142;
constexpr int kDismountClip = 143;
// Seconds that a clip may run past its expected length before FinishClip treats it as ended.
constexpr float kClipOverrun = 1;

// The clips that draw and sheathe each weapon, on foot and in the saddle.
constexpr int kWeaponChangeClips[] = {31,  36,  37,  42,  43,  48,  49,  54,  55,  60,
                                      161, 165, 166, 170, 171, 175, 176, 180, 181, 185};

constexpr bool kAtOnce = true;
// Orders that line up can come faster than they are carried out.
constexpr size_t kMostQueuedMotions = 64;

// Up to four motions, played in order. Slots that a recipe leaves out stay at their default, and
// QueueMotionsOf skips entries of Motion::None.
struct Recipe
{
    ActionType action;
    std::array<MotionEntry, 4> motions;
};

// Dismount shows what the flag does: MountHold starts first, and DismountJump, now at the front of
// the queue, cuts it short on the next update. An action without a row queues nothing; emotes are
// mapped by number instead.
constexpr Recipe kRecipes[] = {
    {ActionType::Stand, {{{Motion::Stand}}}},
    {ActionType::Move, {{{Motion::Move, kAtOnce}}}},
    {ActionType::Approach, {{{Motion::Approach}}}},
    {ActionType::MeleeAttack, {{{Motion::MeleeAttack, kAtOnce}}}},
    {ActionType::MultiAttack, {{{Motion::MultiAttack, kAtOnce}}}},
    {ActionType::RangedAttack, {{{Motion::RangedAttack, kAtOnce}}}},
    {ActionType::DrawWeapon, {{{Motion::DrawWeapon}}}},
    {ActionType::SheatheWeapon, {{{Motion::SheatheWeapon}}}},
    {ActionType::Skill, {{{Motion::SkillStart}, {Motion::SkillDash}, {Motion::SkillCast}}}},
    {ActionType::Hit, {{{Motion::Hit}}}},
    {ActionType::Mount, {{{Motion::MountJump}}}},
    {ActionType::Dismount, {{{Motion::MountHold}, {Motion::DismountJump, kAtOnce}}}},
    {ActionType::Die, {{{Motion::Fall, kAtOnce}, {Motion::Die}}}},
    {ActionType::LieDead, {{{Motion::Die, kAtOnce}}}},
    {ActionType::ReadyAttack, {{{Motion::ReadyAttack, kAtOnce}}}},
    {ActionType::Idle, {{{Motion::Idle}}}},
    {ActionType::ApproachToAttack, {{{Motion::ApproachToAttack}}}},
    {ActionType::Guard, {{{Motion::Guard}}}},
    {ActionType::PickUp, {{{Motion::PickUp}}}},
    {ActionType::PendingSkill, {{{Motion::PendingSkill}}}},
    {ActionType::Interact, {{{Motion::Interact}}}},
    {ActionType::LightStep, {{{Motion::LightStep}}}},
    {ActionType::StartMeditation, {{{Motion::StartMeditation}, {Motion::Meditate}}}},
    {ActionType::Meditate, {{{Motion::Meditate}}}},
    {ActionType::EndMeditation, {{{Motion::EndMeditation}}}},
    {ActionType::ClassChange, {{{Motion::ClassChangeStart}, {Motion::ClassChangeEffect}}}},
    {ActionType::Leap, {{{Motion::LeapStart}, {Motion::LeapOut}, {Motion::LeapStrike}, {Motion::LeapBack}}}},
    {ActionType::LeapBack, {{{Motion::LeapStrike}, {Motion::LeapBack}}}},
    {ActionType::Cast, {{{Motion::Cast}}}},
    {ActionType::Harvest, {{{Motion::Harvest}}}},
    {ActionType::SecondHarvest, {{{Motion::SecondHarvest}}}},
    {ActionType::Sit, {{{Motion::Sit}}}},
    {ActionType::LieDown, {{{Motion::LieDown}}}},
    {ActionType::Cheer, {{{Motion::Cheer}}}},
};

bool IsHit(ActionType type)
{
    return IsOneOf(type, ActionType::Hit, ActionType::Guard);
}

bool IsWeaponChange(Motion motion)
{
    return IsOneOf(motion, Motion::DrawWeapon, Motion::SheatheWeapon);
}

// Relies on the order of the enumerators: whatever stands between MountStart and DismountJump
// counts as a mount step.
bool IsMountStep(Motion motion)
{
    return motion >= Motion::MountStart && motion <= Motion::DismountJump;
}
}  // namespace

bool CLifeEntity::IsOnTheMove() const
{
    using enum ActionState;
    return IsOneOf(m_actionState, Moving, Approaching, Chasing, LightStep, ApproachToAttack,
                   ApproachToInteract, ApproachToCast);
}

// States that a hit must not break into; IsHitIgnored asks for them.
bool CLifeEntity::IsCommitted() const
{
    using enum ActionState;
    return IsOneOf(m_actionState, SkillCast, Chasing, MeleeAttack, MultiAttack, RangedAttack, Skill,
                   Mounting);
}

// Relies on LifeState being ordered, with the living states below Dying. NPCs and creatures give
// way even when dying or dead.
bool CLifeEntity::GivesWayTo(ActionType /*type*/) const
{
    return m_lifeState < LifeState::Dying || IsNpc() || IsCreature();
}

// Returns false if the order is refused, and then leaves motion, queues and stance as they were.
// Death orders skip the GivesWayTo test: a dying player refuses Stand but still takes LieDead.
bool CLifeEntity::SetAction(const Action& action)
{
    const bool dies = IsOneOf(action.type, ActionType::Die, ActionType::LieDead);
    if (IsHitIgnored(action) || (!dies && !GivesWayTo(action.type)))
    {
        // Nobody sees a skill that comes now, but the server waits for it.
        if (action.hitNumber != 0)
            SendHitSync(m_iSID, action.hitNumber);
        return false;
    }

    ReactToAction(action);
    m_action = action;

    // The motion asked for here is still the old one. If it was drawing or sheathing, the weapon
    // is put where that motion was taking it, as the new order may cut it off.
    if (IsWeaponChange(GetMotion()))
    {
        m_bCombatStance = GetMotion() == Motion::DrawWeapon;
        m_chr.ApplyMountEvent(m_bCombatStance ? ClipEvent::Kind::FirstMounts : ClipEvent::Kind::SecondMounts);
    }

    // An NPC's moves line up behind each other; anything else replaces what was queued.
    if (!IsHouse() && !(IsNpc() && action.type == ActionType::Move))
    {
        ClearMotionQueue();
        ClearClipQueue();
        // Makes the next UpdateMotion drop the running clip instead of waiting for its end.
        m_bAdvanceNow = true;
    }
    QueueMotionsOf(action.type);
    // The oldest entries go first, so the newest order survives: with 65 queued, the front one is
    // dropped.
    while (m_motionQueue.size() > kMostQueuedMotions)
        m_motionQueue.pop_front();

    // Comes after the stance was settled for the old motion, so the new order wins: DrawWeapon
    // during a sheathing ends in combat stance. Dying is also set here at once, so that a player
    // refuses ordinary orders from now on.
    if (IsOneOf(action.type, ActionType::DrawWeapon, ActionType::SheatheWeapon))
        m_bCombatStance = action.type == ActionType::DrawWeapon;
    else if (dies)
        m_lifeState = LifeState::Dying;
    else if (action.type == ActionType::Cast)
        LookAtPos(action.point, true);
    return true;
}

// Concerns Hit and Guard alone; other actions are never ignored here. The clip is checked besides
// the motion, so a weapon change counts as long as its clip is the current one.
bool CLifeEntity::IsHitIgnored(const Action& action) const
{
    if (!IsHit(action.type))
        return false;

    const Motion motion = GetMotion();
    return IsCommitted() || IsWeaponChange(motion) || IsMountStep(motion) || motion == Motion::ReadyAttack ||
           std::ranges::count(kWeaponChangeClips, GetClip()) > 0;
}

void CLifeEntity::ReactToAction(const Action& action)
{
    if (IsHit(action.type) && IsMyPlayer())
        m_bHitFlash = true;

    // A hit names the selected target, so only that one shakes.
    const bool mayShake = IsHit(action.type) || IsOneOf(action.type, ActionType::Stand, ActionType::Move);
    // An action without a target shakes nobody, and neither does one whose target is another
    // entity.
    if (mayShake && action.targetSid != kNoSid && g_pLifeEntityMgr &&
        g_pLifeEntityMgr->Find(action.targetSid) == this)
    {
        StartHitShake();
        m_bHitFlash = true;
    }
}

// Emote actions and emote motions must be declared in the same order, since only the offset is
// carried over: the action three after FirstEmote becomes the motion three after
// Motion::FirstEmote.
void CLifeEntity::QueueMotionsOf(ActionType type)
{
    if (type >= ActionType::FirstEmote && type <= ActionType::LastEmote)
    {
        const int emote = static_cast<int>(type) - static_cast<int>(ActionType::FirstEmote);
        return QueueMotion(static_cast<Motion>(static_cast<int>(Motion::FirstEmote) + emote));
    }

    const auto recipe = std::ranges::find(kRecipes, type, &Recipe::action);
    if (recipe == std::end(kRecipes))
        return;
    for (const MotionEntry& entry : recipe->motions)
    {
        if (entry.motion != Motion::None)
            m_motionQueue.push_back(entry);
    }
}

// A motion with several clips needs several passes. Cast queues two: the first pass starts one,
// and a later pass finds the other still waiting and plays it without taking a new motion.
void CLifeEntity::UpdateMotion()
{
    if (!IsMotionDue())
        return;

    // The pending move is emptied before SetMove runs with it. One with no speed stays pending.
    if (IsNpc() && PeekNextMotion() == Motion::Move && m_pendingMove && m_pendingMove->speed > 0)
        SetMove(*std::exchange(m_pendingMove, std::nullopt));

    // Must come before TakeNextMotion, because it looks at the front of the motion queue, which
    // that call removes.
    FinishClip();
    if (m_clipQueue.empty())
        TakeNextMotion();
    TakeNextClip(false);
}

// Keeps the dead lying: once their queue runs dry they get Die again and not Stand.
Motion CLifeEntity::GetRestingMotion() const
{
    return IsDyingOrDead() ? Motion::Die : Motion::Stand;
}

Motion CLifeEntity::PeekNextMotion() const
{
    return m_motionQueue.empty() ? GetRestingMotion() : m_motionQueue.front().motion;
}

// Each reason is enough by itself: a forced advance, a body that has not started yet, a clip that
// has ended, or an entry at the front of either queue that may interrupt. A waiting clip may do so
// only while the entity gives way.
bool CLifeEntity::IsMotionDue() const
{
    const bool neverStarted = GetMotion() == Motion::None && !m_chr.Primary().clip;
    return m_bAdvanceNow || neverStarted || m_chr.Primary().endCount > 0 ||
           (!m_motionQueue.empty() && m_motionQueue.front().interrupt) ||
           (!m_clipQueue.empty() && m_clipQueue.front().interrupt && GivesWayTo(ActionType::FirstEmote));
}

void CLifeEntity::FinishClip()
{
    const Motion next = PeekNextMotion();
    m_castEffect.Stop();
    // What others have queued is only for show.
    if (!GivesWayTo(ActionType::FirstEmote))
        ClearClipQueue();
    // The clock stands in when no end was counted: a clip of 2 seconds is taken as ended once more
    // than 3 have passed. An open-ended one, with a length of FLT_MAX, never gets there this way.
    if (m_chr.Primary().endCount > 0 || GetElapsedTime() - m_fClipStart - kClipOverrun > m_fClipLength)
        OnClipEnd();

    // A clip that is cut short still leaves the weapon where it would have put it.
    m_chr.ApplyLastClipEvent();
    OnMotionChanged(next);
}

// TakeNextClip sets the flag afresh when it has a clip to start, so this matters when none
// follows: the next update then moves on at once.
void CLifeEntity::OnClipEnd()
{
    if (IsOneOf(GetClip(), kMountClip, kDismountClip))
        m_bAdvanceNow = true;
}

void CLifeEntity::TakeNextMotion()
{
    // Guarantees an entry for front() below.
    if (m_motionQueue.empty())
        QueueMotion(GetRestingMotion());

    m_motion = m_motionQueue.front();
    m_motionQueue.pop_front();
    ProcessMotion();
}

// A clip equal to the previous one is not restarted unless replay or the action state asks for it,
// so its start time and length stay valid. The advance flag is set after PlayClip has cleared it,
// and so has the last word.
void CLifeEntity::TakeNextClip(bool replay)
{
    if (m_clipQueue.empty())
        return;

    m_previousClip = std::exchange(m_clip, m_clipQueue.front());
    m_clipQueue.pop_front();
    // Another blow is struck anew, even before the last one has ended, and a cast begins a clip that lasts; a
    // walk goes on.
    using enum ActionState;
    const bool isNew = IsOneOf(m_actionState, MeleeAttack, MultiAttack, RangedAttack, Casting);
    if (replay || isNew || m_clip.clip != m_previousClip.clip)
        PlayClip(m_clip);
    // A clip that the body lacks would never end.
    m_bAdvanceNow = !IsLasting(GetMotion()) && !m_chr.GetAnimClip(GetClip());

    // The effect would give away who is hidden.
    if (GetClip() != kNoClip && GetClip() == m_cast.secondClip && !m_bHidden)
    {
        const Vector3 direction = GetDirection();
        m_castEffect.Stop();
        m_castEffect = g_pFXManager->TriggerFX(m_cast.effectId, GetBodyPos(m_cast.effectPoint), &direction);
    }
}

// The state falls back to Standing first, so a motion that sets none does not inherit the last
// one's. TakeNextClip reads it right afterwards to decide on a restart.
void CLifeEntity::ProcessMotion()
{
    m_actionState = ActionState::Standing;
    switch (GetMotion())
    {
    case Motion::Stand: QueueClip({GetStandClip()}); break;
    case Motion::Move: StartMove(true); break;
    case Motion::Cast:
        m_actionState = ActionState::Casting;
        QueueClip({.clip = m_cast.firstClip, .interrupt = true, .once = true});
        QueueClip({m_cast.secondClip});
        break;
    default: break;
    }
}
