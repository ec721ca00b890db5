/*
 * Runs the local player's frame: the class change and fury come first, then the orders, and
 * casting, CPlayer::Tick, the duel and the automatic walk follow. Outside the main game just the
 * base class ticks and draws. TickOrders settles approach, target, click command and auto attack
 * in that order, and its false result cuts the rest of the frame short.
 */
#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"
#include "world/player/Relations.h"

namespace
{
constexpr float kMountLookAhead = 5;
}  // namespace

void CMyPlayer::Tick()
{
    // The player outlasts a zone, and the zone's grid.
    Mover().SetGrid(g_pPathGrid);
    if (!g_bInMainGame)
        return CPlayer::Tick();

    m_classChange.Tick();
    m_fury.Tick();
    // A dying or dead player takes no orders, but the rest of its frame still runs.
    if (!IsDyingOrDead() && !TickOrders())
        return;
    m_casting.Tick();
    CPlayer::Tick();
    m_duel.Tick();
    m_autoMove.Tick();
}

void CMyPlayer::Render()
{
    CPlayer::Render();
    if (g_bInMainGame)
        m_duel.Render();
}

// ---- What the player has been told to do

bool CMyPlayer::IsTiedToPlace() const
{
    return IsStallShown() || g_PlayerHooks.isTrading();
}

bool CMyPlayer::TickOrders()
{
    // This is repeated every frame while a stall or a trade is open, so a click made meanwhile is
    // dropped as well.
    if (IsTiedToPlace())
    {
        EndAutoAttack();
        SetClickCommand(ClickCommand::None);
        if (IsInSpecialAction())
            m_move.purpose = MovePurpose::Plain;  // it stops there
    }
    if (FindBuff(BuffKind::Confused))
        g_pLifeEntityMgr->SelectTarget(kNoSid);

    if (g_AutoHunt.running && g_AutoHuntHooks.tick)
        g_AutoHuntHooks.tick();
    TickApproach();
    if (!KeepTarget())
        return false;

    CarryMount();
    if (m_click.command != ClickCommand::None)
        ExecuteClickCommand();
    TickAutoAttack();
    CheckAreaRequest();
    return true;
}

void CMyPlayer::TickApproach()
{
    if (IsErrandOver())
    {
        m_bAdvanceNow = true;
        return;
    }
    switch (m_actionState)
    {
    case ActionState::Approaching: return TickFaceTarget();
    case ActionState::Jumping: return TickJump();
    case ActionState::ApproachToAttack: return TickAttackApproach();
    case ActionState::ApproachToInteract: return TickInteractApproach();
    case ActionState::ApproachToCast: return TickSkillApproach();
    default: return;
    }
}

// True lets the frame go on, as it does with no target, a negative sid. A target that has vanished
// is deselected, ends the repeated attack and costs the rest of this frame.
bool CMyPlayer::KeepTarget()
{
    const int sid = g_pLifeEntityMgr->GetTargetSID();
    if (sid < 0)
        return true;
    if (const CLifeEntity* target = FindEntity(sid))
        return CheckTargetInView(target);

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    m_attack.repeats = false;
    return false;
}

void CMyPlayer::CarryMount()
{
    if (!IsRiding() || !GetMount())
        return;
    GetMount()->SetPosition(GetPosition());
    // The mount looks at a point 5 units ahead of the rider, and so faces the same way.
    GetMount()->LookAtPos(GetPosition() + GetDirection() * kMountLookAhead, true);
}

void CMyPlayer::TickAutoAttack()
{
    if (!m_attack.repeats || g_AutoHunt.running || m_actionState == ActionState::ApproachToAttack)
        return;
    // Confusion chooses somebody for each blow.
    const bool hasFoe =
        HasBuff(BuffKind::Confused) ||
        ClassifyTarget(g_pLifeEntityMgr->GetTargetSID(), TargetType::Enemy) == TargetVerdict::Allowed;
    if (!m_bCombatStance || !hasFoe)
        return EndAutoAttack();
    // Here the attack merely waits and stays switched on, unlike above, where a lost stance or foe
    // ends it.
    if (!IsReadyForCommand() || m_skillLocks.request || IsUsingSkill())
        return;

    // Each frame tries again, but the player is told once of what holds it.
    if (const bool isHeld = IsHeldFast(); std::exchange(m_attack.isHeld, isHeld) && isHeld)
        return;
    // The exchange above returns last frame's value: the first held frame still gets here and
    // tries its blow, the following ones return, and once free the attack goes on.
    m_attack.continuesCombo = true;
    if (AttackTarget() == AttackResult::Unattackable)
        GiveUpAttack();
}
