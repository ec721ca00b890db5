#include "windows/shell/UIMyStateButton.h"

#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMenuSlot.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
constexpr int32_t kPictureRows[] = {39, 40, 43, 47};
constexpr int32_t kTextRunTip = 706;

constexpr int32_t kMessageArtTooLow = 10098;
constexpr int32_t kMessageFollowing = 10114;
constexpr int32_t kMessageClassHasNoLightStep = 53228;

constexpr int kSingleAttack = 1;
constexpr int kLightStepLevel = 80;
constexpr int kLightStepArtLevel = 10;

bool IsAtBoardGame()
{
    return g_pUIHandler->IsAnyVisible<CUIBoardGame>();
}

bool RefuseWhileFollowing()
{
    if (g_pMyPlayer->m_iFollowSid == kNoSid)
        return false;
    Refuse(kMessageFollowing);
    return true;
}

// Nothing forces a player who carries something.
bool IsHeldByMove(bool forced)
{
    return g_pMyPlayer->IsBusy() && (!forced || g_pMyPlayer->IsCarrying());
}

void Walk()
{
    g_pMyPlayer->SetRunLevel(RunLevel::None, false);
}
}  // namespace

CUIMyStateButton::CUIMyStateButton()
{
    for (UIPtr<CUIMenuSlot>& slot : m_pMenuSlot)
        slot = MakeUI<CUIMenuSlot>();
}

bool CUIMyStateButton::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_pIcon = ChildBinder(*this, "CUIMyStateButton").Controls<kButtonCount>("icon_%d");
    SetTooltip(StateButton::Run, GetUIString(kTextRunTip));
    return true;
}

void CUIMyStateButton::LoadMenuSlots()
{
    for (size_t i = 0; i < kButtonCount; ++i)
    {
        const BottomMenuRow* row = BottomMenuTable::Find(kPictureRows[i]);
        if (!row || row->text == "null")
            continue;

        CUIMenuSlot& slot = *m_pMenuSlot[i];
        slot.Init(this);
        slot.LoadFromFile(row->text);
        slot.SetEnabled(false);  // the button under it shows the tooltip
        slot.SetOn(m_bState[i]);
        slot.SetImagePos(m_pIcon[i]->GetPos());
    }
}

void CUIMyStateButton::SetButtonState(StateButton button, bool on)
{
    const auto index = static_cast<size_t>(button);
    m_bState[index] = on;
    m_pMenuSlot[index]->SetOn(on);
}

void CUIMyStateButton::SetTooltip(StateButton button, std::string_view text)
{
    m_pIcon[static_cast<size_t>(button)]->SetTooltipText(text);
}

MouseResult CUIMyStateButton::MouseProc(MouseFlags flags, Point point, Point previous)
{
    for (size_t i = 0; i < kButtonCount; ++i)
    {
        if (TakesMouse() && (flags & mouse::kLeftPress) && m_pIcon[i]->IsIn(point))
        {
            OnStateClick(static_cast<StateButton>(i));
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMyStateButton::OnStateClick(StateButton button)
{
    if (g_pUIHandler->IsAnyVisible<CUIPersonShop>())
        Refuse(kMessageFinishFirst);
    else if (button == StateButton::Run)
        OnButton0(false);
    else if (button == StateButton::LightStep)
        ToggleMoveMode(false);
    else if (button == StateButton::AttackRepeat)
        OnButton2();
}

void CUIMyStateButton::OnButton0(bool forced)
{
    CMyPlayer& me = *g_pMyPlayer;
    const ZoneTableRow* zone = GetCurrentZone();
    if ((zone && zone->byMove == zone_move::kWalkingOnly) || RefuseWhileFollowing())
        return;
    if (IsAtBoardGame())
    {
        Walk();
        return SetButtonState(StateButton::Run, false);
    }

    if (me.m_moveMode == MoveMode::Run)
    {
        Walk();
        SetButtonState(StateButton::Run, false);
    }
    else if (me.m_moveMode != MoveMode::Walk)
        return RunAfterLightStep(forced);
    else if (me.IsRiding())
        return SetButtonState(StateButton::Run, false);
    else if (g_SkillBook.GetMovementLevel() <= 0)
        return;
    else
    {
        me.SetRunLevel(CPlayer::GetLearnedRunLevel(), true);
        ShowPace(StateButton::Run);
    }

    // The move that is under way has the old speed.
    if (IsHeldByMove(forced))
        SendCommand(Request(Command::Move, MoveReport::StopNow));
}

void CUIMyStateButton::RunAfterLightStep(bool forced)
{
    CMyPlayer& me = *g_pMyPlayer;
    if (me.m_moveMode == MoveMode::LightStep ? IsHeldByMove(forced) : !forced || me.IsCarrying())
        return;

    const bool runs = CPlayer::GetLearnedRunLevel() > RunLevel::Low;
    me.SetRunLevel(runs ? RunLevel::Low : RunLevel::None, runs);
    ShowPace(StateButton::Run);
}

void CUIMyStateButton::ToggleMoveMode(bool forced)
{
    CMyPlayer& me = *g_pMyPlayer;
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone)
        return;
    WriteLog("zone({})  byMove({})", zone->id, zone->byMove);
    if (zone->byMove <= zone_move::kNoLightStep)
        return;
    if (IsClassLine4(me.m_iClass))
    {
        Refuse(kMessageClassHasNoLightStep);
        return;
    }

    WriteLog("through");
    if (IsAtBoardGame())
        return LeaveLightStep();
    if (RefuseWhileFollowing() || !(me.IsRiding() || g_SkillBook.MovementArt()) || IsHeldByMove(forced))
        return;

    if (me.m_moveMode == MoveMode::LightStep)
        return LeaveLightStep();
    if (me.m_moveMode != MoveMode::Walk && me.m_moveMode != MoveMode::Run)
        return;
    if (!me.IsRiding())
        EnterLightStep();
    else if (!me.m_bCombatStance)
        LeaveLightStep();
}

void CUIMyStateButton::EnterLightStep()
{
    CMyPlayer& me = *g_pMyPlayer;
    if (me.GetLevel() < kLightStepLevel)
        return OnButton0(false);
    if (g_SkillBook.GetMovementLevel() < kLightStepArtLevel)
    {
        Refuse(kMessageArtTooLow);
        return;
    }

    me.m_iMyMoveMode = RunLevel::High;
    me.SetMoveMode(MoveMode::LightStep);
    ShowPace(StateButton::LightStep);
}

void CUIMyStateButton::LeaveLightStep()
{
    Walk();
    SetButtonState(StateButton::LightStep, false);
}

void CUIMyStateButton::ShowPace(StateButton lit)
{
    for (const StateButton button : {StateButton::Run, StateButton::LightStep})
        SetButtonState(button, button == lit);
}

void CUIMyStateButton::OnButton2()
{
    if (IsAtBoardGame())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    const bool repeat = me.m_iAttackRepeat == kSingleAttack;
    SetButtonState(StateButton::AttackRepeat, repeat);
    me.m_iAttackRepeat = repeat ? CMyPlayer::kRepeatingAttack : kSingleAttack;
    if (!repeat)
    {
        me.m_attack.repeats = false;
        me.m_skillLocks.ready = true;
    }
}

void CUIMyStateButton::RequestStateToggle()
{
    CMyPlayer& me = *g_pMyPlayer;
    if (IsMeditationMotion(me.GetMotion()) || me.m_bActionLoop || IsAtBoardGame() ||
        me.GetActionState() == ActionState::LightStep)
        return;

    const bool draw = !me.m_bCombatStance;
    SendCommand(Request(Command::Rest, draw));
    me.SetCombatStance(draw, false);
}
