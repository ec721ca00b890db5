/*
 * Builds and sends the local player's requests: movement, region cell, skills, sweeps, talk and
 * portals. Each sender first looks at g_EntryWait and sends nothing while an answer is awaited;
 * RequestPortal starts such a wait itself. The rest of the input comes from g_pMyPlayer, so the
 * skill in hand and m_hitTargets must be filled in before SendSkill or SendSweep is called. The
 * movement senders also change the player's track, so a call can stop the player even when it
 * returns false.
 */
#include "world/player/MyPlayerRequests.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"
#include "net/commands/NpcServiceCommands.h"
#include "world/Dungeon.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/Portals.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr uint8_t kFurySkill = 3;
// In place of the skill's kind, when the weapons are to be changed for it.
constexpr uint8_t kSkillWithOtherWeapon = 3;
constexpr uint8_t kFurySkillWithOtherWeapon = 4;

// By what right the player talks to a companion.
enum class CompanionTalk : uint8_t
{
    Own = 0,
    OfPartyMember = 1,
    InDungeon = 2,
};

// Longer target lists are cut to this many from the front, so whoever must be named has to stand
// early in m_hitTargets.
constexpr size_t kMostSkillTargets = 20;
constexpr size_t kMostSweepTargets = 21;
constexpr uint8_t kCreatureHitHeight = 1;

// Writes the present position, the destination, the yaw in whole degrees and the speed, in that
// order. The cast to 16 bits wraps a negative yaw: -90 goes out as 65446.
ByteWriter MoveRequest(Command command, MoveMode mode, const Vector3& destination, float speed)
{
    ByteWriter request = Request(command, mode);
    PutPoint(request, g_pMyPlayer->GetPosition());
    PutPoint(request, destination);
    return request.U16(static_cast<uint16_t>(ToInt(ToDegrees(g_pMyPlayer->GetYaw())))).F32(speed);
}

// The purpose byte belongs to this form alone; SendRunMove calls MoveRequest directly and goes
// without it.
ByteWriter WalkRequest(MoveMode mode, const Vector3& destination, float speed)
{
    return MoveRequest(Command::MyPosition, mode, destination, speed)
        .U8(static_cast<uint8_t>(g_pMyPlayer->m_move.purpose));
}

// Gives the player a track that starts where it ends, so there is no way left to cover, and puts
// the speed back to the base walk.
void StopWhereItStands(CMyPlayer& me, MovePurpose purpose)
{
    TrackRecord track = me.TrackTo(me.GetPosition(), purpose);
    track.start = track.end;
    track.speed = me.m_fBaseWalkSpeed;
    me.SetMove(track);
}

std::optional<uint16_t> PortalAt(const Vector3& position)
{
    const CJ8TileMap* tiles = g_pTerrain->GetTileMap();
    const Tile* tile = tiles ? tiles->GetTileAtWorldPos(position.x, position.z) : nullptr;
    if (!tile || !IsPortal(tile->area))
        return std::nullopt;
    return tile->area;
}

// The result is a view into m_hitTargets, not a copy, so the list must not change while a request
// is being filled from it.
std::span<const uint16_t> FirstTargets(size_t most)
{
    const std::span targets(g_pMyPlayer->m_hitTargets);
    return targets.first(std::min(targets.size(), most));
}

// The order decides when several rights apply: ownership comes before party membership, and the
// dungeon counts only when neither holds. Empty means no right to talk.
std::optional<CompanionTalk> RightToTalkTo(int companionSid)
{
    const int owner = OwnerOfCreature(companionSid);
    if (owner == g_pMyPlayer->GetSID())
        return CompanionTalk::Own;
    if (IsPartyMember(owner))
        return CompanionTalk::OfPartyMember;
    if (g_Dungeon.HasParty())
        return CompanionTalk::InDungeon;
    return std::nullopt;
}

// Gives 0 when the target can no longer be found, so its SID still goes out with a height byte.
uint8_t HitHeightOf(int sid)
{
    const CLifeEntity* target = FindCombatant(sid);
    if (!target)
        return 0;
    return target->AsHuman() ? static_cast<uint8_t>(target->AsHuman()->m_iHitHeight) : kCreatureHitHeight;
}
}  // namespace

// The point (1, 2, 3) is written as 1, 3, 2.
ByteWriter& PutPoint(ByteWriter& out, const Vector3& point)
{
    return out.F32(point.x).F32(point.z).F32(point.y);
}

bool SendMove(MoveReport report)
{
    if (g_EntryWait.awaitsAnswer)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    // Any report but StopNow breaks off a cast, since the player is about to move or is still
    // moving.
    if (report != MoveReport::StopNow)
        me.m_casting.CancelCasting(false);
    if (me.IsMovementHeld())
    {
        StopWhereItStands(me, MovePurpose::Plain);
        return false;
    }

    const Vector3 here = me.GetPosition();
    // A light step is not cut short here: its StopNow goes on to the general path below and is
    // reported like an ordinary move.
    if (report == MoveReport::StopNow && me.m_moveMode != MoveMode::LightStep)
    {
        StopWhereItStands(me, me.m_move.purpose);
        return Send(WalkRequest(me.m_moveMode, here, me.m_fBaseWalkSpeed));
    }

    const Vector3 next = OnGround(me.Mover().GetSegmentAt(GetElapsedTime()));
    if (!g_pTerrain || !g_pTerrain->IsInside(next.x, next.z))
        return false;
    // On a portal tile the area request takes the place of the move report, but only if
    // RequestArea accepts it; otherwise the move is reported as usual.
    if (const std::optional<uint16_t> portal = PortalAt(here); portal && me.RequestArea(*portal))
        return false;

    const bool runs = me.m_moveMode != MoveMode::Walk && me.m_runLevel == RunLevel::Low;
    const float speed = runs ? me.m_fBaseRunSpeed : me.GetModeSpeed();
    if (report != MoveReport::StopAtPoint)
        return Send(WalkRequest(me.m_moveMode, next, speed));
    // Stopped is sent only once the next point and the present one agree on the flat. Until then
    // the present position goes out under the current mode.
    if (next.Flat() != here.Flat())
        return Send(WalkRequest(me.m_moveMode, here, speed));

    me.m_move.reportTime = {};
    return Send(WalkRequest(MoveMode::Stopped, here, speed));
}

bool SendRunMove()
{
    if (g_EntryWait.awaitsAnswer)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    me.m_casting.CancelCasting(false);
    if (me.IsMovementHeld())
    {
        StopWhereItStands(me, MovePurpose::Plain);
        return false;
    }

    me.m_fMoveSpeed = me.m_fBaseRunSpeed;
    if (!me.SetMoveTarget({MoveKind::Arc, me.GetPosition(), me.m_move.destination, me.m_fBaseRunSpeed}))
        return false;

    if (me.GetPosition().x < 0)
        WriteLog(" 좌표값이 이상타 ");
    const MoveMode mode = me.m_moveMode == MoveMode::LightStep ? MoveMode::LightStep : MoveMode::FastRun;
    return Send(MoveRequest(Command::RunMove, mode, me.m_move.destination, me.m_fBaseRunSpeed));
}

bool SendRegionCell()
{
    if (g_EntryWait.awaitsAnswer)
        return false;

    const GridCell cell = g_pMyPlayer->m_regionCell;
    return Send(Request(Command::RegionCell).U16(cell.x).U16(cell.z));
}

bool SendSkill()
{
    if (g_EntryWait.awaitsAnswer)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    const SkillTableRow* skill = SkillTable::Find(me.m_skillInHand.id);
    uint8_t kind = skill ? skill->skillKind : 0;
    // Reading the flag also clears it, so the next skill does not ask for a weapon change again.
    // With the flag set, kind 3 becomes 4 and every other kind becomes 3.
    if (std::exchange(me.m_skillInHand.needsOtherWeapon, false))
        kind = kind == kFurySkill ? kFurySkillWithOtherWeapon : kSkillWithOtherWeapon;

    const std::span targets = FirstTargets(kMostSkillTargets);
    ByteWriter request =
        Request(Command::Skill, kind).U8(me.m_AttackSync.NextSequence()).I32(me.m_skillInHand.id);
    PutPoint(request, me.m_skillInHand.point).U16(me.m_skillInHand.targetSid).U8(targets.size());
    for (const uint16_t sid : targets)
        request.U16(sid);
    return Send(request);
}

bool SendSweep()
{
    if (g_EntryWait.awaitsAnswer)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    const std::span targets = FirstTargets(kMostSweepTargets);
    if (targets.empty() || !FindCombatant(me.m_attack.targetSid))
    {
        // Nothing will be sent, so no answer can release this lock; it has to be ended here.
        me.m_skillLocks.request.End();
        return false;
    }

    ByteWriter request = Request(Command::MultiAttack, me.m_AttackSync.NextSequence());
    request.U8(me.m_iAttackResultCode).U8(me.m_iCriticalAttack).U16(me.m_attack.targetSid).U8(targets.size());
    for (const uint16_t sid : targets)
        request.U16(sid).U8(HitHeightOf(sid));
    return Send(request);
}

bool SendTalk(int sid)
{
    CMyPlayer& me = *g_pMyPlayer;
    if (g_EntryWait.awaitsAnswer || me.IsDyingOrDead())
        return false;

    // Only companions need a right. For any other SID the empty value selects the NPC request
    // below.
    const std::optional<CompanionTalk> right = IsCompanionSid(sid) ? RightToTalkTo(sid) : std::nullopt;
    if (IsCompanionSid(sid) && !right)
        return false;
    me.m_interaction.talkPartnerSid = sid;
    me.m_interaction.talk.Restart();
    return Send(right ? Request(Command::CompanionTalk, *right).U16(sid)
                      : Request(Command::NpcService, NpcServiceSub::Talk).U16(sid).U32(0));
}

void RequestPortal(uint32_t portal)
{
    if (g_EntryWait.awaitsAnswer)
        return;
    Send(Request(Command::Portal).U32(portal));
    g_EntryWait.AwaitPortal();
}
