// One frame of the main game.

#include "procedures/GameProcMain.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "engine/world/BgmMgr.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/WaterFallMgr.h"
#include "input/CursorMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/commands/SessionCommands.h"
#include "platform/Events.h"
#include "procedures/MainInput.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/OptionMgr.h"
#include "ui/UILoadingDlg.h"
#include "windows/events/AutoHunter.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/ConversationMusic.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/creatures/RegionMgr.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/flight/HomingShotList.h"
#include "world/flight/MissileMgr.h"
#include "world/flight/SkillEntityMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/MoveController.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/player/PlayStats.h"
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

std::optional<CJ8PickDecal::Kind> RingOf(const CLifeEntity& target)
{
    using Kind = CJ8PickDecal::Kind;
    if (IsCreatureSid(target.GetSID()) && OwnerOfCreature(target.GetSID()) == g_pMyPlayer->GetSID())
        return Kind::Green;

    constexpr Kind kByRelation[] = {Kind::White, Kind::Red, Kind::Green, Kind::Blue, Kind::Grey};
    const auto relation = static_cast<size_t>(GetRelationTo(target));
    return relation < std::size(kByRelation) ? std::optional(kByRelation[relation]) : std::nullopt;
}

float RingSizeOf(const CLifeEntity& target)
{
    const NpcTableRow* row = target.IsNpc() ? target.GetNpcRow() : nullptr;
    return row ? std::max<float>(row->size, 1) : 1;
}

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
    if (g_bDisconnected)
        return CGameProc::Tick();

    FollowOptions();
    g_EntryWait.Tick();
    PumpPackets();

    g_pIrc->Tick();

    m_pSKillEntityMgr->Tick();
    m_pLifeEntityMgr->Tick();
    m_pPetMgr->Tick();
    m_pPlayStats->Tick();
    m_pCompanionMgr->Tick();

    UpdateCamera();
    m_input->ProcessInput();
    TickScenery();
    TickCell();
    m_pWaterFallMgr->Tick();
    TickTargetMarker();

    s_pFX->Tick();
    s_pCursorMgr->Tick();
    m_pDropedItemMgr->TickAll();
    m_pBoomObjectMgr->Tick();
    m_pHomingShots->Tick();
    m_pMapDynLightMgr->SetFocus(m_pMyPlayer->GetPosition(), kLampRadius);
    m_pMapDynLightMgr->Update(m_pMyPlayer->GetPosition());
    TickMusic();
    m_pGlobalEffectMgr->Tick();
    m_pMissileMgr->Tick();
    TickSkillArea();
    TickCameraFade();
    m_input->ReportMovement();
    m_input->CloseWhatIsLeftBehind();

    if (!g_bAwaitArrival)
    {
        CUILoadingDlg::Shared().SetVisible(false);
        g_bWorldShown = g_bAwaitArrival = true;
    }
    TickFades();
    TickExitCountdown();
}

void CGameProcMain::FollowOptions()
{
    const ZoneTableRow* zone = GetCurrentZone();
    if (zone && m_bLowTexture == g_pOptionMgr->fineTextures)
        ReloadTerrain(*zone);
    ApplyViewRange(zone);
    m_pShapes->SetViewRange(static_cast<float>(g_pOptionMgr->ShapeDistance()));
    m_pGrassMng->SetRadius(g_pOptionMgr->GrassDistance());
}

void CGameProcMain::UpdateCamera()
{
    CJ8Camera& camera = s_pEng->GetCamera();
    camera.SetBackColor(m_pSky->GetBackColor());
    camera.SetCharacterSight(static_cast<float>(g_pOptionMgr->CharacterSightDistance()));

    const SkyLighting lighting = m_pSky->GetLighting();
    s_pEng->UpdateCamera(&lighting, m_pMyPlayer->GetPosition(), m_pMyPlayer->Model().GetRot(),
                         m_pMyPlayer->GetHeight());
}

void CGameProcMain::TickScenery()
{
    const Vector3 position = m_pMyPlayer->GetPosition();
    const CJ8Camera& camera = s_pEng->GetCamera();
    m_pxTerrain->Tick(position);
    m_pRegionMgr->Update(position);
    if (m_pUIHandler->IsAnyVisible<CUIMap>())
        m_pUIHandler->UpdateMapPosition(position, m_pMyPlayer->GetYaw());

    if (s_pEng->IsFreeCamera())
    {
        m_pShapes->SetViewBlockDistance(0);
        m_pShapes->UpdateVisible(&position);
        m_pGrassMng->UpdatePatchWindow(m_pxTerrain->GetWindowOrigin(), m_pxTerrain->GetViewRect());
        if (s_pEng->IsRecordingPath())
            s_pEng->RecordPathFrame(camera.GetEye(), camera.GetDirection(), GetElapsedTime());
    }
    else
    {
        // What stands between the eye and the player turns half transparent.
        m_pShapes->SetViewBlockDistance(camera.GetEye().Distance(position));
        m_pShapes->UpdateStreaming(s_pEng->IsPlayingPath() ? &camera.GetEye() : &position);
        m_pGrassMng->UpdateWindow(m_pxTerrain->GetFocusVertex());
    }
    m_pSky->Tick();
}

void CGameProcMain::TickCell()
{
    // While requests are held back the server would not hear of it.
    if (g_EntryWait.awaitsAnswer || !m_pMyPlayer->UpdateGridCell())
        return;
    const GridCell cell = m_pMyPlayer->m_regionCell;
    m_pLifeEntityMgr->SetVisibleCells(cell.x, cell.z);
    m_pDropedItemMgr->Cull(cell.x, cell.z);
    m_pCompanionMgr->CullByCell(cell.x, cell.z);
    SendRegionCell();
}

void CGameProcMain::TickTargetMarker()
{
    const CLifeEntity* target = FindEntity(m_pLifeEntityMgr->GetTargetSID());
    if (!target || !m_pDecalMgr)
        return;
    m_pDecalMgr->SetTargetInactive(!target->IsLifeNormal() || target->IsDead() || !target->m_bVisible);
    m_pDecalMgr->SetTargetPosition(target->GetPosition());
    m_pDecalMgr->SetTargetScale(RingSizeOf(*target));
    if (const auto kind = RingOf(*target))
        m_pDecalMgr->SetKind(*kind);
}

void CGameProcMain::TickMusic()
{
    if (std::exchange(g_ConversationMusic.stopRequested, false))
    {
        m_pBgmMgr->PauseDefaultMusic();
        g_pSoundMgr->HaltSound(g_iBgmHandle);
    }
    if (const int32_t soundId = std::exchange(g_ConversationMusic.requested, 0))
    {
        if (IsOneOf(m_pMyPlayer->GetZoneId(), 249, 253))
            PlayDialogueMusicOnce(soundId);
        else
            PlayDialogueMusic(soundId);
    }
    // A villager's music may be over before anybody ends it.
    if (g_pSoundMgr->GetSoundStatus(g_iBgmHandle) == 0 && !m_pMyPlayer->m_classChange.presenting)
        g_ConversationMusic.playing = false;
    if (g_ConversationMusic.playing)
    {
        m_pBgmMgr->SilenceAreas();
        m_pBgmMgr->PauseDefaultMusic();
        m_pBgmMgr->UpdateEffects(m_pMyPlayer->GetPosition());
    }
    else
        m_pBgmMgr->Update(m_pMyPlayer->GetPosition());
    m_pBgmMgr->Tick();
}

void CGameProcMain::TickSkillArea()
{
    if (!m_pDecalMgr)
        return;
    if (m_pDecalMgr->IsSkillDecalShown())
    {
        const Point mouse = s_pLocalInput->MousePos();
        Vector3 point = m_pDecalMgr->GetSkillPosition();
        if (!m_pShapes->PickVisiblePart(mouse.x, mouse.y, false, &point) &&
            m_pxTerrain->Pick(mouse.x, mouse.y))
            point = m_pxTerrain->GetPickedPos();
        m_pDecalMgr->SetSkillPosition(point);
    }
    m_pDecalMgr->Tick();
}

// Whoever leaves or has died goes at the end of a fade, and must do so in a minimised window too.
void CGameProcMain::TickFades()
{
    if (!g_bWorldShown)
        return;
    m_pLifeEntityMgr->UpdateFades();
    m_pPetMgr->UpdateFades();
    m_pCompanionMgr->UpdateFades();
}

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
    if (m_pMyPlayer->IsDyingOrDead() && g_ExitCountdown.Cancel())
        g_pMsgMgr->ShowWarning(kMessageNotNow);
    if (!g_ExitCountdown.IsRunning())
        return;

    const ExitKind kind = g_ExitCountdown.kind;
    const int elapsed = ToInt(GetElapsedTime() - *g_ExitCountdown.start);
    const int wait = IsInSafeZone(m_pMyPlayer->GetPosition()) ? 0 : kExitWaitSeconds;
    if (elapsed <= wait)
        return ShowExitCountdown(kind, wait - elapsed, wait > 0);
    if (kind == ExitKind::LeaveGame && elapsed <= wait + kSecondsToSave && !g_ExitCountdown.quickSlotsSaved)
        return;

    g_ExitCountdown.Cancel();
    m_pUIHandler->LeaveWorld();
    m_pUIHandler->GetTalkMgr()->RemoveAll();
    if (g_AutoHunt.running)
        CAutoHunter::SendStartStop(false);

    if (kind != ExitKind::LeaveGame)
    {
        SendCommand(Request(Command::Session,
                            kind == ExitKind::ToLogin ? SessionSub::ToLogin : SessionSub::ToCharacterSelect));
        return;
    }
    SendCommand(Request(Command::Session, SessionSub::LeaveGame));
    g_ExitCountdown.hangUp.Restart();
    if (s_pSocket)
        s_pSocket->ExpectClose();
    if (std::ranges::count(kExitModesThatQuitAtOnce, m_pMyPlayer->m_byExitMode))
        platform::RequestQuit();
}

void CGameProcMain::Render()
{
    if (!g_bWorldShown)
    {
        // Without a connection the player will never be placed, and must see the message.
        g_bWorldShown = g_bDisconnected;
        ShowLoadingProgress(100);
        return;
    }

    g_pSoundMgr->Tick();
    s_pEng->Clear(m_pSky->GetBackColor());
    RenderWorld();
    if (s_pEng->IsInterfaceShown())
        m_pUIHandler->Render();
    RenderFade();

    if (std::exchange(m_bScreenShot, false))
    {
        WriteLog("m_bScreenShot is true");
        TakeScreenShot();
    }
    s_pEng->Present();
}

void CGameProcMain::RenderWorld()
{
    m_pSky->Render();
    s_pEng->SetThirdLightOn();
    m_pxTerrain->Render();
    m_pPond->Render(true);
    m_pGrassMng->Render();
    m_pDropedItemMgr->RenderAll();
    m_pMapDynLightMgr->Render();
    m_pBoomObjectMgr->Render();
    m_pBgmMgr->Render();
    m_pShapes->SetCenter(m_pMyPlayer->GetPosition());
    m_pShapes->Render();

    m_pMissileMgr->Render();
    s_pFX->Render();
    if (m_pHouseSiteMgr->IsActive())
        m_pHouseSiteMgr->RenderPreview();
    m_pLifeEntityMgr->Render();
    m_pPetMgr->Render();
    m_pCompanionMgr->Render();
    m_pWaterFallMgr->Render();
    if (m_pDecalMgr)
        m_pDecalMgr->Render();

    m_pGlobalEffectMgr->Render();
    CJ8AlphaPrimitiveMgr::Render();
    if (m_pHouseSiteMgr->IsActive())
        m_pHouseSiteMgr->Render();
}

void CGameProcMain::PlayDialogueMusic(int soundId)
{
    m_pBgmMgr->SilenceAreas();
    g_pSoundMgr->StopSound(g_iBgmHandle);
    g_iBgmHandle = g_pSoundMgr->PlaySoundByID(soundId);
}

void CGameProcMain::PlayDialogueMusicOnce(int soundId)
{
    PlayDialogueMusic(soundId);
    g_pSoundMgr->SetSoundLoopCount(g_iBgmHandle, true);
}

float CGameProcMain::GetMoveHeight() const
{
    return m_pMyPlayer->Mover().GetPos(GetElapsedTime()).y;
}
