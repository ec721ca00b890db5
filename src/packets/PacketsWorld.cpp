// The local player changes its zone, server, place or shape, and the small replies that concern only it.

#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/CustomizeMgr.h"
#include "data/MsgMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/commands/SessionCommands.h"
#include "packets/OwnCharacter.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/SceneHooks.h"
#include "packets/WireRecords.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/events/AutoHunter.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIMap.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/quest/UINPCConver.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICustomize.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISafeZone.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/Dungeon.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"

namespace
{

enum class CameraPathSub : uint8_t
{
    Stop = 1,
    Start = 2,
};

enum class AutoPasswordSub : uint8_t
{
    Ask = 1,
    Hide = 2,
};

constexpr uint8_t kForceCloseSub = 1;

constexpr int32_t kMessageClosedWithCode = 21;
// Start of a run of messages: RecvWaitAnswer adds the server's code to it, so code 3 shows message
// 2109.
constexpr int32_t kFirstPortalMessage = 2106;
constexpr int32_t kMessageExperienceGained = 10038;
constexpr int32_t kMessageExperienceLost = 10042;

constexpr int kArrivalClip = 3;
constexpr int kExperienceWord = 2;
// A bit mask against the tile's flags, where one shared bit is enough: 0x04 lets the player
// arrive, 0x02 alone does not.
constexpr uint8_t kTilesToArriveOn = 0xCD;

// ---- Changing place

void PlaceMyPlayer(const Vector3& position)
{
    g_pMyPlayer->Teleport(position);
    // The reported place moves together with the player, so the jump is not left standing as a
    // distance between the two.
    g_pMyPlayer->m_move.reported = position;
    g_EntryWait.OnPlaced();
}

void GoToZone(int zone, const Vector3& position)
{
    // HideExisting and the two Destroy calls clear away what belonged to the zone being left,
    // before the player is moved.
    g_pUIHandler->HideExisting<CUITriWarScore, CUIWebPage>();
    g_pUIHandler->GetUIZazaHome()->DestroyResultWindow();
    g_pUIHandler->GetUIZazaHome()->DestroyStartWindow();
    // The player is placed twice. This first time uses the terrain loaded before changeZone and
    // also resets the reported place and the entry wait; the second time, after the change, only
    // corrects the position to the new ground.
    PlaceMyPlayer(OnTerrain(position));
    if (g_pUIHandler->IsAnyVisible<CUINPCConver>())
        CUINPCConver::EndConversation();
    // Dismount is told true for a living player and false for one that is dying or dead.
    if (g_pMyPlayer->IsRiding())
        g_pMyPlayer->Dismount(!g_pMyPlayer->IsDyingOrDead());
    g_SceneHooks.changeZone(zone);
    if (g_pMyPlayer->IsRiding())
        g_pMyPlayer->RefreshPet();
    // The height was that of the ground which has gone.
    g_pMyPlayer->Teleport(OnGround(position));
}

int ReadZone(ByteReader& in)
{
    // An unknown zone number fails the reader, so callers catch it with the same Failed() test
    // that catches a short packet. The number is returned even then and must not be used before
    // that test.
    const int zone = in.U8();
    if (!ZoneTable::Find(zone))
        in.Fail();
    return zone;
}

void EnterZone(ByteReader& in)
{
    // Everything is read before anything changes, so a damaged packet leaves the player, its SID
    // and the socket key as they were.
    const int zone = ReadZone(in);
    const Vector3 position = ReadPoint(in);
    const int sid = in.U16();
    const auto key = in.Read<KeyWords>();
    if (in.Failed())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    if (g_pPetMgr)
        g_pPetMgr->SetOwnerSID(sid);
    // This needs the old SID from GetSID() as well as the new one, so it has to run while the
    // player still carries the old number.
    g_pLifeEntityMgr->ChangeMySID(me.GetSID(), sid);
    if (CGameSocket* socket = CGameSocket::Current())
        socket->SetKey(key[0], key[1]);
    // The new SID and key are in place before the zone changes, and the Ping at the end goes out
    // after both.
    GoToZone(zone, position);

    g_EntryWait.zoneRequestSent = false;
    me.SetCombatStance(false, true);
    // Not every model has the arrival clip, so it is queued only when found, and plays once.
    if (me.Model().GetAnimClip(kArrivalClip))
        me.QueueClip({.clip = kArrivalClip, .once = true});
    Send(Request(Command::Ping));
}

void ChangeMyLook(ByteReader& in)
{
    // NOLINTNEXTLINE(bugprone-signed-char-misuse): a signed number, not a character
    const int step = in.I8();
    const int32_t headId = in.I32();
    const int32_t faceId = in.I32();
    if (in.Failed())
        return;

    // A step outside kMinScale to kMaxScale does not reject the packet: the scale falls back to 0
    // and the head and face are still applied.
    const bool offered = step >= CCustomizeMgr::kMinScale && step <= CCustomizeMgr::kMaxScale;
    g_pMyPlayer->SetLook(offered ? step : 0, headId, faceId);
}

void ChangeCamp(ByteReader& in)
{
    // The lookup runs before the failure test, so its result counts only once the camp has been
    // read too. A character that is not present is passed over.
    CHumanEntity* character = g_pLifeEntityMgr->FindHuman(in.I32());
    const int camp = in.I32();
    if (!in.Failed() && character)
        character->SetCamp(camp);
}

void AnnounceArea(ByteReader& in)
{
    const uint8_t zoneId = in.U8();
    const uint8_t flag = in.U8();
    const bool forWorldMap = in.Bool8();
    if (in.Failed())
        return;
    // One packet serves two purposes. As a reply to the world map it goes to that window alone,
    // and the fight flag and zone texts of the current zone stay untouched.
    if (forWorldMap)
        return g_pUIHandler->GetUIWorldMap()->OnWarpReply(zoneId, flag);

    g_byZoneFight = flag;
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    // The condition is zone, not notice: without a table row no notice appears, but SetZoneText
    // below still runs and is given the null row.
    if (CUIChatNotice* notice = g_pUIHandler->GetChatMgr()->GetChatNotice(); zone)
    {
        notice->ShowZoneNotice(*zone);
        notice->SetVisible(true);
    }
    g_pUIHandler->GetUISafeZone()->SetZoneText(zone, flag != 0);
}

// ---- Relocation and revival

bool CanArriveAt(float x, float z)
{
    // Without terrain, or outside it, no tile can be looked up, so this test has to come before
    // the flags are read.
    if (!g_pTerrain || !g_pTerrain->IsInside(x, z))
        return false;
    if (g_pTerrain->GetTileFlags(CJ8TileMap::IndexOf(x), CJ8TileMap::IndexOf(z)) & kTilesToArriveOn)
        return true;

    WriteLog("다시 홈으로 돌려진다.");
    return false;
}

void ResetMissionButton()
{
    // The mission window is fetched only during a mission, so a revival elsewhere leaves it alone.
    if (g_Dungeon.onMission)
        g_pUIHandler->GetUIDunGeonMission()->SetButtonState(false);
}

void ReviveMyPlayer()
{
    g_pMyPlayer->Revive();
    ResetMissionButton();
}

void MoveOnMaps(const CMyPlayer& me, bool intoAnotherCell)
{
    CUIHandler& ui = *g_pUIHandler;
    // Crossing into another cell updates the position even with the map hidden. Within a cell that
    // work is done only while the map is visible.
    if (intoAnotherCell || ui.IsAnyVisible<CUIMap>())
        ui.UpdateMapPosition(me.GetPosition(), me.GetYaw());
    if (intoAnotherCell)
        ui.GetUIMap()->ArrangeMarks();
}

bool IsCloseBy(const Vector3& place, const Vector3& before)
{
    // Measured flat, so a difference in height does not count. The limit itself is outside: 15.9
    // is close by, 16 is not.
    constexpr float kCloseBy = 16;
    return place.FlatDistance(before) < kCloseBy;
}

// The server names no height. Close by, one stays on the bridge that one was on.
Vector3 PlaceAt(float x, float z, const Vector3& before)
{
    // OnGround gets a starting height chosen by distance. From (100, 100) to (110, 100) is 10, so
    // the old height is kept; to (120, 100) is 20, so the terrain's height is used.
    const Vector3 place = OnTerrain({x, 0, z});
    return OnGround({x, IsCloseBy(place, before) ? before.y : place.y, z});
}

void Relocate(CMyPlayer& me, float x, float z)
{
    const Vector3 position = PlaceAt(x, z, me.GetPosition());
    // Both this and the position must be worked out before PlaceMyPlayer, since afterwards
    // GetPosition() gives the new place and the distance would be lost.
    const bool isCarriedOff = !IsCloseBy(position, me.GetPosition());
    // Being moved always revives a dead player. A living one is reset to standing, unless it is
    // using a skill and the move is shorter than 16, so that the skill's motion goes on.
    if (me.IsDyingOrDead())
        ReviveMyPlayer();
    else if (isCarriedOff || !me.IsUsingSkill())  // some skills carry their caster a little
        me.ResetToStand();
    if (isCarriedOff)
        g_pLifeEntityMgr->SelectTarget(kNoSid);  // or the fight would call it back
    PlaceMyPlayer(position);
    // The ground for a house is that around the old place.
    if (g_pHouseSiteMgr)
        g_pHouseSiteMgr->EndPreview();

    // UpdateGridCell changes m_regionCell and tells whether it differs. The maps need that answer
    // now, so the old cell is kept here and put back afterwards.
    const GridCell cell = me.m_regionCell;
    MoveOnMaps(me, me.UpdateGridCell());
    // The frame must still see the change of cell, to report it.
    me.m_regionCell = cell;

    // Arriving in a safe zone stops a running auto hunt, and the server is told.
    if (g_AutoHunt.running && IsInSafeZone(position))
        CAutoHunter::SendStartStop(false);
    if (!me.m_bHidden)
        ShowWarp(position);
}

void RecvZoneEntry(ByteReader& in)
{
    const auto sub = in.Read<ZoneEntrySub>();
    // The sub code comes before the result, so a refusal can still be matched to what was asked.
    // Refusals end here; the switch below sees accepted replies only.
    if (!ReadResult(in))
    {
        // The player stays, and can go on.
        if (sub == ZoneEntrySub::Enter && !in.Failed())
        {
            // Both marks are cleared so that a refused entry does not leave the client waiting, or
            // believing its request is still under way.
            g_EntryWait.zoneRequestSent = false;
            g_EntryWait.OnAnswered();
        }
        else if (sub == ZoneEntrySub::Area)
            g_pUIHandler->GetUIWorldMap()->OnWarpRefused();
        return;
    }

    switch (sub)
    {
    case ZoneEntrySub::Enter: return EnterZone(in);
    case ZoneEntrySub::Customize: return g_pUIHandler->GetUICustomize()->SetVisible(true);
    case ZoneEntrySub::Look: return ChangeMyLook(in);
    case ZoneEntrySub::Camp: return ChangeCamp(in);
    case ZoneEntrySub::Area: return AnnounceArea(in);
    default: return;
    }
}

void RecvTeleport(ByteReader& in)
{
    // ReadZone and ReadPoint share one failure test. Unlike EnterZone, this keeps the SID and the
    // socket key and changes only the place.
    const int zone = ReadZone(in);
    const Vector3 position = ReadPoint(in);
    if (in.Failed())
        return;

    GoToZone(zone, position);
}

// The zone may be the same on the next server, but everybody there has another number.
void LeaveServer()
{
    // Windows close first, then the zone's state goes, then the duel and the pending strike, which
    // refer to characters by numbers that the next server does not share.
    g_pUIHandler->CloseAll();
    g_pUIHandler->LeaveZone();
    g_pMyPlayer->m_duel.End();
    g_pMyPlayer->ForgetStrike();
}

void RecvReconnect(ByteReader& in)
{
    const auto sub = in.Read<SessionSub>();
    in.Skip(1);
    if (in.Failed())
        return;

    if (sub == SessionSub::ToLogin)
        return g_SceneHooks.backToLogin();
    if (sub == SessionSub::ToCharacterSelect)
        return g_SceneHooks.backToCharacterSelect();
    if (sub != SessionSub::MoveServer)
        return;

    const std::string host = in.Text8();
    const uint32_t port = in.U32();
    // The port travels in 32 bits but must fit in 16: 65535 is accepted, 65536 fails the reader.
    // The check comes before LeaveServer, so a bad address does not tear down the present session.
    if (in.Failed() || port > UINT16_MAX)
        return in.Fail();
    LeaveServer();
    g_SceneHooks.reconnect(host, static_cast<uint16_t>(port));
}

void RecvRespawn(ByteReader& in)
{
    const float x = in.FiniteF32();
    const float z = in.FiniteF32();
    if (in.Failed())
        return;

    // Casting and travel end before the move, since both belong to the place the player is
    // leaving.
    g_pMyPlayer->m_casting.CancelCasting(true);
    g_pMyPlayer->EndTravel();
    g_EntryWait.OnAnswered();
    // The server answers in turn: what was asked in the last zone has had its reply or gets none.
    const bool isNewZone = std::exchange(g_EntryWait.changesZone, false);
    if (isNewZone)
        g_pUIHandler->ForgetItemRequests();
    // Called here even though PlaceMyPlayer calls it as well, because Relocate is skipped when the
    // player cannot arrive.
    g_EntryWait.OnPlaced();

    const bool arrives = CanArriveAt(x, z);
    if (arrives)
        Relocate(*g_pMyPlayer, x, z);
    // This must follow Relocate, as both the animals and the auto hunt's home are set around the
    // position the player has now. If it could not arrive, that is still the old one.
    if (isNewZone)
    {
        SpawnAnimals(g_pMyPlayer->GetPosition());
        g_AutoHunt.home = g_pMyPlayer->GetPosition();
    }

    // The reply goes out whether or not the player could be placed. When it could not, the chat
    // command /home follows it.
    Send(Request(Command::Respawn));
    if (!arrives)
        g_pUIHandler->GetChatMgr()->SendChat(ChatMode::Command, "/home");
}

void RecvRevive(ByteReader& in)
{
    if (!ReadResult(in))
        return;

    ReviveMyPlayer();
}

void RecvWaitAnswer(ByteReader& in)
{
    // These two codes end the wait without a warning; any other code shows one.
    constexpr uint32_t kSilentCodes[] = {254, 255};

    const uint32_t code = in.U32();
    if (in.Failed())
        return;

    g_EntryWait.OnAnswered();
    if (std::ranges::count(kSilentCodes, code) == 0)
        g_pMsgMgr->ShowWarning(static_cast<int32_t>(code + kFirstPortalMessage));
}

void RecvExperience(ByteReader& in)
{
    const int64_t total = ReadExperience(in);
    const int32_t progress = in.I32();
    if (in.Failed())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    // The new total is stored and the old one taken in one step, so each packet is compared with
    // the last. From 1000 to 1250 gives 250, and to 900 gives -100.
    const int64_t change = total - std::exchange(g_SkillBook.experience, total);
    me.m_info.potency = progress;

    // The loss message already says that something was lost, so the amount is shown without its
    // sign: -100 appears as 100.
    if (change < 0)
        g_pMsgMgr->ShowMessage(kMessageExperienceLost, FormatNumber(-change), kGainColour);
    // Losses and unchanged totals stop here; only a gain shows the word over the player and counts
    // in the play statistics.
    if (change <= 0)
        return;

    g_pLifeEntityMgr->ShowDamageValue(me.GetSID(), kExperienceWord);
    g_pMsgMgr->ShowMessage(kMessageExperienceGained, FormatNumber(change), kGainColour);
    if (g_pPlayStats)
        g_pPlayStats->AddExp(change);
}

void RecvMyStateByte(ByteReader& in)
{
    const uint8_t state = in.U8();
    if (!in.Failed())
        g_pMyPlayer->m_bPKMode = state != 0;
}

// A death has ended it already, and must not be shown a second time.
void EndTransform()
{
    if (g_pMyPlayer->IsTransformed())
        g_pMyPlayer->ReloadModel();
}

void RecvTransform(ByteReader& in)
{
    const int32_t npcId = in.I32();
    if (in.Failed())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    // The mount goes in either case, before the new shape is taken or the old one restored. An id
    // that is not in NpcTable means the end of a transformation.
    me.PutMountAway();
    if (!NpcTable::Find(npcId))
        return EndTransform();
    me.TransformToNpc(npcId);
}

void RecvEndTransform(ByteReader&)
{
    EndTransform();
}

void RecvMyFlag(ByteReader&)
{
    constexpr uint8_t kCriticalGranted = 2;
    g_pMyPlayer->m_attack.grantedCritical = kCriticalGranted;
}

void RecvMyMark(ByteReader& in)
{
    // The packet names the command it answers, and only an answer to Skill resets the auto
    // hunter's failures.
    const auto answered = in.Read<Command>();
    in.Skip(1);
    if (!in.Failed() && answered == Command::Skill)
        g_pAutoHunter->ResetAutoFailures(true);
}

void RecvForceClose(ByteReader& in)
{
    constexpr int kCodeConnectionLost = 62;

    if (in.U8() != kForceCloseSub)
        return;
    const int code = in.U16();
    if (in.Failed())
        return;

    WriteLog(" FORCECLOSE_MSG : {}", code);
    // Set before the box is opened, so code that runs while it is shown already finds the
    // connection marked as gone.
    g_bDisconnected = true;
    if (code == kCodeConnectionLost)
        ForceCloseMsg(kMessageConnectionLost);
    else
        g_pMsgMgr->ShowMessage(kMessageClosedWithCode, fmt::format(" {} ", code), kMessageRed, BoxStyle::Last,
                               QuitOnOkDisconnected);
}

void RecvIgnored(ByteReader& in)
{
    // Two bytes and two 32-bit numbers, 10 bytes in all, are stepped over to reach the text, which
    // is read and dropped.
    in.Skip(2 * sizeof(uint8_t) + 2 * sizeof(uint32_t));
    in.Text8();
}

// Nothing shows what it says of the server.
void RecvServerInfo(ByteReader& in)
{
    in.Skip(2 * sizeof(uint8_t));
}

void RecvCameraPath(ByteReader& in)
{
    CGameEng& engine = *g_pGameEng;
    const auto sub = in.Read<CameraPathSub>();
    const bool starts = sub == CameraPathSub::Start;
    if (starts)
    {
        // Both values are checked before the old path is cleared, so a damaged packet leaves a
        // running path alone.
        const float from = in.FiniteF32();
        const float to = in.FiniteF32();
        if (in.Failed())
            return;

        engine.ClearPath();
        engine.StartZonePath(g_iEnterZoneID, from, to);
    }
    else if (sub == CameraPathSub::Stop)
        engine.SetPathPlayback(false);
    else
        return;

    // Start and Stop both end here, so the world map's mode and the dropping of far targets are
    // switched on and off together. Unknown sub codes have returned above.
    g_pUIHandler->GetUIWorldMap()->SetGameMode(starts);
    g_pMyPlayer->m_bDropsFarTargets = starts;
}

void RecvAutoPassword(ByteReader& in)
{
    const auto sub = in.Read<AutoPasswordSub>();
    if (sub == AutoPasswordSub::Hide)
    {
        g_pUIHandler->HideExisting<CUIAutoPassword>();
    }
    else if (sub == AutoPasswordSub::Ask)
    {
        const int32_t number = in.I32();
        const uint8_t attempt = in.U8();
        const uint8_t attempts = in.U8();
        const int32_t seconds = in.I32();
        // The challenge is shown only when all four values have arrived, so a short packet opens
        // no window with made-up numbers.
        if (!in.Failed())
            g_pUIHandler->GetUIAutoPassword()->ShowChallenge(number, attempt, attempts, seconds);
    }
}
}  // namespace

PacketRows WorldPackets()
{
    // Command and handler names do not always match: Portal leads to RecvWaitAnswer, Session to
    // RecvReconnect and Greeting to RecvEndTransform.
    static constexpr PacketRow kRows[] = {
        {Command::ZoneEntry, RecvZoneEntry, SubjectAt<3, ZoneEntrySub::Camp>},
        {Command::Session, RecvReconnect},
        {Command::Experience, RecvExperience},
        {Command::Revive, RecvRevive},
        {Command::Respawn, RecvRespawn},
        {Command::Portal, RecvWaitAnswer},
        {Command::MyStateByte, RecvMyStateByte},
        {Command::Transform, RecvTransform},
        {Command::Greeting, RecvEndTransform},
        {Command::MyFlag, RecvMyFlag},
        {Command::Teleport, RecvTeleport},
        {Command::ForceClose, RecvForceClose},
        {Command::Ignored, RecvIgnored},
        {Command::ServerInfo, RecvServerInfo},
        {Command::CameraPath, RecvCameraPath},
        {Command::AutoPassword, RecvAutoPassword},
        {Command::MyMark, RecvMyMark},
    };
    return kRows;
}
