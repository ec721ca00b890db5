// What the local player does beyond any other player when a motion begins or it dies.

#include "data/rows/BuffRows.h"
#include "net/PacketFields.h"
#include "net/commands/PetCommands.h"
#include "ui/Pending.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayerHooks.h"
#include "world/player/Relations.h"

#include <algorithm>

// Adds to the base class what only the local player does when a motion begins or when it dies. The
// base handling runs first in both cases; then a motion may cast the skill in hand, ask for a
// pick-up or advance the class change, and death clears selection, pace, mount, pet and pending
// matters.
void CMyPlayer::ProcessMotion()
{
    CPlayer::ProcessMotion();
    switch (GetMotion())
    {
    case Motion::PendingSkill: ExecuteSkill(m_skillInHand.id, nullptr, m_skillInHand.targetSid, true); break;
    case Motion::PickUp: RequestPickUp(); break;
    case Motion::ClassChangeStart:
    case Motion::ClassChangeEffect:
    case Motion::ClassChangeEnd: m_classChange.StepClassChange(GetMotion()); break;
    default: break;
    }
}

// The dying hook runs before this cleanup and the died hook after it, so only the second finds the
// selection cleared and the pending matters ended.
void CMyPlayer::Die()
{
    CPlayer::Die();
    g_PlayerHooks.dying();

    m_bHitFlash = false;
    g_pLifeEntityMgr->SelectTarget(kNoSid);

    SetMoveMode(MoveMode::Walk);
    m_runLevel = RunLevel::None;
    if (IsRiding())
        Dismount(false);
    if (g_OwnPet.isOut)
        Send(Request(Command::PetButtons, PetSub::PutAway));

    Pending::EndAll();
    g_PlayerHooks.died();
}
