#include "procedures/GameProc.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcLogin.h"
#include "procedures/GameProcMain.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "ui/Attention.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"

namespace
{

constexpr int64_t kKeepAliveMilliseconds = 2000;

// Where the listener stands in the scene of the character select.
constexpr Vector3 kSelectScenePosition{233.0f, 11.7f, 215.0f};

void TickWindows()
{
    const CLocalInput& input = *CGameProc::s_pLocalInput;
    CGameProc::s_pUIMgr->Tick();
    CGameProc::s_pUIMgr->MouseProc(input.GetMouseFlags(), input.MousePos(), input.PrevMousePos());
}

// Without a connection, all that is left to do is to answer the message box, which then ends the program.
void TickLastMessage()
{
    CUIMsgBox& box = *CGameProc::s_pMsgBox;
    box.AddStyle(ui_style::kModal);
    TickWindows();
    if (!box.IsVisible())
        platform::RequestQuit();
}

}  // namespace

void CGameProc::Tick()
{
    s_pLocalInput->Tick();
    ReadAnswers();
    if (g_bDisconnected)
        return TickLastMessage();

    if (g_bUIInputEnabled)
        TickWindows();
    s_pFX->Tick();
    g_pSoundMgr->Tick();
    PumpPackets();
}

void CGameProc::Render()
{
    s_pUIMgr->Render();
    RenderFade();
}

bool CGameProc::ProcessPacket(ByteReader&)
{
    return true;
}

void CGameProc::SendKeepAlive()
{
    const int64_t now = Clock::Milliseconds();
    if (!s_keepAliveDeadline)
        s_keepAliveDeadline = now + kKeepAliveMilliseconds;

    if (now < *s_keepAliveDeadline || !(g_bInMainGame || s_pProcActive == s_pProcCharacterSelect))
        return;

    Send(Request(Command::KeepAlive));
    s_keepAliveDeadline = now + kKeepAliveMilliseconds;
}

bool CGameProc::ConnectGameServer(const std::string& host, uint16_t port)
{
    if (s_pSocket)
        s_pSocket->Close();
    else
        s_pSocket = std::make_unique<CGameSocket>();
    if (s_pSocket->Connect(host, port) == CGameSocket::ConnectResult::Connected)
        return true;

    BackToLogin();
    // The log-in's own texts take a mere notice's place. One that can be answered outlasts them.
    ShowMessageBox(GetTableString(CGameSocket::kTextCannotConnect), BoxStyle::Ok, [](BoxAnswer) {});
    return false;
}

void CGameProc::BackToLogin()
{
    g_bShowLoginScene = false;
    // The server ends the connection too, which must not count as a loss.
    if (s_pSocket)
        s_pSocket->Close();
    RequestNewProcedure(s_pProcLogin, Fade::Out);
}

void CGameProc::BackToCharacterSelect()
{
    g_pSoundMgr->SetListenerPosition(kSelectScenePosition);
    g_pSoundMgr->SetListenerOrientation({0, 0, 1}, {0, 1, 0});
    g_bHoldListener = true;

    if (s_pSocket)
        s_pSocket->DisableEncryption();
    // The character has left, though it is seen until the scene has faded out.
    g_EntryWait.awaitsAnswer = true;
    RequestNewProcedure(s_pProcCharacterSelect, Fade::Out);
}

void CGameProc::ReconnectZoneServer(std::string_view host, uint16_t port)
{
    // The name may lie in a packet that goes with the socket.
    const std::string newHost(host);
    s_pSocket.reset();
    g_pSoundMgr->StopSound(g_iBgmHandle);
    s_pProcMain->ConnectZoneServer(newHost, port);
}

void CGameProc::ChangeZone(int zone)
{
    g_pSoundMgr->StopSound(g_iBgmHandle);
    s_pProcMain->ChangeZoneTo(zone);
}

CUIMsgBox& CGameProc::SharedMessageBox()
{
    if (!s_pMsgBox)
    {
        s_pMsgBox = CUIMsgBox::CreateShared();
        if (g_pOptionMgr->screenWidth == Options::kSmallWidth)
            s_pMsgBox->Rescale(g_pOptionMgr->uiScaleX, g_pOptionMgr->uiScaleY);
    }
    return *s_pMsgBox;
}

void CGameProc::ShowMessageBox(std::string_view text, BoxStyle style, AnswerCallback onAnswer)
{
    SharedMessageBox().Show(text, style, std::move(onAnswer));
}

void QuitOnOk(BoxAnswer answer)
{
    if (answer == BoxAnswer::Ok)
        platform::RequestQuit();
}
