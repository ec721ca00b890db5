// What the characters in view do, apart from fighting.

#include "base/Clock.h"
#include "packets/PacketHandler.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIHandler.h"
#include "world/LifeEntityMgr.h"
#include "world/MoveController.h"
#include "world/PetMgr.h"
#include "world/Player.h"
#include "world/ShotEffects.h"

namespace
{
enum class BossSub : uint8_t
{
    Health = 1,
    TimeLeft = 2,
    Hide = 3,
};

constexpr float kSnapDistance = 4;

TrackRecord ReadTrack(ByteReader& in)
{
    TrackRecord track{.startTime = GetElapsedTime()};
    track.mode = in.Read<MoveMode>();
    track.start = ReadGroundPoint(in);
    track.end = ReadGroundPoint(in);
    track.speed = ReadSpeed(in);
    track.flag = in.U8();
    return track;
}

// One near coordinate is enough for a move to start where the character is seen.
void SnapStart(TrackRecord& track, const Vector3& position)
{
    if (std::abs(position.x - track.start.x) <= kSnapDistance ||
        std::abs(position.z - track.start.z) <= kSnapDistance)
        track.start = position;
}
}  // namespace

void CPacketHandler::RecvLevelUp(ByteReader& in)
{
    const uint16_t sid = in.U16();
    if (!in.Failed())
        g_pLifeEntityMgr->OnLevelUp(sid);
}

void CPacketHandler::RecvMove(ByteReader& in)
{
    const uint16_t sid = in.U16();
    TrackRecord track = ReadTrack(in);
    CLifeEntity* mover = FindCombatant(sid);
    if (in.Failed() || !mover || IsOwnPet(sid))
        return;

    if (!IsPetSid(sid))
        SnapStart(track, mover->GetPosition());
    if (mover->IsNpc())
        mover->SetPendingMove(track);
    else
        mover->SetMove(track);
    GiveAction(sid, {.type = ActionType::Move, .point = track.end});
}

void CPacketHandler::RecvMoveEx(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const auto mode = in.Read<MoveMode>();
    const Vector3 start = ReadPoint(in);
    const Vector3 end = ReadPoint(in);
    const float speed = ReadSpeed(in);
    const bool afterimage = in.Bool8();
    CHumanEntity* mover = g_pLifeEntityMgr->FindHuman(sid);
    if (in.Failed() || !mover || IsMyPlayerSid(sid))
        return;

    mover->m_fMoveSpeed = speed;
    mover->SetMoveMode(mode == MoveMode::FastRun ? MoveMode::Run : mode);
    if (CPlayer* player = mover->AsPlayer())
        player->m_vJumpTarget = end;
    mover->Mover().MoveTo({MoveKind::Arc, start, end, speed}, GetElapsedTime());
    if (afterimage && ShowsAllAfterimages())
        mover->Model().SetMark();
    GiveAction(sid, {.type = ActionType::LightStep, .point = end});
}

void CPacketHandler::RecvStealth(ByteReader& in)
{
    CLifeEntity* character = g_pLifeEntityMgr->Find(in.U16());
    const uint8_t visible = in.U8();
    if (!in.Failed() && character && visible <= 1)
        character->SetHidden(visible == 0);
}

void CPacketHandler::RecvRest(ByteReader& in)
{
    CLifeEntity* character = g_pLifeEntityMgr->Find(in.U16());
    const bool on = in.Bool8();
    if (!in.Failed() && character && !character->IsMyPlayer())
        character->SetCombatStance(on, false);
}

void CPacketHandler::RecvNpcShareBars(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const auto shares = in.Read<std::array<uint16_t, 3>>();
    if (!in.Failed() && sid == g_pLifeEntityMgr->GetTargetSID())
        g_pUIHandler->GetUINPC_HP()->SetShareBars(shares[0], shares[1], shares[2]);
}

void CPacketHandler::RecvBossHP(ByteReader& in)
{
    switch (in.Read<BossSub>())
    {
    case BossSub::Health:
    {
        in.Skip(2);
        const uint32_t maximum = in.U32();
        const uint32_t current = in.U32();
        if (in.Failed())
            return;
        g_pUIHandler->GetUIBossNPC_HP()->SetHP(maximum, current);
        break;
    }
    case BossSub::TimeLeft:
    {
        const uint32_t seconds = in.U32();
        if (in.Failed())
            return;
        g_pUIHandler->GetUIBossNPC_HP()->SetTime(seconds);
        break;
    }
    case BossSub::Hide: return g_pUIHandler->HideExisting<CUIBossNPC_HP>();
    default: return;
    }
    if (!g_pUIHandler->IsAnyVisible<CUIBossNPC_HP>())
        g_pUIHandler->GetUIBossNPC_HP()->SetVisible(true);
}

void CPacketHandler::RecvPetButtons(ByteReader& in)
{
    g_pUIHandler->GetUIPetStateButton()->OnPacket(in);
}

void CPacketHandler::RecvPetRename(ByteReader& in)
{
    in.Skip(1);
    if (ReadResult(in))
        g_pUIHandler->HideExisting<CUIItemPetRename>();
}
