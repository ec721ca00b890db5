// What the characters in view do, apart from fighting.

#include "base/Clock.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/movement/Following.h"
#include "world/movement/MoveAction.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
enum class BossSub : uint8_t
{
    Health = 1,
    TimeLeft = 2,
    Hide = 3,
};

constexpr float kSnapDistance = 4;

// A fast run is shown as any other run.
MoveMode ShownModeOf(MoveMode mode)
{
    return mode == MoveMode::FastRun ? MoveMode::Run : mode;
}

// Up to its flag, which not every move has.
TrackRecord ReadTrack(ByteReader& in)
{
    TrackRecord track{.startTime = GetElapsedTime()};
    track.mode = in.Read<MoveMode>();
    track.start = ReadGroundPoint(in);
    track.end = ReadGroundPoint(in);
    track.speed = ReadSpeed(in);
    return track;
}

// One near coordinate is enough for a move to start where the character is seen.
void SnapStart(TrackRecord& track, const Vector3& position)
{
    if (std::abs(position.x - track.start.x) <= kSnapDistance ||
        std::abs(position.z - track.start.z) <= kSnapDistance)
        track.start = position;
}

// The point of the reported way that is nearest to where the mover is seen.
Vector3 NearestOnWay(const TrackRecord& track, const Vector3& position)
{
    const Vector3 way = (track.end - track.start).Flat();
    const Vector3 direction = way.Normalized();
    const float gone = direction.Dot((position - track.start).Flat());
    return track.start + direction * std::clamp(gone, 0.0f, way.Magnitude());
}

// The reports of a player or a pet take now longer, now shorter. None of them is to make it hop, least of all
// back to where it has been.
void GoOnFrom(TrackRecord& track, const Vector3& position)
{
    constexpr float kArrived = 0.5f;
    const Vector3 way = (track.end - track.start).Flat();
    const Vector3 left = (track.end - position).Flat();
    const bool isAhead = left.Dot(way) > 0 || (way != Vector3{} && left.Magnitude() < kArrived);
    if (!isAhead || !IsSameStart(NearestOnWay(track, position), position))
        return;
    track.start = position;
    track.startTime = track.startTime - g_fFrameTime;  // where it was in the last frame
}

// The afterimage comes last, as an earlier one ends with the motion that is interrupted.
void MoveOn(CLifeEntity& mover, ActionType type, const Vector3& goal, bool afterimage)
{
    const bool moves = g_pLifeEntityMgr->SetActionOf(mover.GetSID(), {.type = type, .point = goal});
    if (moves && afterimage && ShowsAllAfterimages())
        mover.Model().SetMark();
}

CUIBossNPC_HP& ShowBossWindow()
{
    CUIBossNPC_HP& window = *g_pUIHandler->GetUIBossNPC_HP();
    if (!window.IsVisible())
        window.SetVisible(true);
    return window;
}

void RecvBossHealth(ByteReader& in)
{
    in.Skip(2);
    const uint32_t maximum = in.U32();
    const uint32_t current = in.U32();
    if (!in.Failed())
        ShowBossWindow().SetHP(maximum, current);
}

void RecvBossTime(ByteReader& in)
{
    const uint32_t seconds = in.U32();
    if (!in.Failed())
        ShowBossWindow().SetTime(seconds);
}

void RecvLevelUp(ByteReader& in)
{
    const uint16_t sid = in.U16();
    if (!in.Failed() && g_pLifeEntityMgr->OnLevelUp(sid) && IsMyPlayerSid(sid))
        g_pUIHandler->GetUIInfoMainLeft()->StartAlert(InfoButton::Character);
}

// Despite its name, mostly the move of another player.
void RecvMyPosition(ByteReader& in)
{
    const uint16_t sid = in.U16();
    TrackRecord track = ReadTrack(in);
    // On the ground the light step is a run, too. Its flights have a packet of their own.
    track.mode = track.mode == MoveMode::LightStep ? MoveMode::Run : ShownModeOf(track.mode);
    // A server may leave out the last two bytes.
    track.flag = in.AtEnd() ? 0 : in.U8();
    const bool afterimage = !in.AtEnd() && in.Bool8();
    if (in.Failed())
        return;
    if (IsMyPlayerSid(sid))
        return g_pUIHandler->HideExisting<CUIChrInventory2>();

    CLifeEntity* mover = g_pLifeEntityMgr->Find(sid);
    if (!mover || (track.start == track.end && track.speed == 0))
        return;

    GoOnFrom(track, mover->GetPosition());
    mover->SetMoveMode(track.mode);
    mover->SetMove(track);
    MoveOn(*mover, ActionType::Move, track.end, afterimage);
    if (sid == g_pMyPlayer->m_iFollowSid)
        GoAfterLeader(track);
}

void RecvMove(ByteReader& in)
{
    const uint16_t sid = in.U16();
    TrackRecord track = ReadTrack(in);
    track.flag = in.U8();
    CLifeEntity* mover = FindCombatant(sid);
    if (in.Failed() || !mover || IsOwnPet(sid))
        return;

    if (IsPetSid(sid))
        GoOnFrom(track, mover->GetPosition());
    else
        SnapStart(track, mover->GetPosition());
    if (mover->IsNpc())
        mover->SetPendingMove(track);
    else
        mover->SetMove(track);
    GiveAction(sid, {.type = ActionType::Move, .point = track.end});
}

void RecvMoveEx(ByteReader& in)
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
    mover->SetMoveMode(ShownModeOf(mode));
    if (CPlayer* player = mover->AsPlayer())
        player->m_vJumpTarget = end;
    mover->Mover().MoveTo({MoveKind::Arc, start, end, speed}, GetElapsedTime());
    MoveOn(*mover, ActionType::LightStep, end, afterimage);
    if (sid == g_pMyPlayer->m_iFollowSid)
        GoAfterLeader({.start = start, .end = end});
}

void RecvStealth(ByteReader& in)
{
    CHumanEntity* character = g_pLifeEntityMgr->FindHuman(in.U16());
    const uint8_t visible = in.U8();
    if (in.Failed() || !character || visible > 1)
        return;

    character->SetHidden(visible == 0);
    character->RefreshStateFX();
    if (!character->IsMyPlayer() && character->IsHiddenFromMe() &&
        character->GetSID() == g_pLifeEntityMgr->GetTargetSID())
        g_pLifeEntityMgr->SelectTarget(kNoSid);
}

void RecvRest(ByteReader& in)
{
    CLifeEntity* character = g_pLifeEntityMgr->Find(in.U16());
    const bool on = in.Bool8();
    if (!in.Failed() && character && !character->IsMyPlayer())
        character->SetCombatStance(on, false);
}

void RecvNpcShareBars(ByteReader& in)
{
    const uint16_t sid = in.U16();
    const auto shares = in.Read<std::array<uint16_t, 3>>();
    if (!in.Failed() && sid == g_pLifeEntityMgr->GetTargetSID())
        g_pUIHandler->GetUINPC_HP()->SetShareBars(shares[0], shares[1], shares[2]);
}

void RecvBossHP(ByteReader& in)
{
    switch (in.Read<BossSub>())
    {
    case BossSub::Health: return RecvBossHealth(in);
    case BossSub::TimeLeft: return RecvBossTime(in);
    case BossSub::Hide: return g_pUIHandler->HideExisting<CUIBossNPC_HP>();
    }
}

void RecvPetRename(ByteReader& in)
{
    in.Skip(1);
    if (ReadResult(in))
        g_pUIHandler->HideExisting<CUIItemPetRename>();
    else if (auto* window = g_pUIHandler->Existing<CUIItemPetRename>())
        window->OnRefused();
}
}  // namespace

PacketRows ViewPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::LevelUp, RecvLevelUp, SubjectAt<0>},
        {Command::MyPosition, RecvMyPosition, SubjectAt<0>},
        {Command::RunMove, RecvMoveEx, SubjectAt<0>},
        {Command::Move, RecvMove, SubjectAt<0>},
        {Command::MoveEx, RecvMoveEx, SubjectAt<0>},
        {Command::Stealth, RecvStealth, SubjectAt<0>},
        {Command::BossHP, RecvBossHP},
        {Command::Rest, RecvRest, SubjectAt<0>},
        {Command::PetRename, RecvPetRename},
        {Command::Target, RecvNpcShareBars},
    };
    return kRows;
}
