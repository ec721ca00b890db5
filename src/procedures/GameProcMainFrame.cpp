// One frame of the main game.

#include "procedures/GameProcMain.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/CursorMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/commands/SessionCommands.h"
#include "platform/Events.h"
#include "procedures/GameProcMainObjects.h"
#include "procedures/MainInput.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/OptionMgr.h"
#include "ui/Attention.h"
#include "ui/UILoadingDlg.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/ConversationMusic.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"
#include "world/GameEng.h"
#include "world/flight/HomingShotList.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/Relations.h"

namespace
{
constexpr float kLampRadius = 50;
constexpr int kExitWaitSeconds = 3;
constexpr int kSecondsToSave = 3;
constexpr uint8_t kExitModesThatQuitAtOnce[] = {2, 3};

constexpr int32_t kMessageToLoginIn = 53159;
constexpr int32_t kMessageLeavingIn = 53161;
constexpr int32_t kMessageToCharactersIn = 53162;

// Chooses the ring under a target. The player's own creatures are green whatever the relation
// says. Otherwise the relation is an index into the table, so its order must match the values of
// GetRelationTo: 1 gives Red, 4 gives Grey, and 5 or more gives nothing. A negative value turns
// into a huge index and gives nothing too.
std::optional<CJ8PickDecal::Kind> RingOf(const CLifeEntity& target)
{
    using Kind = CJ8PickDecal::Kind;
    if (IsCreatureSid(target.GetSID()) && OwnerOfCreature(target.GetSID()) == g_pMyPlayer->GetSID())
        return Kind::Green;

    constexpr Kind kByRelation[] = {Kind::White, Kind::Red, Kind::Green, Kind::Blue, Kind::Grey};
    const auto relation = static_cast<size_t>(GetRelationTo(target));
    return relation < std::size(kByRelation) ? std::optional(kByRelation[relation]) : std::nullopt;
}

// A size below 1 is raised to 1, and whatever has no NPC row gets 1 as well: a row of size 3 gives
// 3, one of size 0 gives 1.
float RingSizeOf(const CLifeEntity& target)
{
    const NpcTableRow* row = target.IsNpc() ? target.GetNpcRow() : nullptr;
    return row ? std::max<float>(row->size, 1) : 1;
}

// The two ways back are announced even with no time to wait. Leaving the game is announced only
// when there is a wait, so in a safe zone it shows no box.
void ShowExitCountdown(ExitKind kind, int seconds, bool waitsAtAll)
{
    const int32_t message = kind == ExitKind::ToLogin             ? kMessageToLoginIn
                            : kind == ExitKind::ToCharacterSelect ? kMessageToCharactersIn
                                                                  : kMessageLeavingIn;
    if (message != kMessageLeavingIn || waitsAtAll)
        g_pMsgMgr->ShowMessage(message, seconds, kMessageOwnColour, BoxStyle::Waiting);
}
}  // namespace

void CGameProcMain::Tick()
{
    // None of the zone or session is ticked once the connection is lost; the base class does what
    // remains.
    if (g_bDisconnected)
        return CGameProc::Tick();

    FollowOptions();
    g_EntryWait.Tick();
    // Packets come before the characters, so that these move by the latest news. The camera
    // follows once they have moved, and the input after it works with the view of this frame.
    PumpPackets();
    TickOthers();
    UpdateCamera();
    m_input->ProcessInput();
    TickScenery();
    TickCell();
    m_zone->waterFalls->Tick();
    TickTargetMarker();

    s_pFX->Tick();
    s_pCursorMgr->Tick();
    m_zone->items->TickAll();
    m_zone->booms->Tick();
    m_pHomingShots->Tick();
    m_zone->lamps->SetFocus(m_session->player->GetPosition(), kLampRadius);
    m_zone->lamps->Update(m_session->player->GetPosition());
    TickMusic();
    m_zone->weather->Tick();
    m_zone->missiles->Tick();
    TickSkillArea();
    TickCameraFade();
    m_input->ReportMovement();
    m_input->CloseWhatIsLeftBehind();

    // Placed lasts for one pass of this test: the loading screen goes and the state becomes Shown,
    // so the fades below can run in the same frame.
    if (g_EntryWait.arrival == Arrival::Placed)
    {
        CUILoadingDlg::Shared().SetVisible(false);
        g_EntryWait.arrival = Arrival::Shown;
    }
    TickFades();
    TickExitCountdown();
}

// Who talks, walks and fights beside the player.
void CGameProcMain::TickOthers()
{
    // Held to the end of the function, so that all the ticks below fall within its lifetime.
    const OthersAct others;
    g_pIrc->Tick();
    m_zone->skills->Tick();
    m_session->characters->Tick();
    m_session->pets->Tick();
    m_session->stats->Tick();
    m_session->companions->Tick();
}

void CGameProcMain::FollowOptions()
{
    const ZoneTableRow* zone = GetCurrentZone();
    // The two flags are opposites while the terrain suits the option, so equal values mean that it
    // changed. With m_bLowTexture false and fineTextures switched to false they are equal, and the
    // terrain is loaded again. The reload must bring m_bLowTexture in line, or it would be
    // repeated in the next frame.
    if (zone && m_bLowTexture == g_pOptionMgr->fineTextures)
        ReloadTerrain(*zone);
    ApplyViewRange(zone);
    m_zone->shapes->SetViewRange(static_cast<float>(g_pOptionMgr->ShapeDistance()));
    m_zone->grass->SetRadius(g_pOptionMgr->GrassDistance());
}

void CGameProcMain::UpdateCamera()
{
    CJ8Camera& camera = s_pEng->GetCamera();
    camera.SetBackColor(m_zone->sky->GetBackColor());
    camera.SetCharacterSight(static_cast<float>(g_pOptionMgr->CharacterSightDistance()));

    const SkyLighting lighting = m_zone->sky->GetLighting();
    // The lighting is a local value, so the pointer holds for the length of this call.
    s_pEng->UpdateCamera(&lighting, m_session->player->GetPosition(), m_session->player->Model().GetRot(),
                         m_session->player->GetPosedHeight());
}

void CGameProcMain::TickScenery()
{
    const Vector3 position = m_session->player->GetPosition();
    const CJ8Camera& camera = s_pEng->GetCamera();
    m_zone->terrain->Tick(position);
    m_session->regions->Update(position);
    if (m_session->windows->IsAnyVisible<CUIMap>())
        m_session->windows->UpdateMapPosition(position, m_session->player->GetYaw());

    // A free camera may be far from the player, so nothing is treated as blocking the view.
    // Otherwise the shapes are streamed around the player, or around the eye while a recorded path
    // plays, since the eye then travels by itself. The grass takes its place from the terrain,
    // which is why the terrain has been ticked above.
    if (s_pEng->IsFreeCamera())
    {
        m_zone->shapes->SetViewBlockDistance(0);
        m_zone->shapes->UpdateVisible(&position);
        m_zone->grass->UpdatePatchWindow(m_zone->terrain->GetWindowOrigin(), m_zone->terrain->GetViewRect());
        if (s_pEng->IsRecordingPath())
            s_pEng->RecordPathFrame(camera.GetEye(), camera.GetDirection(), GetElapsedTime());
    }
    else
    {
        // What stands between the eye and the player turns half transparent.
        m_zone->shapes->SetViewBlockDistance(camera.GetEye().Distance(position),
                                             m_session->player->GetHeight());
        m_zone->shapes->UpdateStreaming(s_pEng->IsPlayingPath() ? &camera.GetEye() : &position);
        m_zone->grass->UpdateWindow(m_zone->terrain->GetFocusVertex());
    }
    m_zone->sky->Tick();
}

// Reports a change of the player's cell and culls by it. The wait is tested before UpdateGridCell
// is called, so a change during the wait is not used up: it is found by the first call after the
// answer. The local lists are culled before the server hears of the new cell.
void CGameProcMain::TickCell()
{
    // While requests are held back the server would not hear of it.
    if (g_EntryWait.awaitsAnswer || !m_session->player->UpdateGridCell())
        return;
    const GridCell cell = m_session->player->m_regionCell;
    m_session->characters->SetVisibleCells(cell.x, cell.z);
    m_zone->items->Cull(cell.x, cell.z);
    m_session->companions->CullByCell(cell.x, cell.z);
    SendRegionCell();
}

void CGameProcMain::TickTargetMarker()
{
    const CLifeEntity* target = FindEntity(m_session->characters->GetTargetSID());
    if (!target)
        return;
    m_zone->decals->SetTargetInactive(!target->IsLifeNormal() || target->IsDead() || !target->m_bVisible);
    m_zone->decals->SetTargetPosition(target->GetPosition());
    m_zone->decals->SetTargetScale(RingSizeOf(*target));
    // Without a ring for the relation the marker keeps the kind it had.
    if (const auto kind = RingOf(*target))
        m_zone->decals->SetKind(*kind);
}

void CGameProcMain::TickMusic()
{
    // The exchange takes the request and clears it, so it is carried out once. Stops come before
    // starts: when both are wanted in one frame, the new music is heard.
    if (std::exchange(g_ConversationMusic.stopRequested, false))
    {
        m_zone->music->PauseDefaultMusic();
        g_pSoundMgr->HaltSound(g_iBgmHandle);
    }
    // A sound id of 0 stands for no request.
    if (const int32_t soundId = std::exchange(g_ConversationMusic.requested, 0))
    {
        if (IsOneOf(m_session->player->GetZoneId(), 249, 253))
            PlayDialogueMusicOnce(soundId);
        else
            PlayDialogueMusic(soundId);
    }
    // A villager's music may be over before anybody ends it.
    if (g_pSoundMgr->GetSoundStatus(g_iBgmHandle) == 0 && !m_session->player->m_classChange.presenting)
        g_ConversationMusic.playing = false;
    // While conversation music plays, the music of the zone is held down in each frame and just
    // the effects follow the player. When the flag falls, the next Update brings the zone's own
    // music back.
    if (g_ConversationMusic.playing)
    {
        m_zone->music->SilenceAreas();
        m_zone->music->PauseDefaultMusic();
        m_zone->music->UpdateEffects(m_session->player->GetPosition());
    }
    else
        m_zone->music->Update(m_session->player->GetPosition());
    m_zone->music->Tick();
}

void CGameProcMain::TickSkillArea()
{
    if (m_zone->decals->IsSkillDecalShown())
    {
        const Point mouse = s_pLocalInput->MousePos();
        // Starts from the last position, so the marker stays where it was when the mouse points at
        // neither a shape nor the ground. Shapes are tried first, and the terrain only if none is
        // hit.
        Vector3 point = m_zone->decals->GetSkillPosition();
        if (!m_zone->shapes->PickVisiblePart(mouse.x, mouse.y, false, &point) &&
            m_zone->terrain->Pick(mouse.x, mouse.y))
            point = m_zone->terrain->GetPickedPos();
        m_zone->decals->SetSkillPosition(point);
    }
    m_zone->decals->Tick();
}

// Whoever leaves or has died goes at the end of a fade, and must do so in a minimised window too.
void CGameProcMain::TickFades()
{
    if (!g_EntryWait.IsWorldShown())
        return;
    m_session->characters->UpdateFades();
    m_session->pets->UpdateFades();
    m_session->companions->UpdateFades();
}

// Runs the fade that goes with the camera modes. Entering Dialogue starts one at 0 and clears
// m_bFadeIdle, so later frames move it on instead of starting it again; Held then ends it.
// Returning starts at 1 and sets m_bFadeInRun, which lets a mode outside the three fading ones,
// such as Follow, end the fade as well.
void CGameProcMain::TickCameraFade()
{
    const CameraMode mode = s_pEng->GetCameraMode();
    const bool fadesIn = mode == CameraMode::Dialogue || mode == CameraMode::CloseUp;
    const bool returns = mode == CameraMode::Returning;

    if ((fadesIn || returns) && m_bFadeIdle)
    {
        // On the way back the fade starts at its end, so the picture shows at once.
        StartFade(CDissolve::Direction::ToOpaque, false, returns ? 1.0f : 0.0f, 1);
        SetSwitchState(SwitchState::FadeInRequested);
        m_bFadeIdle = false;
        m_bFadeInRun |= returns;
    }
    else if (fadesIn || returns)
        TickFade();
    else if ((mode == CameraMode::Held || m_bFadeInRun) && s_pProcNext == this)
    {
        // Not while another procedure is being faded to: that fade must run its course.
        SetSwitchState(SwitchState::Idle);
        m_bFadeIdle = true;
    }
}

void CGameProcMain::TickExitCountdown()
{
    // A server that does not hang up keeps nobody here.
    if (g_ExitCountdown.hangUp.HasRunOut())
        platform::RequestQuit();
    if (m_session->player->IsDyingOrDead() && g_ExitCountdown.Cancel())
        g_pMsgMgr->ShowWarning(kMessageNotNow);
    if (!g_ExitCountdown.IsRunning())
        return;

    // Copied because the countdown is cancelled below before the kind is used for the last time.
    const ExitKind kind = g_ExitCountdown.kind;
    const int elapsed = ToInt(GetElapsedTime() - *g_ExitCountdown.start);
    // Outside a safe zone the wait is 3: the box counts 3, 2, 1, 0 and the exit goes on when 4
    // seconds have passed. Inside one the wait is 0 and it goes on at 1. The place is looked at
    // again in each frame, so entering a safe zone shortens a running countdown.
    const int wait = IsInSafeZone(m_session->player->GetPosition()) ? 0 : kExitWaitSeconds;
    if (elapsed <= wait)
        return ShowExitCountdown(kind, wait - elapsed, wait > 0);
    // Leaving the game also waits for the quick slots, but not for ever. With a wait of 3 it goes
    // on at 4 if they are saved by then, and at 7 even if they are not.
    if (kind == ExitKind::LeaveGame && elapsed <= wait + kSecondsToSave && !g_ExitCountdown.quickSlotsSaved)
        return;

    // Stopped before anything is sent, so the next frame does not send the requests again.
    g_ExitCountdown.Cancel();
    m_session->windows->LeaveWorld();
    m_session->windows->GetTalkMgr()->RemoveAll();
    if (g_AutoHunt.running)
        CAutoHunter::SendStartStop(false);

    if (kind != ExitKind::LeaveGame)
    {
        // This merely asks the server; the procedure is not switched here.
        SendCommand(Request(Command::Session,
                            kind == ExitKind::ToLogin ? SessionSub::ToLogin : SessionSub::ToCharacterSelect));
        return;
    }
    SendCommand(Request(Command::Session, SessionSub::LeaveGame));
    // From the next frame on, the test at the top of this method watches this timer.
    g_ExitCountdown.hangUp.Restart();
    if (s_pSocket)
        s_pSocket->ExpectClose();
    if (std::ranges::count(kExitModesThatQuitAtOnce, m_session->player->m_byExitMode))
        platform::RequestQuit();
}

void CGameProcMain::Render()
{
    if (!g_EntryWait.IsWorldShown())
    {
        // Without a connection the player will never be placed, and must see the message.
        if (g_bDisconnected)
            g_EntryWait.arrival = Arrival::Shown;
        ShowLoadingProgress(100);
        return;
    }

    g_pSoundMgr->Tick();
    s_pEng->Clear(m_zone->sky->GetBackColor());
    RenderWorld();
    if (s_pEng->IsInterfaceShown())
        m_session->windows->Render();
    RenderFade();

    // Taken after the interface and the fade are drawn and before Present, so the picture holds
    // both. The exchange makes it a single shot.
    if (std::exchange(m_bScreenShot, false))
    {
        WriteLog("m_bScreenShot is true");
        TakeScreenShot();
    }
    s_pEng->Present();
}

// Draws from back to front in kind: the sky as backdrop, then ground and objects, then weather and
// the alpha primitives, which have to blend with what is already there. The labels of items come
// last, so that nothing else of the world is drawn over them.
void CGameProcMain::RenderWorld()
{
    m_zone->sky->Render();
    s_pEng->SetThirdLightOn();
    m_zone->terrain->Render();
    m_zone->river->Render(true);
    m_zone->grass->Render();
    m_zone->items->RenderAll();
    m_zone->lamps->Render();
    m_zone->booms->Render();
    m_zone->music->Render();
    m_zone->shapes->SetCenter(m_session->player->GetPosition());
    m_zone->shapes->Render();

    m_zone->missiles->Render();
    s_pFX->Render();
    if (m_zone->houseSites->IsActive())
        m_zone->houseSites->RenderPreview();
    m_session->characters->Render();
    m_session->pets->Render();
    m_session->companions->Render();
    m_zone->waterFalls->Render();
    m_zone->decals->Render();

    m_zone->weather->Render();
    CJ8AlphaPrimitiveMgr::Render();
    if (m_zone->houseSites->IsActive())
        m_zone->houseSites->Render();
    m_zone->items->RenderLabels();
}

void CGameProcMain::PlayDialogueMusic(int soundId)
{
    m_zone->music->SilenceAreas();
    // The old sound must be stopped before its handle is overwritten, as nothing could reach it
    // through g_iBgmHandle afterwards.
    g_pSoundMgr->StopSound(g_iBgmHandle);
    g_iBgmHandle = g_pSoundMgr->PlaySoundByID(soundId);
}

void CGameProcMain::PlayDialogueMusicOnce(int soundId)
{
    PlayDialogueMusic(soundId);
    // Set after the start, because it needs the handle that PlayDialogueMusic has just stored.
    g_pSoundMgr->SetSoundLoopCount(g_iBgmHandle, true);
}

float CGameProcMain::GetMoveHeight() const
{
    // Worked out from the move for the present time, so it can be ahead of the position stored at
    // the last tick.
    return m_session->player->Mover().GetPos(GetElapsedTime()).y;
}
