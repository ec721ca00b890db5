/*
 * Builds, swaps and tears down what the main game owns. Two lifetimes run through it: the session,
 * with the player, the windows and the characters, lasts from Init to Release, while the zone,
 * with terrain, shapes and items, is replaced when ChangeZoneTo goes to a different place. Init
 * makes the zone, then the session, and joins them in EnterZone; a change of zone repeats the zone
 * steps around the living session. The obstacle callbacks and the player's path grid reach into
 * the zone, so they are detached before it is destroyed. g_EntryWait carries the state of an
 * arrival over to the frame code.
 */
#include "procedures/GameProcMain.h"

#include "base/Random.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/core/Device.h"
#include "engine/core/J8Mng.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/CursorMgr.h"
#include "input/HotkeyMgr.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/commands/SessionCommands.h"
#include "packets/SceneHooks.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"
#include "procedures/GameProcMainObjects.h"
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
#include "windows/items/UIWebPage.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIAlramButton.h"
#include "world/ConversationMusic.h"
#include "world/CurrentZone.h"
#include "world/Dungeon.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/MasterGroup.h"
#include "world/PlayerData.h"
#include "world/ServerList.h"
#include "world/WorldChannel.h"
#include "world/flight/HomingShotList.h"
#include "world/movement/MoveController.h"

namespace
{
constexpr std::string_view kNewHotkeyFile = "newHotkey.ini";
constexpr int kZonesWithOwnTips[] = {1, 14, 15, 22, 23, 37, 108};

// An update may bring new default keys, which then replace those of every account. A damaged file must not.
void AdoptNewHotkeys()
{
    // The tests run left to right: the file must exist and load before it is renamed to the
    // default. If one fails, the function ends before an account's own keys are removed. The
    // rename also keeps the next start from adopting the same file again.
    if (!platform::FileExists(kNewHotkeyFile) || !HotkeyFile::Load(kNewHotkeyFile) ||
        !platform::RenameFile(kNewHotkeyFile, kDefaultHotkeyFile))
        return;
    for (const platform::FolderEntry& account : platform::ListFolder(kUserDataFolder))
    {
        // A name with a dot is not taken for an account folder, which rules out "." and ".." as
        // well as files with an extension.
        if (account.name.find('.') == std::string::npos)
            platform::RemoveFile(fmt::format("{}\\{}\\{}", kUserDataFolder, account.name, kUserHotkeyFile));
    }
}

void LoadHotkeys()
{
    // This comes first because it may delete the very file looked up next; the account then falls
    // back to the default file.
    AdoptNewHotkeys();
    const std::string own = UserFilePath(kUserHotkeyFile);
    if (!platform::FileExists(own) || !g_HotkeyMgr.LoadFile(own))
        g_HotkeyMgr.LoadSoundPart(kDefaultHotkeyFile);
}

// Gathers the tips of the kind that suits the zone and draws one of them: zone 14 is in the list
// above and gets a SpecialZone tip, zone 2 a Loading one. The result points into the tip table and
// is null when the table has none of that kind.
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

CUILoadingDlg& OpenLoadingScreen()
{
    WriteLog("CGameProcMain::Init()");
    // What is typed now could not be seen.
    CJ8UIEdit::ReleaseAllFocus();
    CUILoadingDlg& dialog = CUILoadingDlg::Shared();
    dialog.SetVisible(true);
    return dialog;
}

// After the objects themselves.
void FinishRelease()
{
    // The caches go first, so that no cached model outlives the resources deleted on the next
    // line.
    FlushCharacterModelCaches();
    DeleteAllEngineResources();
    if (g_pUITooltip)
    {
        g_pUITooltip->Clear();
        g_pUITooltip->SetVisible(false);
    }
    g_pOptionMgr->SaveUserOption();
    // The time counts from the start that ReleaseZone has noted, so that must have run before.
    WriteLog("\t\t\tCGameProcMain End ({:.1f})", GetElapsedTime() - g_releaseStart);
}

// Tells the server who comes.
ByteWriter EntryRequest(Command command)
{
    // EnterWorld and Teleport share this body, so a change of a field, its width or its place
    // alters both requests.
    return Request(command).U32(g_LauncherServer.id).U16(g_bAutoLoginFlag).Text8(g_strSessionKey);
}

void EnterGame(CUIHandler& windows)
{
    SendCommand(EntryRequest(Command::EnterWorld));
    // While this is set, TickCell does not report the player's cell.
    g_EntryWait.awaitsAnswer = true;
    windows.GetUIAlramButton()->SetAlarm(AlarmKind::PlayStatistics, true);
    windows.GetUIAlramButton()->SetAlarm(AlarmKind::Events, true);
    windows.GetUIEventProgress();
}
}  // namespace

CGameProcMain::CGameProcMain()
    : m_input(std::make_unique<MainInput>(*this)), m_pHomingShots(std::make_unique<CHomingShotList>())
{
    // The sky clock hook captures this object, so the destructor empties the hooks before it takes
    // anything apart.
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
    // Naming the class makes plain that this very Release runs, as a virtual call from a
    // destructor would not reach a derived class. After an earlier release it returns at once.
    CGameProcMain::Release();
}

void CGameProcMain::Init()
{
    OpenLoadingScreen().SetContent(0, g_iLoadingClassCode, nullptr,
                                   s_pTableMgr->players.Find(g_iLoadingClassCode), nullptr);
    // m_byTableSet starts as 0xFF and is chosen through SetTableSet. When the tables of that set
    // are loaded already, as on a return to the same kind of server, this step is skipped.
    if (m_byTableSet != s_pTableMgr->TableSet())
    {
        s_pTableMgr->LoadGameTables(m_byTableSet);
        ApplyServerRules();
        ShowLoadingProgress(20);
    }
    CreateZone();
    CreateSession();
    EnterZone();
    EnterGame(*m_session->windows);
    ShowLoadingProgress(100);
    FinishLoading();
}

void CGameProcMain::CreateZone()
{
    WriteLog("new CUILoadingDlg()");
    // Render shows the loading progress instead of the world until the arrival has moved on from
    // here.
    g_EntryWait.arrival = Arrival::Loading;
    ShowLoadingProgress(30);

    s_pEng->DeleteLights();
    s_pEng->CreateDefaultLights();
    WriteLog("Light and Sound Release()");
    s_pEng->ResetCameras();
    s_pEng->SetPathPlayback(false);  // a flight is over the ground of its zone

    m_zone = std::make_unique<Zone>();
    m_zone->shapes->SetProgressHandler(ShowLoadingProgress);
    // These callbacks look up m_zone at each call without testing it, so ReleaseZone has to take
    // them away before it resets m_zone.
    s_pEng->SetObstacles(
        {[this](Vector3& eye, float clearance) { m_zone->terrain->KeepAbove(eye, clearance); },
         [this](Vector3& eye, const Vector3& target) { m_zone->shapes->CheckCollision(eye, target); },
         [this](const Vector3& eye) { return m_zone->river->GetHeight(eye.x, eye.z); }});
    m_zone->river->SetTerrain(&*m_zone->terrain);
    m_zone->grass->SetEnabled(true);
    ShowLoadingProgress(31);
}

void CGameProcMain::CreateSession()
{
    // The last character may have left in the middle of a promotion, or without the interface.
    s_pEng->SetCameraMode(CameraMode::Follow);
    s_pEng->SetViewMode(ViewMode::Player);
    // TickCameraFade starts a fade only from the idle state; a false left over from the last
    // character would swallow the first one.
    m_bFadeIdle = true;
    g_bShowUI = true;

    ShowLoadingProgress(32);
    LoadHotkeys();
    m_input->Reset();
    m_session = std::make_unique<Session>();
    s_pCursorMgr->SetChooser([this] { return m_input->ChooseCursor(); });
    ShowLoadingProgress(37);
    g_pOptionMgr->LoadUserOption();
}

void CGameProcMain::EnterZone()
{
    m_session->windows->GetUICharacterStatus2();
    m_session->windows->GetUIHotkeyOption();
    m_session->windows->GetUIZazaHome();
    m_session->windows->GetUIWarMap();
    m_session->windows->GetUIOccupation();  // shows itself
    // The grid belongs to the zone, but the player outlives it. ReleaseZone therefore sets null
    // here before the zone goes, and the next EnterZone hands over the new grid.
    m_session->player->Mover().SetGrid(&*m_zone->pathGrid);
    m_session->player->m_info.zoneId = g_iEnterZoneID;

    // No frame runs during the load, so a keep-alive goes out right before it and another right
    // after.
    SendKeepAlive();
    ShowLoadingProgress(39);
    LoadZone(GetCurrentZone());
    // ChangeZoneTo has set changesZone and shows no further progress, hence 100. Init still has to
    // enter the game and shows 100 itself afterwards.
    ShowLoadingProgress(g_EntryWait.changesZone ? 100 : 90);
    SendKeepAlive();

    g_bUIInputEnabled = true;
    s_pEng->SetDefaultRenderStates();
    ResetLights();
}

void CGameProcMain::FinishLoading()
{
    g_EntryWait.awaitsSystemPacket = true;
    g_EntryWait.zoneRequestSent = false;

    m_session->windows->GetUIInfoMainRight()->ResetCashShopConfirm(true);
    m_bLoading = false;
    WriteLog("Load End {}", g_iEnterZoneID);
    SendKeepAlive();

    g_pOptionMgr->UpdateUIScale();
    s_pEng->Zoom(0);
    WriteLog("CGameProcMain::Init() END");
    g_pSoundMgr->StopSound(g_iBgmHandle);
    // A request or stop left from before the load would otherwise be carried out by the next
    // TickMusic.
    g_ConversationMusic = {};
}

void CGameProcMain::ResetLights()
{
    constexpr size_t kLitAtFirst = 3;
    for (size_t index = 0; index < gfx::kLightCount; ++index)
        g_pD3DDevice->EnableLight(index, false);
    // The <= takes in one light more than are lit: 0, 1 and 2 are switched on and 3 is switched
    // off. An index without a light gives null and is passed over.
    for (size_t index = 0; index <= kLitAtFirst; ++index)
    {
        if (CJ8Light* light = s_pEng->GetLight(index))
            light->Info().on = index < kLitAtFirst;
    }
}

void CGameProcMain::Release()
{
    // It is released when it is left, and again when it is deleted.
    if (!m_session)
        return;

    // This works on the player, windows and characters of the session, so it must run before the
    // session is reset below.
    ReleaseZone();
    s_pCursorMgr->SetChooser({});
    s_pCursorMgr->HideCursor(false);  // as the free camera does
    m_session->guildMarks->SaveToFile();
    m_session.reset();
    // What was being tried in a window of options goes with it.
    g_pOptionMgr->DropChanges();
    ResetPlayerData();
    g_EntryWait = {};
    // The options are saved in here, so DropChanges has to come before it, or values that were
    // only being tried would be written.
    FinishRelease();
}

void CGameProcMain::ReleaseZone()
{
    g_pSoundMgr->StopSound(g_iBgmHandle);
    if (CUIPartyInfo* party = m_session->windows->Existing<CUIPartyInfo>())
        party->StopHarmonySound();
    m_session->pets->Clear();
    m_session->companions->Clear();

    g_releaseStart = GetElapsedTime();
    WriteLog("      ^^^^^^^^^  GameProcMain Release Start  ^^^^^^^^^^^ ");
    s_pFX->Release();
    WriteLog("\t\t\ts_pFX ({:.1f})", GetElapsedTime() - g_releaseStart);

    s_pEng->SetObstacles({});
    m_session->player->Mover().SetGrid(nullptr);
    m_session->characters->Clear();
    m_session->player->SetSelectMark(false, MarkMode::Hover);
    m_zone.reset();
}

// Ends what the player is doing, then takes one of two paths. In the zone the player is in
// already, nothing is loaded: the others and the items are cleared and the server is asked for the
// new place. For a different zone the zone objects are destroyed and built again while the session
// stays.
void CGameProcMain::ChangeZoneTo(int zone)
{
    if (!g_bDisconnected)
        s_pMsgMgr->HideWaitingWindow();
    m_session->windows->CloseAll();
    EndOwnQuestions();
    m_session->player->m_casting.CancelCasting(false);
    m_session->player->ForgetStrike();
    m_session->player->ResetToStand();
    g_EntryWait.StopPortalClock();
    g_EntryWait.changesZone = true;
    // Whoever is still waiting to appear belongs to the place that is being left.
    CLifeEntityMgr::ClearRawQueue();
    CLifeEntityMgr::ClearDeferredQueue();
    m_session->regions->Build(0, 0, {});

    if (zone == m_session->player->GetZoneId())
    {
        m_session->characters->Clear();
        m_session->pets->Clear();
        m_session->companions->Clear();
        m_zone->items.Renew();
        SendCommand(EntryRequest(Command::Teleport));
        return;
    }

    if (g_Dungeon.onMission)
        m_session->windows->GetUIDunGeonMission()->SetActive(false);
    g_Dungeon.SetTime(0);
    m_session->windows->HideExisting<CUIDunGeonTime>();

    m_session->windows->LeaveZone();
    ReleaseZone();
    FinishRelease();
    // EnterZone copies this number to the player, and from then on the test above sends a change
    // to the same zone down the short path.
    g_iEnterZoneID = zone;
    g_ZoneChannel.reset();

    OpenLoadingScreen().SetContent(zone, g_iLoadingClassCode, GetCurrentZone(), nullptr, DrawTip(zone));
    CreateZone();
    EnterZone();
    SendCommand(EntryRequest(Command::Teleport));
    FinishLoading();
    // The effects of the last zone have gone.
    m_session->player->RefreshStateFX();
    // ReleaseZone has emptied the character list, so the player's own PK state and title are
    // entered again.
    m_session->characters->SetPKStateOf(m_session->player->GetSID(), m_session->player->m_iPKState,
                                        m_session->player->m_byTitleClass);
    s_pUIMgr->ResetPointerState(false);

    if (const ZoneTableRow* row = GetCurrentZone())
        m_session->player->SetLightLevel(row->lightLevel);
    m_session->windows->GetUIRest()->SetVisible(IsAtHome());
    m_session->windows->GetUIRest()->ShowHome(IsAtHome());
}

bool CGameProcMain::ProcessPacket(ByteReader& packet)
{
    // Needs a session, so packets may be passed on only between Init and Release. Each one is
    // reported as handled.
    m_session->packets->ProcessPacket(packet);
    return true;
}

void CGameProcMain::OnWindowMove()
{
    if (m_session && m_session->windows->IsAnyVisible<CUIWebPage>())
        m_session->windows->GetUIWebPage()->Reposition();
}

void CGameProcMain::OnCloseRequest()
{
    m_session->windows->OnEscape();
}

void CGameProcMain::OnWindowActivated()
{
    if (m_session)
        m_session->windows->RestoreWebViews();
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
                    .U32(m_session->player->GetTID()));
    // Raised only after the request has been handed over, and lowered before it, so the flag
    // speaks of this connection and not of the last.
    g_EntryWait.zoneRequestSent = true;
}

// With `reset` the outer two steps do nothing and the engine alone is reset. For a new display
// mode the interface gives up its device objects first, the option window applies the mode, and
// then the interface restores them; the order must stay, as the middle step changes the device.
// Before a session exists the window's part is left out.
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
    else if (m_session)
        m_session->windows->GetUIDisplayOption()->ApplyMode();
}

void CGameProcMain::RestoreDeviceObjects(bool reset)
{
    if (reset)
        return;
    s_pUIMgr->OnDeviceReset();
    if (m_session)
        m_session->windows->GetUIDisplayOption()->FinishMode();
}
