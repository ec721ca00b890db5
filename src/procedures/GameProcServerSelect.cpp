/*
 * Runs the screen between log-in and character selection. Init asks for the server list, and
 * ProcessPacket passes the answers on: a list fills the window, and the reply to a choice brings
 * either a reason for refusal or an address. An accepted reply only stores the address and sets
 * m_connectState; the next Tick that sees it connects and asks for the change of procedure. That
 * state and the pending m_selection together make IsBusy, which keeps Enter from choosing again
 * meanwhile.
 */
#include "procedures/GameProcServerSelect.h"

#include "base/Log.h"
#include "engine/fx/J8FXManager.h"
#include "input/LocalInput.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcMain.h"
#include "procedures/LoadWindow.h"
#include "procedures/ProcedureSwitch.h"
#include "procedures/login/LoginProtocol.h"
#include "procedures/login/MenuScene.h"
#include "procedures/login/UIServerSelect.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "world/GameEng.h"
#include "world/ServerList.h"

namespace
{

constexpr MenuScene::Setting kScene{
    .eye = {0, 2.2f, -6.5f},
    .lookAt = {0, 2.2f, 0},
    .picture = "UI\\dxt\\ServerSelect_BG.dxt",
    .pictureBottom = 0.75f,
    .effect = "fx\\openloading.fxb",
    .effectPosition = {5.5f, 6.5f, 2},
    .effectRoll = 3.14f,
    .weather = "FX\\ef_bg_arrow.fxb",
};
constexpr Color kClearColor = 0xFF00FF00;
constexpr float kEyeLightRange = 10000;

// The engine has lights only once the player has been in the world.
void LightFromTheEye(const CGameEng& engine)
{
    if (CJ8Light* first = engine.GetLight(0))
    {
        first->PosSet(g_CameraState.eye);
        first->Info().range = kEyeLightRange;
    }
    // The condition fetches the light, so the loop ends at the first index that has none.
    for (size_t i = 0; const CJ8Light* light = engine.GetLight(i); ++i)
        light->Apply();
}

}  // namespace

CGameProcServerSelect::CGameProcServerSelect() = default;

CGameProcServerSelect::~CGameProcServerSelect()
{
    // Named with its class because a destructor does not reach overrides further down; this says
    // plainly which Release runs.
    CGameProcServerSelect::Release();
}

void CGameProcServerSelect::Init()
{
    // A choice still waiting from an earlier visit would keep IsBusy true and block Enter here.
    m_selection.End();
    m_scene = std::make_unique<MenuScene>(kScene);

    m_window = LoadWindow<CUIServerSelect>("UI\\ui_ServerSelect.uif");
    m_window->SetVisible(false);
    m_window->SetCenter(g_UIScreen.size.width / 2, g_UIScreen.size.height / 2);
    m_window->SetAnchor(UIAnchor::Centre);

    // An Enter that is left over from the log-in window must not choose a server.
    s_pLocalInput->ClearKey(Key::Enter);
    s_pLocalInput->ClearKey(Key::KeypadEnter);
    m_list.Send(Request(Command::Login, LoginSub::ListServers));
}

void CGameProcServerSelect::Release()
{
    s_pFX->Release();
    m_scene.reset();
    m_window.reset();
    m_connectState = ConnectState::Idle;
    m_selection.End();
}

void CGameProcServerSelect::Tick()
{
    m_scene->TickCamera();
    CGameProc::Tick();
    // Connecting is left to the frame loop; the packet handler has only noted the address.
    if (m_connectState == ConnectState::Requested)
        ConnectChosenServer();

    // Without a list there is still the way out.
    if (m_list.HasRunOut())
        m_window->FillServerWindow();

    m_scene->TickEffects();
    LightFromTheEye(*s_pEng);
    // The latch is taken before IsBusy is asked, so an Enter pressed while busy is used up and
    // does not choose a server later.
    if (s_pLocalInput->TakeEnterLatch() && !IsBusy())
        m_window->RequestSelectedServer();
}

void CGameProcServerSelect::Render()
{
    s_pEng->Clear(kClearColor);
    m_scene->Render();
    CGameProc::Render();
    s_pEng->Present();
}

bool CGameProcServerSelect::ProcessPacket(ByteReader& packet)
{
    // The command byte has been read by the time this gives false. A log-in packet with an unknown
    // second byte still counts as handled.
    if (static_cast<Command>(packet.U8()) != Command::Login)
        return false;

    switch (static_cast<LoginSub>(packet.U8()))
    {
    case LoginSub::ServerList: OnServerList(packet); break;
    case LoginSub::SelectReply: OnSelectReply(packet); break;
    default: break;
    }
    return true;
}

void CGameProcServerSelect::OnServerList(ByteReader& in)
{
    ServerGroups groups = ParseServerList(in);
    // A damaged list changes nothing: the old groups stay, and m_list goes on waiting, so Tick can
    // still notice that it has run out.
    if (in.Failed())
        return;
    m_list.End();

    if (groups.empty())
        WriteLog("리스트가 0이다 미쳣다! =ㅁ=!!");
    g_ServerGroups = std::move(groups);
    m_window->FillServerWindow();
}

void CGameProcServerSelect::SelectServer(int16_t groupKey, int16_t serverId)
{
    g_bySelectedGroup = static_cast<uint8_t>(groupKey);
    g_bySelectedServer = static_cast<uint8_t>(serverId);

    // The group is checked first, since its server table can be looked into only if the group
    // exists.
    const auto group = g_ServerGroups.find(groupKey);
    if (group == g_ServerGroups.end() || !group->second.servers.contains(serverId))
        return;

    s_pMsgBox->SetVisible(false);  // what was said about the last choice
    // Holding the result of Send is what makes IsBusy true until the reply comes or the wait is
    // over.
    m_selection = Send(Request(Command::Login, LoginSub::SelectServer).I16(groupKey).I16(serverId));
    g_strServerName = group->second.servers.at(serverId).name;
    m_window->SaveSelection();
    WriteLog("Send Server Select!!");
    s_pProcMain->SetTableSet(group->second.IsSecondGeneration() ? 1 : 0);
}

bool CGameProcServerSelect::IsBusy() const
{
    return m_connectState != ConnectState::Idle || m_selection.IsOut();
}

void CGameProcServerSelect::OnSelectReply(ByteReader& in)
{
    // The text that follows has two meanings: the host if accepted, else the reason to show. The
    // port is read only in the first case.
    const bool accepted = static_cast<LoginResult>(in.U8()) == LoginResult::Accepted;
    std::string hostOrReason = in.Text8();
    const uint32_t port = accepted ? in.U32() : 0;
    // The port comes as 32 bits but is kept in 16. One such as 70000 fails the packet instead of
    // being cut down to 4464.
    if (!std::in_range<uint16_t>(port))
        in.Fail();
    if (in.Failed())
        return;

    m_selection.End();
    if (!accepted)
    {
        ShowMessageBox(hostOrReason);
        return;
    }

    m_host = std::move(hostOrReason);
    m_port = static_cast<uint16_t>(port);
    m_connectState = ConnectState::Requested;
}

void CGameProcServerSelect::ConnectChosenServer()
{
    // Set before the attempt, so that Tick makes one attempt for an accepted reply and not one in
    // each frame.
    m_connectState = ConnectState::Done;
    if (!ConnectGameServer(m_host, m_port))
        return;
    s_pDissolve->SetMode(CDissolve::Mode::Plain);
    RequestNewProcedure(s_pProcCharacterSelect, Fade::Out);
}
