// How the local player comes to a clean stand after a death, a move by the server or in another zone.

#include "net/EntryWait.h"
#include "net/commands/TechniqueCommands.h"
#include "ui/Invitations.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"

void CMyPlayer::ResetToStand()
{
    DropOrders();
    StandUpFromMeditation();
    m_bArrived = true;
    m_bFalling = false;

    ClearMotionQueue();
    ClearClipQueue();
    StopStateFX(StateSlot::MoveTrail);
    if (GetMotion() == Motion::None)  // it has yet to do anything
        m_motion = {Motion::Stand};
    QueueMotion(Motion::Stand, true);
    UpdateMotion();
}

void CMyPlayer::ForcedStop()
{
    g_Invitations.Decline(Invitation::Duel);
    if (m_casting.IsCastingBarShown())
        m_casting.CancelCasting(false);
    DropOrders();
    m_stateLights.Set(StateButton::Run, false);
    m_stateLights.Set(StateButton::LightStep, false);

    // Behind a stall it would never fall.
    ShowMarketStall(false);
    ReloadModel();
    GiveAction({ActionType::Die});
}

void CMyPlayer::Revive()
{
    m_iRevivalMenu = 0;
    if (!IsDyingOrDead())
        return;
    m_lifeState = LifeState::Normal;
    ResetToStand();
    RefreshStateFX();
}

// What it was told to do, and what was to come of it.
void CMyPlayer::DropOrders()
{
    if (m_classChange.presenting)
        m_classChange.EndClassChange();
    m_casting.CancelCasting(true);
    StopAiming();
    SetClickCommand(ClickCommand::None);
    EndAutoAttack();
    m_AttackSync.Clear();
    m_skillInHand.needsOtherWeapon = false;
    m_interaction.pickUp.End();
    m_move.purpose = MovePurpose::Plain;
    m_iFollowSid = kNoSid;
    m_autoMove.StopAutoMove();
    EndTravel();
    StopMoveHere();
}

void CMyPlayer::EndTravel()
{
    m_bReturning = false;
    m_travel.End();
}

void CMyPlayer::StandUpFromMeditation()
{
    if (!m_bMeditating)
        return;
    // On the way to another zone the request is held back, and the arrival comes here again.
    m_bMeditating = !SendCommand(Request(Command::TechniqueEquip, TechniqueEquipSub::Stance).U8(false));
    StopStateFX(StateSlot::Meditation);
}
