// How the local player moves and attacks, as it has chosen by buttons and keys.

#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "world/CurrentZone.h"
#include "world/GameBoards.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
// Switches the local player between walking, running and the light step, and turns attack
// repetition and the combat stance on or off. Each change of pace has to keep three things in
// step: the move mode, the run level and the button lights. The toggles first pass the zone's
// rule, the game board, following and any move under way, and only then change the pace.
// ApplyZoneMoveRule works the other way round and lowers a pace that the current zone does not
// allow.
constexpr int32_t kMessageArtTooLow = 10098;
constexpr int32_t kMessageClassHasNoLightStep = 53228;

constexpr int kLightStepLevel = 80;
constexpr int kLightStepArtLevel = 10;

// Shows its warning as it answers, so callers test it after their silent refusals. Otherwise the
// player would be told of following when something else stood in the way.
bool RefuseWhileFollowing(const CMyPlayer& me)
{
    if (me.m_iFollowSid == kNoSid)
        return false;
    g_pMsgMgr->ShowWarning(kMessageNotWhileFollowing);
    return true;
}

// Nothing forces a player who carries something.
bool IsHeldByMove(const CMyPlayer& me, bool forced)
{
    return me.IsBusy() && (!forced || me.IsCarrying());
}
}  // namespace

// ---- Walking and running

void CMyPlayer::ToggleRun(bool forced)
{
    // A missing zone row bars nothing here, whereas ToggleLightStep gives up without one.
    const ZoneTableRow* zone = GetCurrentZone();
    if (IsLeaping() || (zone && zone->byMove == zone_move::kWalkingOnly) || RefuseWhileFollowing(*this))
        return;
    if (g_AtGameBoard)
        return FallBackToWalk(StateButton::Run);

    if (m_moveMode == MoveMode::Run)
        FallBackToWalk(StateButton::Run);
    else if (m_moveMode != MoveMode::Walk)
        return RunAfterLightStep(forced);
    else if (IsRiding())
        return m_stateLights.Set(StateButton::Run, false);
    else if (g_SkillBook.GetMovementLevel() <= 0)
        return;
    else
    {
        SetRunLevel(GetLearnedRunLevel(), true);
        LightPace(StateButton::Run);
    }

    // The move that is under way has the old speed.
    if (!IsHeldByMove(*this, forced))
        return;
    // The stop is reported before the automatic move sets off again, so that the new way starts at
    // the new speed. A forced change for someone who carries nothing has returned above and skips
    // this.
    ReportMove(MoveReport::StopNow);
    m_autoMove.SetOffAgain();
}

void CMyPlayer::RunAfterLightStep(bool forced)
{
    // On the light step, only a move that holds the player prevents the change. In other modes it
    // needs force, and nothing may be carried.
    if (m_moveMode == MoveMode::LightStep ? IsHeldByMove(*this, forced) : !forced || IsCarrying())
        return;

    // The learned level decides only whether the player runs at all. Even a higher one gives Low
    // here, while ToggleRun from walking uses the learned level itself.
    const bool runs = GetLearnedRunLevel() > RunLevel::Low;
    SetRunLevel(runs ? RunLevel::Low : RunLevel::None, runs);
    LightPace(StateButton::Run);
}

void CMyPlayer::FallBackToWalk(StateButton out)
{
    SetRunLevel(RunLevel::None, false);
    m_stateLights.Set(out, false);
}

void CMyPlayer::LightPace(StateButton lit)
{
    for (const StateButton button : {StateButton::Run, StateButton::LightStep})
        m_stateLights.Set(button, button == lit);
}

void CMyPlayer::ApplyZoneMoveRule()
{
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone)
        return;

    const bool onLightStep = m_moveMode == MoveMode::LightStep;
    // Where only walking is allowed, both faster modes drop to a walk. Where just the light step
    // is barred, it drops to a run at Low and a runner is left alone.
    const bool mustWalk =
        zone->byMove == zone_move::kWalkingOnly && (onLightStep || m_moveMode == MoveMode::Run);
    const bool mustRun = zone->byMove == zone_move::kNoLightStep && onLightStep;
    if (!mustWalk && !mustRun)
        return;

    SetRunLevel(mustRun ? RunLevel::Low : RunLevel::None, mustRun);
    if (onLightStep)
        m_stateLights.Set(StateButton::LightStep, false);
    m_stateLights.Set(StateButton::Run, mustRun);
}

// ---- The light step

void CMyPlayer::ToggleLightStep(bool forced)
{
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone)
        return;
    WriteLog("zone({})  byMove({})", zone->id, zone->byMove);
    // Compares by order, not equality: every rule value up to kNoLightStep bars the light step, so
    // the numbering of the zone rules matters.
    if (zone->byMove <= zone_move::kNoLightStep)
        return;
    if (IsClassLine4(m_iClass))
        return g_pMsgMgr->ShowWarning(kMessageClassHasNoLightStep);

    WriteLog("through");
    if (g_AtGameBoard)
        return FallBackToWalk(StateButton::LightStep);
    if (RefuseWhileFollowing(*this) || !(IsRiding() || g_SkillBook.MovementArt()) ||
        IsHeldByMove(*this, forced))
        return;

    if (m_moveMode == MoveMode::LightStep)
        return FallBackToWalk(StateButton::LightStep);
    if (m_moveMode != MoveMode::Walk && m_moveMode != MoveMode::Run)
        return;
    // A rider never enters the light step here. Outside the combat stance the pace falls back to a
    // walk, and in the stance nothing happens.
    if (!IsRiding())
        EnterLightStep();
    else if (!m_bCombatStance)
        FallBackToWalk(StateButton::LightStep);
}

void CMyPlayer::EnterLightStep()
{
    // The level is tested before the art. At level 79 the button works like the run button and
    // gives no warning; at 80 with art level 9 the warning appears.
    if (GetLevel() < kLightStepLevel)
        return ToggleRun(false);
    if (g_SkillBook.GetMovementLevel() < kLightStepArtLevel)
        return g_pMsgMgr->ShowWarning(kMessageArtTooLow);

    m_runLevel = RunLevel::High;
    SetMoveMode(MoveMode::LightStep);
    LightPace(StateButton::LightStep);
}

// ---- Attacking

void CMyPlayer::ToggleAttackRepeat()
{
    if (g_AtGameBoard)
        return;

    const bool repeat = m_iAttackRepeat == kSingleAttack;
    m_stateLights.Set(StateButton::AttackRepeat, repeat);
    m_iAttackRepeat = repeat ? kRepeatingAttack : kSingleAttack;
    // Switching off also ends a repetition that is running. Switching on starts nothing until the
    // next StartAttack.
    if (!repeat)
        m_attack.repeats = false;
}

void CMyPlayer::ToggleStance()
{
    if (!GivesWayTo(ActionType::DrawWeapon) || IsMeditationMotion(GetMotion()) || m_bMeditating ||
        g_AtGameBoard || GetActionState() == ActionState::Casting)
        return;

    const bool draw = !m_bCombatStance;
    // The stance changes locally as soon as the command has gone out, and stays as it was if
    // sending fails.
    if (SendCommand(Request(Command::Rest, draw)))
        SetCombatStance(draw, false);
}
