#include "procedures/GameProcMain.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Random.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/core/Device.h"
#include "engine/core/J8Mng.h"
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
#include "engine/world/ProjectShadow.h"
#include "engine/world/WaterFallMgr.h"
#include "input/CursorMgr.h"
#include "input/HotkeyMgr.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/commands/SessionCommands.h"
#include "packets/PacketHandler.h"
#include "packets/SceneHooks.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"
#include "procedures/MainInput.h"
#include "procedures/ModelCharactor.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "ui/UILoadingDlg.h"
#include "ui/UIScreen.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/events/AutoHunter.h"
#include "windows/items/UIWebPage.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/ConversationMusic.h"
#include "world/CurrentZone.h"
#include "world/Dungeon.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/MasterGroup.h"
#include "world/MunpaDataMgr.h"
#include "world/PlayerData.h"
#include "world/ServerList.h"
#include "world/WorldChannel.h"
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
#include "world/movement/PathGrid.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"

namespace
{
constexpr std::string_view kNewHotkeyFile = "newHotkey.ini";
constexpr int kZonesWithOwnTips[] = {1, 14, 15, 22, 23, 37, 108};

template <class T>
void Create(std::unique_ptr<T>& object)
{
    // The old one goes first, or it would clear the new one's global pointer.
    object.reset();
    object = std::make_unique<T>();
}

template <class T>
void DeleteLogged(std::unique_ptr<T>& object, std::string_view name, TimePoint start)
{
    object.reset();
    WriteLog("\t\t\t{} ({:.1f})", name, GetElapsedTime() - start);
}

// An update may bring new default keys, which then replace those of every account. A damaged file must not.
void AdoptNewHotkeys()
{
    if (!platform::FileExists(kNewHotkeyFile) || !HotkeyFile::Load(kNewHotkeyFile) ||
        !platform::RenameFile(kNewHotkeyFile, kDefaultHotkeyFile))
        return;
    for (const platform::FolderEntry& account : platform::ListFolder(kUserDataFolder))
    {
        if (account.name.find('.') == std::string::npos)
            platform::RemoveFile(fmt::format("{}\\{}\\{}", kUserDataFolder, account.name, kUserHotkeyFile));
    }
}

void LoadHotkeys()
{
    AdoptNewHotkeys();
    const std::string own = UserFilePath(kUserHotkeyFile);
    if (!platform::FileExists(own) || !g_HotkeyMgr.LoadFile(own))
        g_HotkeyMgr.LoadSoundPart(kDefaultHotkeyFile);
}

const TipMessageRow* DrawTip(int zone)
{
    const TipKind kind =
        std::ranges::count(kZonesWithOwnTips, zone) ? TipKind::SpecialZone : TipKind::Loading;
    std::vector<const TipMessageRow*> tips;
    for (const TipMessageRow& tip : g_pTableMgr->tips)
    {
        if (tip.kind == kind)
            tips.push_back(&tip);
    }
    return tips.empty() ? nullptr : tips[Random::Below(static_cast<int>(tips.size()))];
}

// Tells the server who comes.
ByteWriter EntryRequest(Command command)
{
    return Request(command).U32(g_LauncherServer.id).U16(g_bAutoLoginFlag).Text8(g_strSessionKey);
}

void EnterGame(CUIHandler& windows)
{
    SendCommand(EntryRequest(Command::EnterWorld));
    g_EntryWait.awaitsAnswer = true;
    windows.GetUIAlramButton()->SetAlarm(AlarmKind::PlayStatistics, true);
    windows.GetUIAlramButton()->SetAlarm(AlarmKind::Events, true);
    windows.GetUIEventProgress();
}
}  // namespace

CGameProcMain::CGameProcMain()
    : m_input(std::make_unique<MainInput>(*this)), m_pHomingShots(std::make_unique<CHomingShotList>())
{
    g_SceneHooks = {
        .changeZone = ChangeZone,
        .reconnect = ReconnectZoneServer,
        .backToLogin = BackToLogin,
        .backToCharacterSelect = BackToCharacterSelect,
        .setSkyClock = [this](int hour, int minute, int second) { SetSkyClock(hour, minute, second); },
    };
}

CGameProcMain::~CGameProcMain()
{
    g_SceneHooks = {};
    m_pHomingShots.reset();
    g_HotkeyMgr.ClearBindings();
    CGameProcMain::Release();
}

void CGameProcMain::Init()
{
    Create(m_pHouseSiteMgr);
    WriteLog("CGameProcMain::Init()");
    ShowLoadingScreen();
    if (m_byTableSet != s_pTableMgr->TableSet())
    {
        s_pTableMgr->LoadGameTables(m_byTableSet);
        ApplyServerRules();
        ShowLoadingProgress(20);
    }
    WriteLog("new CUILoadingDlg()");
    if (g_bWorldShown && g_bAwaitArrival)
        g_bWorldShown = g_bAwaitArrival = false;
    ShowLoadingProgress(30);

    s_pEng->DeleteLights();
    s_pEng->CreateDefaultLights();
    WriteLog("Light and Sound Release()");
    s_pEng->ResetCameras();
    s_pEng->SetPathPlayback(false);  // a flight is over the ground of its zone

    CreateScenery();
    ShowLoadingProgress(31);
    if (!m_bZoneChange)
        CreateGameObjects();
    CreateWorldObjects();

    SendKeepAlive();
    ShowLoadingProgress(39);
    LoadZone(GetCurrentZone());
    ShowLoadingProgress(g_bAwaitArrival ? 90 : 100);
    SendKeepAlive();

    g_bUIInputEnabled = true;
    s_pEng->SetDefaultRenderStates();
    ResetLights();

    if (m_bZoneChange)
        SendCommand(EntryRequest(Command::Teleport));
    else
        EnterGame(*m_pUIHandler);
    g_EntryWait.awaitsSystemPacket = true;
    if (g_bAwaitArrival)
        ShowLoadingProgress(100);
    // The effects of the last zone have gone.
    if (m_bZoneChange)
        m_pMyPlayer->RefreshStateFX();
    g_EntryWait.zoneRequestSent = false;
    g_bAwaitArrival = true;

    m_pUIHandler->GetUIInfoMainRight()->ResetCashShopConfirm(true);
    m_bLoading = false;
    WriteLog("Load End {}", g_iEnterZoneID);
    SendKeepAlive();

    g_pOptionMgr->UpdateUIScale();
    s_pEng->Zoom(0);
    WriteLog("CGameProcMain::Init() END");
    g_pSoundMgr->StopSound(g_iBgmHandle);
    g_ConversationMusic = {};
    if (m_bZoneChange)
        m_pLifeEntityMgr->SetPKStateOf(m_pMyPlayer->GetSID(), m_pMyPlayer->m_iPKState,
                                       m_pMyPlayer->m_byPKSide);
}

void CGameProcMain::ShowLoadingScreen() const
{
    // What is typed now could not be seen.
    CJ8UIEdit::ReleaseAllFocus();
    CUILoadingDlg& dialog = CUILoadingDlg::Shared();
    dialog.SetVisible(true);
    if (m_bZoneChange)
        dialog.SetContent(g_iEnterZoneID, g_iLoadingClassCode, GetCurrentZone(), nullptr,
                          DrawTip(g_iEnterZoneID));
    else
        dialog.SetContent(0, g_iLoadingClassCode, nullptr, s_pTableMgr->players.Find(g_iLoadingClassCode),
                          nullptr);
}

void CGameProcMain::CreateScenery()
{
    Create(m_pShapes);
    Create(m_pSky);
    Create(m_pxTerrain);
    Create(m_pBgmMgr);
    Create(m_pWaterFallMgr);
    Create(m_pMissileMgr);
    Create(m_pMapDynLightMgr);
    Create(m_pProjectShadow);
    Create(m_pGrassMng);

    m_pShapes->SetProgressHandler(ShowLoadingProgress);
    s_pEng->SetObstacles(
        {[this](Vector3& eye, float clearance) { m_pxTerrain->KeepAbove(eye, clearance); },
         [this](Vector3& eye, const Vector3& target) { m_pShapes->CheckCollision(eye, target); }});
}

void CGameProcMain::CreateGameObjects()
{
    // The last character may have left in the middle of a promotion, or without the interface.
    s_pEng->SetCameraMode(CameraMode::Follow);
    s_pEng->SetViewMode(ViewMode::Player);
    m_bFadeIdle = true;
    g_bShowUI = true;

    Create(m_pLifeEntityMgr);
    Create(m_pPacketHandler);
    Create(m_pRegionMgr);
    Create(m_pMyPlayer);
    Create(m_pPetMgr);
    Create(m_pCompanionMgr);
    Create(m_pPlayStats);
    Create(m_pMunpaDataMgr);
    ShowLoadingProgress(32);

    LoadHotkeys();
    m_input->Reset();
    s_pCursorMgr->SetChooser([this] { return m_input->ChooseCursor(); });
    Create(m_pUIHandler);
    Create(m_autoHunter);
    ShowLoadingProgress(37);
    g_pOptionMgr->LoadUserOption();
}

void CGameProcMain::CreateWorldObjects()
{
    m_pUIHandler->GetUICharacterStatus2();
    m_pUIHandler->GetUIHotkeyOption();
    m_pUIHandler->GetUIZazaHome();
    m_pUIHandler->GetUIWarMap();
    m_pUIHandler->GetUIOccupation();  // shows itself

    Create(m_pGlobalEffectMgr);
    Create(m_pDropedItemMgr);
    Create(m_pSKillEntityMgr);
    Create(m_pBoomObjectMgr);
    Create(m_pPathGrid);
    m_pMyPlayer->Mover().SetGrid(m_pPathGrid.get());
    m_pMyPlayer->m_info.zoneId = g_iEnterZoneID;

    Create(m_pPond);
    m_pPond->SetTerrain(m_pxTerrain.get());
    m_pGrassMng->SetEnabled(true);
}

void CGameProcMain::ResetLights()
{
    constexpr size_t kLitAtFirst = 3;
    for (size_t index = 0; index < gfx::kLightCount; ++index)
        g_pD3DDevice->EnableLight(index, false);
    for (size_t index = 0; index <= kLitAtFirst; ++index)
    {
        if (CJ8Light* light = s_pEng->GetLight(index))
            light->Info().on = index < kLitAtFirst;
    }
}

void CGameProcMain::Release()
{
    // It is released when it is left, and again when it is deleted.
    if (!m_pMyPlayer)
        return;

    m_pHouseSiteMgr.reset();
    g_pSoundMgr->StopSound(g_iBgmHandle);
    if (CUIPartyInfo* party = m_pUIHandler->Existing<CUIPartyInfo>())
        party->StopHarmonySound();
    m_pPetMgr->Clear();
    m_pCompanionMgr->Clear();
    if (!m_bZoneChange)
    {
        m_pPetMgr.reset();
        m_pCompanionMgr.reset();
    }

    const TimePoint start = GetElapsedTime();
    WriteLog("      ^^^^^^^^^  GameProcMain Release Start  ^^^^^^^^^^^ ");
    s_pFX->Release();
    WriteLog("\t\t\ts_pFX ({:.1f})", GetElapsedTime() - start);

    s_pEng->SetObstacles({});
    DeleteLogged(m_pShapes, "m_pShapes", start);
    DeleteLogged(m_pSky, "m_pSky", start);
    DeleteLogged(m_pGlobalEffectMgr, "m_pGlobalEffectMgr", start);
    DeleteLogged(m_pxTerrain, "m_pxTerrain", start);
    DeleteLogged(m_pDecalMgr, "m_pDecalMgr", start);
    DeleteLogged(m_pBgmMgr, "m_pBgmMgr", start);
    DeleteLogged(m_pWaterFallMgr, "m_pWaterFallMgr", start);
    DeleteLogged(m_pMissileMgr, "m_pMissileMgr", start);
    DeleteLogged(m_pMapDynLightMgr, "m_pMapDynLightMgr", start);
    DeleteLogged(m_pProjectShadow, "m_pProjectShadow", start);
    DeleteLogged(m_pGrassMng, "m_pGrassMng", start);
    DeleteLogged(m_pDropedItemMgr, "m_pDropedItemMgr", start);
    DeleteLogged(m_pSKillEntityMgr, "m_pSKillEntityMgr", start);
    DeleteLogged(m_pBoomObjectMgr, "m_pBoomObjectMgr", start);

    m_pMyPlayer->Mover().SetGrid(nullptr);
    if (m_bZoneChange)
    {
        m_pLifeEntityMgr->Clear();
        m_pMyPlayer->SetSelectMark(false, MarkMode::Hover);
    }
    else
        ReleaseGameObjects(start);

    m_pPathGrid.reset();
    DeleteLogged(m_pPond, "m_pPond", start);
    FlushCharacterModelCaches();
    DeleteAllEngineResources();
    if (g_pUITooltip)
    {
        g_pUITooltip->Clear();
        g_pUITooltip->SetVisible(false);
    }
    g_pOptionMgr->SaveUserOption();
    WriteLog("\t\t\tCGameProcMain End ({:.1f})", GetElapsedTime() - start);
}

void CGameProcMain::ReleaseGameObjects(TimePoint start)
{
    s_pCursorMgr->SetChooser({});
    s_pCursorMgr->HideCursor(false);  // as the free camera does
    DeleteLogged(m_pPacketHandler, "m_pPacketHandler", start);
    m_autoHunter.reset();
    DeleteLogged(m_pUIHandler, "m_pUIHandler", start);
    // What was being tried in a window of options goes with it.
    g_pOptionMgr->DropChanges();
    DeleteLogged(m_pRegionMgr, "m_pRegionMgr", start);
    m_pLifeEntityMgr->RemoveMyPlayer();
    DeleteLogged(m_pLifeEntityMgr, "m_pLifeEntityMgr", start);
    DeleteLogged(m_pMyPlayer, "m_pMyPlayer", start);
    ResetPlayerData();
    m_pMunpaDataMgr->SaveToFile();
    DeleteLogged(m_pMunpaDataMgr, "m_pMunpaDataMgr", start);
    m_pPlayStats.reset();
    g_EntryWait = {};
}

void CGameProcMain::ChangeZoneTo(int zone)
{
    if (!g_bDisconnected)
        s_pMsgMgr->HideWaitingWindow();
    m_pUIHandler->CloseAll();
    EndOwnQuestions();
    m_pMyPlayer->m_casting.CancelCasting(false);
    m_pMyPlayer->ResetToStand();
    g_EntryWait.StopPortalClock();
    g_EntryWait.changesZone = true;
    // Whoever is still waiting to appear belongs to the place that is being left.
    CLifeEntityMgr::ClearRawQueue();
    CLifeEntityMgr::ClearDeferredQueue();
    m_pRegionMgr->Build(0, 0, {});

    if (zone == m_pMyPlayer->GetZoneId())
    {
        m_pLifeEntityMgr->Clear();
        m_pPetMgr->Clear();
        m_pCompanionMgr->Clear();
        Create(m_pDropedItemMgr);
        SendCommand(EntryRequest(Command::Teleport));
        return;
    }

    if (g_Dungeon.onMission)
        m_pUIHandler->GetUIDunGeonMission()->SetActive(false);
    g_Dungeon.SetTime(0);
    m_pUIHandler->HideExisting<CUIDunGeonTime>();

    m_pUIHandler->LeaveZone();
    m_bZoneChange = true;
    Release();
    g_iEnterZoneID = zone;
    g_ZoneChannel.reset();
    Init();
    s_pUIMgr->ResetPointerState(false);

    const ZoneTableRow* row = GetCurrentZone();
    if (row)
        m_pMyPlayer->SetLightLevel(row->lightLevel);
    const bool atHome = row && row->zoneType == ZoneType::Home && g_OwnHouse.Is(g_OwnHouse.clickedId);
    m_pUIHandler->GetUIRest()->SetVisible(atHome);
    m_pUIHandler->GetUIRest()->ShowHome(atHome);
    m_bZoneChange = false;
}

bool CGameProcMain::ProcessPacket(ByteReader& packet)
{
    m_pPacketHandler->ProcessPacket(packet);
    return true;
}

void CGameProcMain::OnWindowMove()
{
    if (m_pUIHandler && m_pUIHandler->IsAnyVisible<CUIWebPage>())
        m_pUIHandler->GetUIWebPage()->Reposition();
}

void CGameProcMain::OnCloseRequest()
{
    m_pUIHandler->OnEscape();
}

void CGameProcMain::OnWindowActivated()
{
    if (m_pUIHandler)
        m_pUIHandler->RestoreWebViews();
}

void CGameProcMain::ConnectZoneServer(const std::string& host, uint16_t port)
{
    if (!ConnectGameServer(host, port))
        return;
    s_pSocket->DisableEncryption();
    // What the last server was asked, this one has not been.
    g_EntryWait.zoneRequestSent = false;
    SendCommand(Request(Command::ZoneEntry, ZoneEntrySub::Enter)
                    .Text8(g_strAccount)
                    .Text8("0")
                    .U32(m_pMyPlayer->GetTID()));
    g_EntryWait.zoneRequestSent = true;
}

void CGameProcMain::RebuildDeviceObjects(bool reset)
{
    InvalidateDeviceObjects(reset);
    ResetDevice(reset);
    RestoreDeviceObjects(reset);
}

void CGameProcMain::InvalidateDeviceObjects(bool reset)
{
    if (!reset)
        s_pUIMgr->OnDeviceLost();
}

void CGameProcMain::ResetDevice(bool reset)
{
    if (reset)
    {
        s_pEng->Reset();
        s_pEng->SetDefaultRenderStates();
    }
    else if (m_pUIHandler)
        m_pUIHandler->GetUIDisplayOption()->ApplyMode();
}

void CGameProcMain::RestoreDeviceObjects(bool reset)
{
    if (reset)
        return;
    s_pUIMgr->OnDeviceReset();
    if (m_pUIHandler)
        m_pUIHandler->GetUIDisplayOption()->FinishMode();
}
