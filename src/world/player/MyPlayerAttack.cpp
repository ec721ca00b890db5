// Walking into range, the plain attack, and the click that waits for the body to be free.

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/world/J8PickDecal.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/items/ItemKinds.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"
#include "world/player/SkillTargets.h"

namespace
{
constexpr int kMsgUnknownSkill = 10017;
constexpr int kMsgNoWayThere = 10039;

// Slack beyond the range that still counts as AtEdge: with a range of 4, a distance of 4.05 is
// AtEdge, while 4.2 goes on to the search for a cell.
constexpr float kRangeTolerance = 0.1f;
constexpr float kUseRange = 4;
constexpr float kCarriedObjectRange = 1;
constexpr float kHouseRange = 2;
constexpr CodeSet kSeatKinds{3, 4};  // of house furniture that is used from its own cell

constexpr int kPlainArrowItem = 10810001;
constexpr float kShootingReach = 5;
constexpr CodeSet kBareHandedCasters{52, 62, 72};

// How the weapon attacks, which decides the request.
enum class Blow
{
    None,
    Melee,
    Launch,  // of something that flies from the hand
    Throw,   // of the weapon itself
    Sweep,
    Shot,
};

// Strike keeps the ammunition for a Shot alone. The default plan, Blow::None, makes SendAttack
// return false, so no blow goes out.
struct AttackPlan
{
    Blow blow = Blow::None;
    int ammoItemId = 0;
};

// Serves NPC forms alone. A heavy tool falls to the default and counts as Melee here, while
// PlanAttack makes it a Sweep.
Blow BlowOfWeapon(uint8_t itemKind)
{
    switch (KindOf(itemKind).attack)
    {
    case AttackKind::Unarmed: return Blow::None;
    case AttackKind::Fan:
    case AttackKind::Charm: return Blow::Launch;
    case AttackKind::Thrown: return Blow::Throw;
    case AttackKind::Spear: return Blow::Sweep;
    case AttackKind::Bow: return Blow::Shot;
    default: return Blow::Melee;
    }
}

AttackPlan PlanAttackAsNpc(const NpcTableRow* npc)
{
    if (!npc)
        return {};
    // Without a weapon the reach decides: 5 shoots the row's missile, 4.9 is a melee blow. A
    // weapon whose row is not found gives None instead.
    if (npc->equipment[0] == 0)
        return {npc->reach >= kShootingReach ? Blow::Shot : Blow::Melee, npc->missileId};

    const NpcItemRow* weapon = g_pTableMgr->npcItems.Find(npc->equipment[0]);
    return {weapon ? BlowOfWeapon(weapon->kind) : Blow::None, npc->missileId};
}

// A transformed player attacks as the NPC it has become, so its own weapon and class are not
// consulted.
AttackPlan PlanAttack(const CPlayer& player)
{
    if (player.IsTransformed())
        return PlanAttackAsNpc(NpcTable::Find(player.m_iTransformNpcId));

    switch (player.m_attackKind)
    {
    case AttackKind::Bow: return {Blow::Shot, kPlainArrowItem};
    case AttackKind::Spear:
    case AttackKind::HeavyTool: return {Blow::Sweep};
    case AttackKind::Thrown: return {Blow::Throw};
    case AttackKind::Fan:
    case AttackKind::Charm: return {Blow::Launch};
    default: return {kBareHandedCasters.Holds(player.m_iClass) ? Blow::Launch : Blow::Melee};
    }
}

ActionType ActionOf(Blow blow)
{
    return blow == Blow::Shot    ? ActionType::RangedAttack
           : blow == Blow::Sweep ? ActionType::MultiAttack
                                 : ActionType::MeleeAttack;
}

bool SendAttack(Blow blow)
{
    switch (blow)
    {
    case Blow::None: return false;
    case Blow::Shot: return SendCommand(Request(Command::RangedAttack, 0));
    case Blow::Sweep: return SendSweep();
    // The flag is false for Melee and true for Launch and Throw, the other blows that get here.
    default: return SendCommand(Request(Command::Attack, blow != Blow::Melee));
    }
}

// A large NPC is reached from farther away. Nothing when its row is missing.
std::optional<float> WithBulkOf(const CLifeEntity* target, float range)
{
    // With a range of 3 and a row size of 1.5 an NPC is reached from 4.5. Other entities, and
    // calls without a target, keep the 3.
    if (!target || !target->IsNpc())
        return range;
    const NpcTableRow* row = target->GetNpcRow();
    return row ? std::optional(range + row->size) : std::nullopt;
}

// A range of 0, for seats and for houses without a row, sends the player to the house's own cell
// instead of one beside it.
float HouseRange(const CLifeEntity* house)
{
    const HouseTableRow* row = house ? g_pTableMgr->houses.Find(house->GetTID()) : nullptr;
    return row && !kSeatKinds.Holds(row->motion) ? kHouseRange : 0;
}

}  // namespace

// ---- Range

std::optional<float> CMyPlayer::GetRange(RangeKind kind, const CLifeEntity* target) const
{
    // The reach counts twice: 1.5 gives 3, before the size of an NPC is added.
    if (kind == RangeKind::Attack)
        return WithBulkOf(target, 2 * m_fReach);
    if (kind == RangeKind::Skill)
    {
        if (!m_pSkill)
            return std::nullopt;
        return WithBulkOf(target, SkillRange(m_pSkill, m_buffs, g_SkillBook.GetSkillLevel(m_pSkill->id)));
    }

    // What is left is an interaction. Its range follows from m_interaction, which must therefore
    // be set before the check.
    if (m_interaction.kind == InteractKind::House)
        return HouseRange(target);
    const bool carried =
        m_interaction.kind == InteractKind::GroundObject && m_interaction.objectType == item_kind::kCarried;
    return carried ? kCarriedObjectRange : kUseRange;
}

// Measures on the ground plane, so a difference in height does not count. The approach point is
// written for the Approach result alone, and point changes only when a blink falls short.
RangeResult CMyPlayer::CheckRange(RangeKind kind, Vector3& point, const CLifeEntity* target,
                                  Vector3* approach) const
{
    std::optional<float> range = GetRange(kind, target);
    if (!range)
        return RangeResult::Unknown;
    // The bonus hangs on the state of the cast and not on kind, so an attack check made in that
    // state is widened as well.
    if (m_casting.done && m_pSkill && m_pSkill->castTime.base > 0)
        *range += kFinishedCastBonus;

    const Vector3 offset = (point - GetPosition()).Flat();
    const float distance = offset.Magnitude();
    if (distance <= *range)
        return RangeResult::InRange;
    if (distance <= *range + kRangeTolerance)
        return RangeResult::AtEdge;

    // With the player at x = 0, the point at x = 10 and a range of 4, reach is 4 along x and the
    // walk aims at x = 6. A blink has its point pulled in to x = 4 first, so the goal below
    // becomes the player's own cell and no walk is needed.
    const Vector3 reach = offset.Normalized() * *range;
    if (kind == RangeKind::Skill && m_pSkill->statCode == skill_code::kBlink)
        point = GetPosition() + reach;

    const Vector3 goal = GridCellCentre(point - reach);
    // Snapping to the grid can lead back to where the player already stands. No walk would then
    // bring it closer, and AttackTarget strikes from there.
    if (goal.Flat().IsNear(GetPosition().Flat()))
        return RangeResult::OwnCell;
    if (approach)
        *approach = goal;
    return RangeResult::Approach;
}

RangeResult CMyPlayer::CheckRange(RangeKind kind, const CLifeEntity& target, Vector3* approach) const
{
    // A local copy, so the change CheckRange makes for a blink never touches the target.
    Vector3 point = target.GetPosition();
    return CheckRange(kind, point, &target, approach);
}

// Returns true only when destination has been replaced by a neighbouring cell. False means that it
// suited already or that no neighbour does, and it is then unchanged.
bool CMyPlayer::AdjustApproachPoint(const Vector3& target, Vector3& destination, float range) const
{
    const auto suits = [&](const Vector3& point) {
        return point.FlatDistance(target) <= range && HasTileFlags(GridCell::Of(point), tile_flag::kWalkable);
    };
    if (suits(destination))
        return false;

    // Whoever stands inside something is reached from any side.
    float nearest = HasTileFlags(GridCell::Of(destination), tile_flag::kWalkable)
                        ? target.FlatDistance(GetPosition())
                        : std::numeric_limits<float>::max();
    constexpr Vector3 kSteps[] = {
        {kTileSize, 0, 0}, {-kTileSize, 0, 0}, {0, 0, kTileSize}, {0, 0, -kTileSize}};
    bool found = false;
    // The steps are taken from a copy, because destination is overwritten as better cells turn up.
    for (const Vector3 centre = destination; const Vector3& step : kSteps)
    {
        const Vector3 point = centre + step;
        // Of the cells that suit, the one closest to the player wins. On a tie the earlier step
        // stays, as the comparison is strict.
        if (const float distance = point.FlatDistance(GetPosition()); suits(point) && distance < nearest)
        {
            destination = point;
            nearest = distance;
            found = true;
        }
    }
    return found;
}

bool CMyPlayer::IsOnCellCentre() const
{
    return Mover().GetPos(GetElapsedTime()).Flat().IsNear(GridCellCentre(GetPosition()).Flat());
}

// Renews the order under way when purpose and target are the same and the mover is still moving.
// Anything else starts a new walk, and only then can the result be false.
bool CMyPlayer::Approach(const Vector3& point, MovePurpose purpose)
{
    const TimePoint now = GetElapsedTime();
    const MoveRecord order{MoveKind::Path, Mover().GetPos(now), point, m_fMoveSpeed};
    if (purpose != m_move.purpose || !Mover().IsMoving(now) || !Mover().IsSameTarget(order))
        return StartWalk(point, purpose);

    // A renewal that fails shows the warning but still returns true, so ApproachTarget does not go
    // on to its second try.
    if (!Mover().SetAction(order, now))
        g_pMsgMgr->ShowWarning(kMsgNoWayThere);
    m_bArrived = false;
    m_attack.repeats = false;
    return true;
}

bool CMyPlayer::ApproachTarget(const Vector3& point, const Vector3& target, MovePurpose purpose)
{
    // The target's own position is tried only when no walk to the chosen cell could be started.
    return Approach(point, purpose) || Approach(target, purpose);
}

// ---- The attack

bool CMyPlayer::MayAttackNow()
{
    // A blow would take the place of the cast that has been asked for.
    if (m_skillLocks.skill || m_casting.request)
        return false;

    // This must come before AttackTarget reads the selected target, since it may replace the
    // selection. It happens even if the player turns out to be held fast below.
    if (HasBuff(BuffKind::Confused))
        g_pLifeEntityMgr->SelectNearestTarget(TargetSearch::Any);
    if (!IsHeldFast())
        return true;
    g_pMsgMgr->ShowWarning(HasBuff(BuffKind::Rooted) ? kMessageRooted : kMessageStunned);
    return false;
}

// Unattackable tells the callers to let go of this target, while NotSent lets them keep it and try
// again. A walk that has just begun therefore also ends in NotSent.
AttackResult CMyPlayer::AttackTarget()
{
    if (!MayAttackNow() ||
        ClassifyTarget(g_pLifeEntityMgr->GetTargetSID(), TargetType::Enemy) != TargetVerdict::Allowed)
        return AttackResult::NotSent;

    m_attack.targetSid = g_pLifeEntityMgr->GetTargetSID();
    CLifeEntity& target = *FindCombatant(m_attack.targetSid);
    if (RefuseIfProtected(target))
        return AttackResult::Unattackable;
    if (!CanAimAt(target))
        return AttackResult::NotSent;
    if (target.GetHP() < 1 || target.GetLifeState() >= LifeState::Dying)
        return AttackResult::Unattackable;
    if (!m_bCombatStance)
        return AttackResult::NotSent;

    // Confusion chooses anew each time, so it walks up to nobody.
    const bool isConfused = HasBuff(BuffKind::Confused);
    Vector3 goal;
    switch (CheckRange(RangeKind::Attack, target, &goal))
    {
    case RangeResult::Unknown: return AttackResult::NotSent;
    // No better cell exists or the target is just within the tolerance, so the blow goes out
    // without the IsInPlaceToAct test.
    case RangeResult::OwnCell:
    case RangeResult::AtEdge: return Strike(target);
    case RangeResult::InRange:
        if (isConfused || IsInPlaceToAct())
            return Strike(target);
        // Near enough but not in place: the walk goes to the centre of the cell the player is in.
        goal = GridCellCentre(GetPosition());
        break;
    case RangeResult::Approach:
        // The range has a value here, since CheckRange would otherwise have returned Unknown. The
        // result is ignored because goal stays usable as a first try, with the target's position
        // as the second.
        AdjustApproachPoint(target.GetPosition(), goal, *GetRange(RangeKind::Attack, &target));
        break;
    }
    if (isConfused)
        m_skillLocks.HoldRequests();
    // A player may wait for a way; a hunt goes on without whom it cannot reach.
    else if (!ApproachTarget(goal, target.GetPosition(), MovePurpose::Attack) && g_AutoHunt.running &&
             !HasBuffFlag())
        return AttackResult::Unattackable;
    return AttackResult::NotSent;
}

AttackResult CMyPlayer::Strike(CLifeEntity& target)
{
    // The server would refuse each blow, and a hunt would ask again and again.
    if (g_AutoHunt.running && !m_duel.running && IsInSafeZone(GetPosition()))
        return AttackResult::Unattackable;

    m_iFollowSid = kNoSid;  // as after a walk up to the target
    LookAt(&target, true);
    m_bAdvanceNow = true;
    m_move.purpose = MovePurpose::Plain;
    BreakOffMove();

    const AttackPlan plan = PlanAttack(*this);
    // Leaves before the granted critical and the combo flag are used up, so both are kept for a
    // later blow. The move has already been broken off by now.
    if (plan.blow == Blow::Throw && !(m_pClassRow && m_pClassRow->ranged))
        return AttackResult::NotSent;
    if (plan.blow == Blow::Sweep)
        CollectAreaTargets();
    else if (plan.blow == Blow::Shot)
        m_iAmmoItemId = plan.ammoItemId;
    else if (plan.blow != Blow::Throw)
        MeasureHitHeight(target);

    // A granted critical is good for one blow: the exchange takes it and leaves 0 for the next.
    m_iCriticalAttack = std::exchange(m_attack.grantedCritical, uint8_t{0});
    target.SetHitStyle(m_iCriticalAttack != 0);
    // Callers that carry a combo on set the flag just before AttackTarget. It is used up here, and
    // a blow without it starts again from 0.
    if (!std::exchange(m_attack.continuesCombo, false))
        m_byAttackCombo = 0;
    m_attack.lastTime = GetElapsedTime();
    m_skillLocks.HoldRequests();
    m_attack.action = ActionOf(plan.blow);

    // The report, if one is wanted, goes out ahead of the blow itself.
    ReportTarget(target.GetSID());
    return SendAttack(plan.blow) ? AttackResult::Sent : AttackResult::NotSent;
}

void CMyPlayer::ReportTarget(int sid)
{
    if (g_pLocalInput->ReportFlag())
        SendCommand(Request(Command::Report).U16(sid));
}

// Attacks again as part of the running combo. Once the target proves unattackable, the selection
// and the waiting click are dropped and the player walks off.
void CMyPlayer::AutoAttackOrReturn()
{
    if (!IsReadyForCommand())
        return;
    m_attack.continuesCombo = true;
    if (AttackTarget() != AttackResult::Unattackable)
        return;

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    SetClickCommand(ClickCommand::None);
    // With a hunting range the walk leads toward the hunt's home. Without one it stays around the
    // present position, within kWanderSpread.
    const std::optional<int> range = g_AutoHunt.Range();
    WalkToward(range ? g_AutoHunt.home : GetPosition(), range.value_or(AutoHunt::kWanderSpread));
}

// ---- The steps of an approach

void CMyPlayer::TickFaceTarget()
{
    const CLifeEntity* target = FindCombatant(m_actionInProgress.targetSid);
    if (!target)
    {
        m_bAdvanceNow = true;
        return;
    }

    LookAt(target, true);
    if (Vector3 position; m_bFalling)
        UpdateFall(position);
    else if (FollowGround(position))
        m_bAdvanceNow = true;
    // Every result but Approach ends the turning, even Unknown, so a missing NPC row cannot hold
    // the player in this step.
    if (CheckRange(RangeKind::Attack, *target) != RangeResult::Approach)
        m_bAdvanceNow = true;
}

void CMyPlayer::TickAttackApproach()
{
    // Read anew on each tick, so selecting another target on the way redirects the attack.
    m_attack.targetSid = g_pLifeEntityMgr->GetTargetSID();
    if (m_attack.targetSid < 0)
        return GoIdle();

    const CLifeEntity* target = FindCombatant(m_attack.targetSid);
    if (!target)
    {
        // The target is gone. If the move cannot be set, the state stays as it is and the next
        // tick tries again.
        if (!SetMove(TrackInPlace()))
            return;
        ReportMove();
        m_actionState = ActionState::Standing;
        return AbandonApproach();
    }

    // In OwnCell there is nowhere nearer to walk to, so neither the move nor the arrival is waited
    // for.
    if (CheckRange(RangeKind::Attack, *target) != RangeResult::OwnCell)
    {
        MoveUpdate();
        if (!m_bArrived)
            return;
    }
    // What it has asked for on the way comes first.
    if (AwaitsAnswer())
        return InterruptMove(true);
    if (IsReadyForCommand() && AttackTarget() == AttackResult::Unattackable)
        GiveUpAttack();
}

// ---- The waiting click

void CMyPlayer::SetClickCommand(ClickCommand command, const std::optional<Vector3>& goal)
{
    // Members not named here fall back to their defaults, skillId and targetSid among them, so a
    // caller must set those after this call.
    m_click = {.command = command, .goal = goal};
}

// The early returns keep the click waiting for a later call. Whatever reaches the end is cleared,
// whether or not its action succeeded.
void CMyPlayer::ExecuteClickCommand()
{
    if (IsMotionLocked() || m_actionState == ActionState::Casting)
        return;

    // Walking and interacting do not wait for an answer from the server.
    if (IsOneOf(m_click.command, ClickCommand::Skill, ClickCommand::Attack) && AwaitsAnswer())
        return;
    if (m_click.command == ClickCommand::Skill && RunClickedSkill())
        return;
    if (m_click.command == ClickCommand::Walk)
        RunClickedWalk();
    else if (m_click.command == ClickCommand::Attack && !m_bCombatStance)
        ToggleStance();
    else if (m_click.command == ClickCommand::Attack)
    {
        m_attack.continuesCombo = true;
        AttackTarget();
    }
    else if (m_click.command == ClickCommand::Interact)
    {
        EndAutoAttack();
        Interact();
    }
    SetClickCommand(ClickCommand::None);
}

// True keeps the click waiting, while false lets ExecuteClickCommand clear it.
bool CMyPlayer::RunClickedSkill()
{
    // The id is zeroed below once the skill has been sent, so a click still kept after that is
    // dropped on the next run.
    if (m_click.skillId == 0)
        return false;

    const SkillTableRow* skill = SkillTable::Find(m_click.skillId);
    if (!skill)
    {
        g_pMsgMgr->ShowWarning(kMsgUnknownSkill);
        return false;
    }
    const LearnedSkill* learned = g_SkillBook.Find(*skill);
    if (!learned)
        return false;
    if (learned->level < skill->minUseLevel)
    {
        g_pMsgMgr->ShowWarning(kMessageSkillLevelTooLow);
        return false;
    }

    // A chosen spot takes precedence: the skill then gets no target at all. Otherwise the clicked
    // target is used, or the selected one if the click named none. The copy keeps the pointer
    // passed on from reaching into m_click.
    const std::optional<Vector3> spot = m_click.goal;
    const int targetSid = m_click.targetSid.value_or(g_pLifeEntityMgr->GetTargetSID());
    const SkillResult result =
        ExecuteSkill(m_click.skillId, spot ? &*spot : nullptr, spot ? kNoSid : targetSid, true);
    if (result == SkillResult::Sent)
        m_click.skillId = 0;
    if (g_AutoHunt.running && g_AutoHuntHooks.skillTried &&
        IsOneOf(result, SkillResult::Refused, SkillResult::Sent))
        g_AutoHuntHooks.skillTried(result);
    // Relies on the order of the enumerators: Waiting and those after it keep the click.
    return result >= SkillResult::Waiting;
}

void CMyPlayer::RunClickedWalk()
{
    const Vector3 goal = GridCellCentre(m_click.goal.value_or(GetPosition()));
    if (goal.Flat() == GetPosition().Flat())
        return;

    // Saved and put back around SetOff, so a clicked walk leaves the followed player as it was.
    const int leaderSid = m_iFollowSid;  // whom the player follows since then
    SetOff(goal);
    m_iFollowSid = leaderSid;
    if (g_pPickDecal)
        g_pPickDecal->SetPosition(goal);
}
