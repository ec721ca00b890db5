// Walking up to a dropped item, an NPC, a companion or a house, and using it.

#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/HouseCommands.h"
#include "ui/UIMsgBox.h"
#include "world/Conversation.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/PlayerHooks.h"
#include "world/player/Relations.h"
#include "world/player/WalkUpTo.h"

#include <fmt/format.h>

namespace
{
constexpr float kTalkingApproach = 8;
constexpr float kFocusLift = 0.7f;

// The player may have selected somebody else since.
CLifeEntity* FindPartner(const Interaction& interaction)
{
    const int sid = interaction.targetSid;
    // A companion's sid must pass IsCompanionSid before it is looked up, so a sid of another sort
    // gives null rather than some other entity.
    if (interaction.kind == InteractKind::Companion)
        return IsCompanionSid(sid) ? FindEntity(sid) : nullptr;
    return g_pLifeEntityMgr->Find(sid);
}

// The yaw that is sent along with the motion: for harvesting, from the player towards the house;
// for sitting or lying, the house's own, whichever side the player comes from.
float AngleForUsing(const CHouseEntity& house, const Vector3& from)
{
    switch (static_cast<HouseMotion>(house.GetRow()->motion))
    {
    case HouseMotion::Harvest:
    case HouseMotion::SecondHarvest: return YawTowards((house.GetPosition() - from).Flat().Normalized());
    case HouseMotion::Sit:
    case HouseMotion::LieDown: return house.GetYaw();
    default: return 0;
    }
}
}  // namespace

void WalkUpTo(InteractKind kind, int targetSid, const Vector3& position, int objectType)
{
    // The target is recorded first, since Interact takes no arguments and reads everything from
    // m_interaction.
    g_pMyPlayer->SetInteractTarget(kind, targetSid, position, objectType);
    g_pMyPlayer->Interact();
}

void CMyPlayer::SetInteractTarget(InteractKind kind, int targetSid, const Vector3& position, int objectType)
{
    m_interaction.kind = kind;
    m_interaction.targetSid = targetSid;
    m_interaction.position = position;
    m_interaction.objectType = objectType;
}

// Serves both as the start and as the end of a walk. Out of range it sets the approach going, and
// TickInteractApproach calls it again on arrival, when the same checks let the action through.
void CMyPlayer::Interact()
{
    // While a motion locks the player the wish is kept as a click command, which TickOrders takes
    // up in a later frame.
    if (IsMotionLocked())
        return SetClickCommand(ClickCommand::Interact);
    // An object on the ground is handled by its recorded position alone, without an entity to look
    // up.
    if (m_interaction.kind == InteractKind::GroundObject)
        return ReachForGroundObject();

    const CLifeEntity* target = FindPartner(m_interaction);
    if (!target)
        return;
    if (m_interaction.kind != InteractKind::House)
        return TalkTo(*target);

    if (Vector3 goal; CheckRange(RangeKind::Interaction, *target, &goal) == RangeResult::Approach)
    {
        ApproachTarget(goal, target->GetPosition(), MovePurpose::Interaction);
        return;
    }

    // The goal is reached, so the walk must no longer count as an errand.
    m_move.purpose = MovePurpose::Plain;
    // UseHouse dereferences the row without a test of its own, so this check has to come before
    // it.
    if (const auto* house = dynamic_cast<const CHouseEntity*>(target); house && house->GetRow())
        UseHouse(*house);
}

void CMyPlayer::ReachForGroundObject()
{
    if (Vector3 goal;
        CheckRange(RangeKind::Interaction, m_interaction.position, nullptr, &goal) == RangeResult::Approach)
    {
        ApproachTarget(goal, m_interaction.position, MovePurpose::Interaction);
        return;
    }

    m_move.purpose = MovePurpose::Plain;
    // Nothing is asked for while pickUp is set, so further clicks do not repeat the request.
    if (!m_interaction.pickUp)
        GiveAction({.type = ActionType::PickUp,
                    .targetSid = m_interaction.targetSid,
                    .point = m_interaction.position});
}

void CMyPlayer::TalkTo(const CLifeEntity& partner)
{
    if (!IsInReach(partner))
    {
        const Vector3& place = partner.GetPosition();
        // The goal lies 8 units short of the partner, on the player's side: from x = 0 to a
        // partner at x = 20 that is x = 12, then moved to the centre of its grid cell.
        Vector3 goal = GridCellCentre(place - (place - GetPosition()).Flat().Normalized() * kTalkingApproach);
        // The centre of that cell may lie just out of reach.
        AdjustApproachPoint(place, goal, kTalkingDistance);
        ApproachTarget(goal, place, MovePurpose::Interaction);
        return;
    }

    if (!partner.GetNpcRow())
        return;
    m_move.purpose = MovePurpose::Plain;
    // His speech would begin anew with every click.
    if (partner.GetSID() == m_interaction.talkPartnerSid && g_PlayerHooks.isSpokenTo())
        return;
    // What the last villager wanted to be paid is not agreed to here.
    if (g_pMsgBox)
        g_pMsgBox->DropQuestions(Asker::Npc);
    // The camera turns to the partner when the request was sent, and not when SendTalk refuses.
    if (!g_bFullScreenTalk && SendTalk(partner.GetSID()))
        g_pGameEng->SetFocus(partner.GetMidPos() + Vector3{0, kFocusLift, 0}, partner.GetDirection());
}

// Motion and function are separate, and a row with both sends two requests. The motion is for the
// owner alone, while the function also works for visitors of an open house and in the invisible GM
// mode.
void CMyPlayer::UseHouse(const CHouseEntity& house) const
{
    const HouseTableRow& row = *house.GetRow();
    const int sid = house.GetSID();
    const bool isMine = g_OwnHouse.Is(house.m_iHouseId);

    if (row.motion != 0 && isMine)
    {
        const float angle = AngleForUsing(house, GetPosition());
        Send(Request(Command::House, HouseSub::Motion).I32(sid).I32(GetSID()).I32(row.motion).F32(angle));
        g_pMsgMgr->Trace(fmt::format(
            "Send : SUB_HOUSE_MOTION : dwSocketID({}), dwActorID({}),dwMotion({}), fAngle({:.3f})", sid,
            GetSID(), row.motion, angle));
    }
    if (row.function != 0 && (isMine || house.m_bOpenToVisitors || m_byGMMode == GMMode::Invisible))
    {
        Send(Request(Command::House, HouseSub::Function).I32(sid).I32(row.functionValue).I32(row.function));
        g_pMsgMgr->Trace(
            fmt::format("Send : SUB_HOUSE_FUNCTION : dwSocketID({}), dwFunction({})", sid, row.function));
    }
}

void CMyPlayer::TickInteractApproach()
{
    const bool isOnGround = m_interaction.kind == InteractKind::GroundObject;
    const CLifeEntity* target = isOnGround ? nullptr : FindPartner(m_interaction);
    // Past this point a null target means an object on the ground, and as that is never talked to,
    // the dereference below has a target.
    if (!isOnGround && !target)
        return AbandonApproach();

    const bool talks = IsOneOf(m_interaction.kind, InteractKind::Npc, InteractKind::Companion);
    if (talks ? IsInReach(*target)
              : CheckRange(RangeKind::Interaction, m_interaction.position, target) != RangeResult::Approach)
    {
        // Both flags are set before Interact, so that the approach is over by the time the action
        // is given.
        m_bAdvanceNow = m_bArrived = true;
        return Interact();
    }

    // Whoever has moved on meanwhile is followed.
    MoveUpdate();
    // The walk may end although the partner has moved off again; Interact then measures anew and
    // starts another approach.
    if (m_bArrived)
        Interact();
}

void CMyPlayer::AbandonApproach()
{
    m_bAdvanceNow = m_bArrived = true;
    m_move.purpose = MovePurpose::Plain;
}
