/*
 * Drives the hunt through the hooks in g_AutoHuntHooks. Tick lets Hunt decide whether the hunt may
 * go on, and twice a second at most AutoHuntStep uses items, loots, finds a target and strikes,
 * each stage able to end the step. Start must come first, as it sets the home that all range
 * checks measure from and clears what earlier hunts remembered. Ending takes two stages:
 * RequestStop only asks the server, while Stop restores the player's attack mode. g_AutoHunt and
 * the selected target are shared with the rest of the game, so they are read afresh in each step.
 */
#include "windows/events/AutoHunter.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
constexpr int32_t kMessageLootingPaused = 53173;

constexpr int32_t kGaugePerCent = 60'000;
constexpr int kWeakerByLevels = 10;

// Seconds.
constexpr float kStepInterval = 0.5f;
constexpr float kStopPatience = 3;
constexpr float kStuckAfter = 60;
constexpr float kChasePatience = 3;
constexpr float kFightPatience = 60;
constexpr float kAvoidedFor = 600;

constexpr float kNearestChase = 5;

bool IsInArea(const CLifeEntity& target)
{
    // No range and a range below 1 both let any target pass. Otherwise the distance counts from
    // home, not from the player.
    const int range = g_AutoHunt.Range().value_or(0);
    return range < 1 || target.GetPosition().FlatDistance(g_AutoHunt.home) <= static_cast<float>(range);
}
}  // namespace

CAutoHunter::CAutoHunter() : m_stopRequest(kStopPatience)
{
    g_pAutoHunter = this;
    // The hooks hold this object's address, so the destructor has to clear them before it is gone.
    g_AutoHuntHooks = {.tick = [this] { Tick(); },
                       .skillTried = [this](SkillResult result) { OnAutoFailure(result); },
                       .nextSkill = [this] { return GetNextAutoSkill(); }};
}

CAutoHunter::~CAutoHunter()
{
    g_AutoHuntHooks = {};
    g_pAutoHunter = nullptr;
}

int CAutoHunter::GaugePercent()
{
    // Whole per cent, rounded down: 4,500,000 gives 75, and 59,999 gives 0 although the gauge is
    // not yet empty.
    return g_pMyPlayer->m_info.potency / kGaugePerCent;
}

void CAutoHunter::Start()
{
    // A full hand uses nothing, and the player may go away now.
    CUIItemWndBase::CancelPickedItem();
    g_AutoHunt.home = g_pMyPlayer->GetPosition();
    // The server may say twice that it has begun, and by then the mode is the hunt's.
    if (!g_AutoHunt.running)
        m_savedAttackRepeat = g_pMyPlayer->m_iAttackRepeat;
    m_stopRequest.End();
    m_checkPosition = {};
    m_checkTime = {};
    m_chasedSid = kNoSid;
    m_fought = {kNoSid, 0};
    g_AutoHunt.avoidedUntil.clear();
    m_tries.clear();
    m_timedUse.reset();
    m_homeAskedAt.reset();
    ListSkills();
    g_pMsgMgr->ForgetWarnings();
}

void CAutoHunter::Stop()
{
    m_stopRequest.End();
    // Each step turns repeated attacks on, so they are turned off again only for a player who had
    // single attacks before.
    if (m_savedAttackRepeat == CMyPlayer::kSingleAttack &&
        g_pMyPlayer->m_iAttackRepeat != CMyPlayer::kSingleAttack)
        g_pMyPlayer->ToggleAttackRepeat();
}

void CAutoHunter::RequestStop()
{
    // Hunt comes here every frame while its reason lasts; the pending request decides whether the
    // server is asked again.
    if (m_stopRequest.Begin())
        SendStartStop(false);
}

void CAutoHunter::Tick()
{
    g_pMsgMgr->WarnOnce(true);
    Hunt();
    g_pMsgMgr->WarnOnce(false);
}

void CAutoHunter::Hunt()
{
    const int32_t gauge = g_pMyPlayer->m_info.potency;
    const ZoneTableRow* zone = GetCurrentZone();
    if (IsAnyOpen(while_open::kBlocksItemUse | while_open::kWithAnother) ||
        g_pMyPlayer->m_classChange.presenting)
    {
        RequestStop();
        g_pUIHandler->HideVisible<CUIAuto2>();
    }
    // It may have come to a zone where nobody hunts like this.
    else if (gauge == 0 || !zone || zone->autoHunting != 1)
        RequestStop();
    else if (gauge > 0)
        AutoHuntStep();
}

void CAutoHunter::AutoHuntStep()
{
    const TimePoint now = GetElapsedTime();
    // Between steps only a blow that was put off can still happen.
    if (now < m_nextStep)
        return StrikeBack();
    m_nextStep = now + kStepInterval;
    m_awaitsBlow = false;

    CMyPlayer& me = *g_pMyPlayer;
    if (me.m_iAttackRepeat == CMyPlayer::kSingleAttack)
        me.ToggleAttackRepeat();
    if (!me.m_bCombatStance)
        me.ToggleStance();

    // A player who is still resting does nothing else, not even loot.
    if (!AutoUseItems(now))
        return;
    if (me.m_bMeditating)
        CUIGameInfo::RequestModeToggle();  // it has rested enough
    PickUpLoot();
    // The order matters: a locked motion postpones the check for being stuck, and that check may
    // drop the target before one is looked for.
    if (me.IsMotionLocked() || LeaveIfStuck(now) || !FindTarget())
        return;
    if (AutoSkillStep())
        return;
    // A blow ordered during these motions is put off, and StrikeBack gives it in the first frame
    // that allows it.
    m_awaitsBlow = IsOneOf(me.GetMotion(), Motion::Hit, Motion::Guard);
    if (!m_awaitsBlow)
        me.AutoAttackOrReturn();
}

// Among many enemies the body is free for moments only, and a step seldom meets one.
void CAutoHunter::StrikeBack()
{
    if (m_awaitsBlow && g_pMyPlayer->IsReadyForCommand())
    {
        m_awaitsBlow = false;
        g_pMyPlayer->AutoAttackOrReturn();
    }
}

void CAutoHunter::PickUpLoot()
{
    if (!g_AutoHunt.IsLooting())
        return;

    const bool shopping = g_pUIHandler->IsAnyVisible<CUIZazaCashNew>();
    // The exchange runs each time, so the warning appears once when the shop opens and again only
    // after it has been closed.
    if (!std::exchange(m_lootPaused, shopping) && shopping)
        g_pMsgMgr->ShowWarning(kMessageLootingPaused);
    if (shopping)
        return;

    if (g_pDropedItemMgr)
        g_pDropedItemMgr->AutoPickUp(g_pMyPlayer->GetPosition(), false);
}

bool CAutoHunter::LeaveIfStuck(TimePoint now)
{
    if (now - m_checkTime <= kStuckAfter)
        return false;
    m_checkTime = now;

    const Vector3 position = g_pMyPlayer->GetPosition();
    // Two exact positions, taken more than 60 seconds apart, are compared. Start clears the stored
    // one, so the first check normally just records where the player is.
    if (std::exchange(m_checkPosition, position) != position)
        return false;
    StartOver();
    WalkOn();
    return true;
}

// ---- The target

bool CAutoHunter::FindTarget()
{
    CLifeEntityMgr& characters = *g_pLifeEntityMgr;
    const CMyPlayer& me = *g_pMyPlayer;
    const std::optional<int> range = g_AutoHunt.Range();
    if (characters.GetTargetSID() < 0)
    {
        const float strayed = me.GetPosition().FlatDistance(g_AutoHunt.home);
        // With a range below 1 the hunter never looks for a target itself; it stays at home and
        // fights only what is already selected. With a range of 20, someone 25 away walks back
        // first.
        if (range && (*range < 1 || strayed > static_cast<float>(*range)))
        {
            m_chasedSid = kNoSid;
            WalkHome();
            return false;
        }
        if (!characters.SelectNearestTarget(TargetSearch::Enemy))
        {
            m_fought = {kNoSid, 0};
            ResetAutoFailures(false);
            WalkOn();
            return false;
        }
    }

    const CLifeEntity* target = FindCombatant(characters.GetTargetSID());
    if (target && IsPlayerSid(target->GetSID()) && Spares(*target))
        target = characters.SelectNearestTarget(TargetSearch::Enemy) ? characters.GetTarget() : nullptr;

    // CheckChase comes last because it moves the timers for chase and fight, which should run only
    // for a target that may be attacked.
    const bool isFairGame = target &&
                            ClassifyTarget(target->GetSID(), TargetType::Enemy) == TargetVerdict::Allowed &&
                            CheckChase(*target);
    if (isFairGame && IsInArea(*target))
        return true;
    // The target is dropped in either case. Only one that was fair but outside the area makes the
    // player walk on; otherwise the next step searches again.
    StartOver();
    if (isFairGame)
        WalkOn();
    return false;
}

bool CAutoHunter::Spares(const CLifeEntity& player)
{
    // The gap must be more than 10 levels: a player of level 61 spares level 50 but not 51.
    return g_AutoHunt.options.reaction == AutoHuntOptions::Reaction::FightEquals &&
           g_pMyPlayer->GetLevel() > player.GetLevel() + kWeakerByLevels;
}

void CAutoHunter::StartOver()
{
    g_pLifeEntityMgr->SelectTarget(kNoSid);
    m_chasedSid = kNoSid;
    ResetAutoFailures(false);
    g_pMyPlayer->StopAiming();
}

void CAutoHunter::WalkOn()
{
    const std::optional<int> range = g_AutoHunt.Range();
    // With a range the walk is around home, without one around wherever the player stands, so the
    // hunt can drift.
    g_pMyPlayer->WalkToward(range ? g_AutoHunt.home : g_pMyPlayer->GetPosition(),
                            range.value_or(AutoHunt::kWanderSpread));
}

void CAutoHunter::WalkHome()
{
    CMyPlayer& me = *g_pMyPlayer;
    // Close enough or on the way is enough. When no approach is possible, the click command is
    // dropped and a walk around home is tried instead.
    if (me.GetPosition().FlatDistance(g_AutoHunt.home) <= kTileSize ||
        me.Approach(g_AutoHunt.home, me.m_move.purpose))
        return;
    me.SetClickCommand(ClickCommand::None);
    WalkOn();
}

bool CAutoHunter::CheckChase(const CLifeEntity& target)
{
    const TimePoint now = GetElapsedTime();
    const float distance = target.GetPosition().Distance(g_pMyPlayer->GetPosition());
    if (target.IsNpc())
    {
        m_chasedSid = kNoSid;
        return CheckFight(target);
    }
    if (m_chasedSid != target.GetSID())
    {
        m_chasedSid = target.GetSID();
        // The first distance stays the measure for the whole chase, but is at least 5. A target
        // first seen 8 away must be nearer than 8 at each check, one seen 2 away nearer than 5.
        // Between checks the chase goes on.
        m_chaseDistance = std::max(distance, kNearestChase);
        m_chaseTime = now;
    }
    else if (now - m_chaseTime > kChasePatience)
    {
        m_chaseTime = now;
        return distance < m_chaseDistance;
    }
    return true;
}

bool CAutoHunter::CheckFight(const CLifeEntity& monster)
{
    const TimePoint now = GetElapsedTime();
    const std::pair fought(monster.GetSID(), monster.GetHP());
    // Any change of monster or health restarts the minute, a gain as well as a loss. Unchanged
    // from second 100 to 160, the monster is avoided until second 760.
    if (std::exchange(m_fought, fought) != fought)
        m_foughtSince = now;
    if (now - m_foughtSince < kFightPatience)
        return true;
    g_AutoHunt.avoidedUntil[monster.GetSID()] = now + kAvoidedFor;
    return false;
}
