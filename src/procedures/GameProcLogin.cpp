/*
 * Connects to a log-in server, sends the account with a proof of identity, and on acceptance
 * stores the session's keys and moves on to the server selection. Init either logs in by itself
 * from the global account data or builds the window for the player to do so. SendLogin sets a
 * deadline that serves twice: MayTryAgain holds back a repeat until it has passed, and Tick then
 * stops waiting for an answer. A refusal closes the connection, and a new one is opened where
 * another try is possible. Message boxes can outlast the scene, so their callbacks reach it
 * through s_pProcLogin.
 */
#include "procedures/GameProcLogin.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Random.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "platform/Events.h"
#include "platform/Files.h"
#include "procedures/BackgroundMusic.h"
#include "procedures/GameProcServerSelect.h"
#include "procedures/LoadWindow.h"
#include "procedures/ProcedureSwitch.h"
#include "procedures/login/LoginDigest.h"
#include "procedures/login/LoginProtocol.h"
#include "procedures/login/MenuScene.h"
#include "procedures/login/UILogin.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "settings/Scramble.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "world/GameEng.h"

namespace
{

constexpr MenuScene::Setting kScene{
    .eye = {0, -1.3f, -3.5f},
    .lookAt = {0, -1.3f, 0.1f},
    .picture = "UI\\LoginBG.dxt",
    .effect = "fx\\ef_sellect_light.fxb",
    .effectPosition = {0, -3, 10},
    .weather = "FX\\ef_bg_maehwa.fxb",
};
constexpr std::string_view kMusic = "Snd\\bgm_quest_02.mp3";
constexpr float kWindowBottomMargin = 120;

constexpr std::string_view kServerSection = "LOGIN_SERVER";

constexpr float kResendSeconds = 10;
constexpr float kShortWaitSeconds = 5;

constexpr int32_t kMessageLoggingIn = 20000;
constexpr int32_t kMessageNoLoginServer = 20010;
constexpr int32_t kTextLongWait = 1098;
constexpr int32_t kTextShortWait = 1099;

// What the file leaves out is the launcher's. It is not written back: the next start may name another.
bool ConnectToListedServer(const CIniFile& file, int64_t index)
{
    // Address and port fall back separately: for index 2, a file with IP_2 but no Port_2 gives its
    // own address with the launcher's port.
    const std::string host =
        file.FindString(kServerSection, fmt::format("IP_{}", index)).value_or(g_LauncherServer.address);
    const int64_t port =
        file.FindInt(kServerSection, fmt::format("Port_{}", index)).value_or(g_LauncherServer.port);

    const std::optional<std::string> address = platform::LookUpAddress(host);
    // The range is checked before the cast below, which would turn a port of 70000 into 4464 and
    // reach for the wrong one.
    if (!address || !std::in_range<uint16_t>(port))
    {
        WriteLog("CGameProcLogin - log-in server {} has no usable address: {}, port {}", index, host, port);
        return false;
    }
    return CGameProc::s_pSocket->Connect(*address, static_cast<uint16_t>(port)) ==
           CGameSocket::ConnectResult::Connected;
}

}  // namespace

CGameProcLogin::CGameProcLogin() = default;

CGameProcLogin::~CGameProcLogin()
{
    // Named with its class because a virtual call from a destructor doesn't reach a derived class
    // anyway.
    CGameProcLogin::Release();
}

void CGameProcLogin::Init()
{
    ConvertUserFolders();
    // A deadline left from an earlier visit would make MayTryAgain hold back the first log-in of
    // this one.
    m_resendDeadline = {};

    // Connecting takes a while, and the window should not show what was there before.
    Render();
    // Without a connection there is no window and no log-in; what remains is the message whose Ok
    // ends the program.
    if (!ConnectOrGiveUp())
        return;

    // With the scene switched off the log-in starts by itself, with the login key if g_bAutoLogin
    // is set and with the password's digest otherwise.
    if (!g_bShowLoginScene && g_bAutoLogin)
        SendPortalLogin(g_strAccount, g_strLoginKey);
    else if (!g_bShowLoginScene)
        SendPortalLoginMD(g_strAccount, g_strPassword);

    static bool s_started = false;
    // The exchange lets this through on the first visit alone, for as long as the program runs.
    if (!std::exchange(s_started, true))
        s_pDissolve->SetMode(CDissolve::Mode::Texture);

    // Music that is already playing goes on instead of starting over.
    if (g_iBgmHandle == kNoSound)
        PlayBackgroundMusic(kMusic);
    if (g_bShowLoginScene)
        BuildScreen();
}

void CGameProcLogin::BuildScreen()
{
    m_window = LoadWindow<CUILogin>("UI\\Login.uif");
    m_window->SetAnchor(UIAnchor::BottomCentre);

    const Size screen = g_UIScreen.size;
    // Centred, with the margin scaled to the screen: at a height of 1080, a window of 300 and a
    // scale of 1, the top is at 1080 - 300 - 120 = 660.
    m_window->SetPos(
        (screen.width - m_window->GetWidth()) / 2,
        ToInt(screen.height - m_window->GetHeight() - kWindowBottomMargin * g_UIScreen.ScaleY()));
    m_scene = std::make_unique<MenuScene>(kScene);
    g_bUIInputEnabled = true;
}

void CGameProcLogin::OfferWindow()
{
    // An existing window keeps what has been typed. Otherwise the program turns from logging in by
    // itself to asking the player, and with both flags changed OnLoginMessageClosed no longer
    // quits.
    if (m_window)
        return m_window->FocusEmptyField();
    g_bShowLoginScene = true;
    g_bAutoLogin = false;
    BuildScreen();
}

void CGameProcLogin::Release()
{
    // Runs a second time from the destructor, where the pointers may already be null and resetting
    // them does nothing.
    s_pFX->Release();
    m_scene.reset();
    m_window.reset();
}

void CGameProcLogin::Tick()
{
    CGameProc::Tick();
    // No answer came in time. The flag is cleared so that this happens once per try, and as the
    // deadline is past, the player may log in again at once.
    if (m_awaitsAnswer && GetElapsedTime() > m_resendDeadline)
    {
        m_awaitsAnswer = false;
        s_pMsgMgr->HideWaitingWindow();
        OfferWindow();
    }

    // There is no scene while the program logs in by itself.
    if (m_scene)
    {
        m_scene->TickCamera();
        m_scene->TickEffects();
    }
}

void CGameProcLogin::Render()
{
    s_pEng->Clear(kBlack);
    if (m_scene)
        m_scene->Render();
    CGameProc::Render();
    s_pEng->Present();
}

void CGameProcLogin::ConvertUserFolders()
{
    constexpr std::string_view kConvertedKey = "USERDATA";

    CIniFile file(kSharedSettingsFile);
    if (file.GetInt(kGameSection, kConvertedKey, 0) != 0)
        return;

    // Noted first: a second pass would rename the folders out of their accounts' reach.
    file.SetInt(kGameSection, kConvertedKey, 1);
    // The folders are renamed only once the note is known to be written; if that fails, they keep
    // their names.
    if (file.Flush())
        RenameUserFolders(kUserDataFolder);
}

void CGameProcLogin::RenameUserFolders(std::string_view folder)
{
    for (const platform::FolderEntry& entry : platform::ListFolder(folder))
    {
        // The note above goes with the settings file, the folders don't.
        const std::string path = fmt::format("{}\\{}", folder, entry.name);
        // The rename is part of the condition, so the log line is reached only when it fails, and
        // the loop then goes on with the next folder.
        if (entry.isFolder && !IsUserFolderName(entry.name) &&
            !platform::RenameFile(path, fmt::format("{}\\{}", folder, MakeUserFolderName(entry.name))))
            WriteLog("CGameProcLogin - could not rename {}", path);
    }
}

bool CGameProcLogin::ConnectOrGiveUp()
{
    if (ConnectLoginServer())
        return true;
    s_pMsgMgr->ShowMessage(kMessageNoLoginServer, {}, kMessageOwnColour, BoxStyle::Ok, QuitOnOk);
    return false;
}

bool CGameProcLogin::ConnectLoginServer()
{
    const CIniFile file(kServerSettingsFile);
    // Each try takes a while, so a damaged count must not be tried to its end.
    constexpr int64_t kMostServers = 64;
    // A file without a count stands for one server, at index 0. A count of 1000 is cut to 64, and
    // zero or less means that there is nothing to try.
    const int64_t count = std::min<int64_t>(file.FindInt(kServerSection, "COUNT").value_or(1), kMostServers);
    if (count <= 0)
        return false;
    if (!s_pSocket)
        s_pSocket = std::make_unique<CGameSocket>();

    // Lets the success branch below tell whether a failed try has put up a message since.
    const int lastMessage = CUIMsgBox::LastNumber();
    // Each client starts with another one, to spread the load.
    const int64_t first = Random::Next() % count;
    // Goes round the list once from the random start: with three servers and a start of 2, the
    // order is 2, 0, 1.
    for (int64_t attempt = 0; attempt < count; ++attempt)
    {
        if (ConnectToListedServer(file, (first + attempt) % count))
        {
            // What the tries before have said no longer matters.
            if (CUIMsgBox::LastNumber() != lastMessage)
                s_pMsgBox->Withdraw(CUIMsgBox::LastNumber());
            // Has to precede the greeting: the same socket object may still hold the key that the
            // character selection set for an earlier connection.
            s_pSocket->DisableEncryption();
            Send(Request(Command::Greeting));
            return true;
        }
    }
    return false;
}

void CGameProcLogin::SendPortalLogin(std::string_view account, std::string_view key)
{
    if (!MayTryAgain({}))
        return;

    WriteLog("SendPortalLogin()");
    SendLogin(account, key);
    // Keeps the first key sent until a refusal clears the flag, after which the next try's key is
    // stored.
    if (!std::exchange(g_bLoginKeyKept, true))
        g_strLoginKey = std::string(key);
}

bool CGameProcLogin::SendPortalLoginMD(std::string_view account, std::string_view password)
{
    // When held back, closing the message puts the player back into the window, or ends the
    // program if there is no way to try again.
    if (!MayTryAgain(OnLoginMessageClosed))
        return false;

    WriteLog("SendPortalLoginMD()");
    // The server gets a digest made from the password, not the password itself.
    SendLogin(account, MakeLoginDigest(password));
    return true;
}

bool CGameProcLogin::MayTryAgain(AnswerCallback onAnswer)
{
    // After a log-in at second 100 the deadline is 110: a try at 103 has 7 seconds left and gets
    // the long text, one at 107 has 3 and gets the short one, and one at 110 goes through.
    const float wait = m_resendDeadline - GetElapsedTime();
    if (wait <= 0)
        return true;

    ShowMessageBox(GetTableString(wait > kShortWaitSeconds ? kTextLongWait : kTextShortWait), BoxStyle::Ok,
                   std::move(onAnswer));
    if (m_window)
        m_window->ClearPassword();
    return false;
}

void CGameProcLogin::SendLogin(std::string_view account, std::string_view proof)
{
    Send(Request(Command::Login, LoginSub::LogIn).Text8(account).Text8(proof).U16(g_bAutoLoginFlag));
    s_pMsgMgr->ShowMessage(kMessageLoggingIn, {}, kMessageOwnColour, BoxStyle::Waiting);
    m_resendDeadline = GetElapsedTime() + kResendSeconds;
    m_awaitsAnswer = true;
}

bool CGameProcLogin::ProcessPacket(ByteReader& packet)
{
    if (static_cast<Command>(packet.U8()) != Command::Login)
        return false;

    switch (static_cast<LoginSub>(packet.U8()))
    {
    case LoginSub::LogInReply: OnLoginReply(packet); break;
    case LoginSub::Notice: OnNotice(packet); break;
    default: break;
    }
    return true;
}

void CGameProcLogin::OnLoginReply(ByteReader& in)
{
    // Once a try has been accepted, the answer to another no longer counts.
    if (s_pProcNext != this)
        return;

    const auto result = static_cast<LoginResult>(in.U8());
    // Only a refusal carries a reason, so the text is read in that branch alone, and a packet cut
    // short there is ignored.
    if (result == LoginResult::Accepted)
        OnLoginSucceeded(in);
    else if (const std::string reason = in.Text8(); !in.Failed())
        OnLoginRefused(reason, result == LoginResult::RefusedForNow);
    // A complete answer ends the wait. One that was too short leaves the flag as it was, so Tick
    // still gives up at the deadline.
    m_awaitsAnswer &= in.Failed();
}

void CGameProcLogin::OnLoginSucceeded(ByteReader& in)
{
    std::string loginKey = in.Text8();
    std::string webKey = in.Text8();
    std::string sessionKey = in.Text8();
    const uint8_t flag = in.U8();
    // Everything is read before anything is stored, so a packet cut short leaves the old keys
    // untouched.
    if (in.Failed())
        return;

    if (m_window)
    {
        s_pMsgBox->SetVisible(false);
        m_window->SaveRememberedId();
    }
    else  // what the player has yet to read stays
        s_pMsgMgr->HideWaitingWindow();

    g_strLoginKey = std::move(loginKey);
    g_strWebKey = std::move(webKey);
    g_strSessionKey = std::move(sessionKey);
    g_byLoginGroup = flag;
    // From here s_pProcNext is another procedure, by which OnLoginReply knows to ignore further
    // answers.
    RequestNewProcedure(s_pProcServerSelect, Fade::Out);
    m_resendDeadline = {};
}

void CGameProcLogin::OnLoginRefused(std::string_view reason, bool forNow)
{
    s_pMsgBox->SetVisible(false);  // what was said about an earlier try
    // A refusal for now leads back to the window even after an automatic log-in; a final one ends
    // the program in that case.
    ShowMessageBox(reason, BoxStyle::Ok, forNow ? OnBusyMessageClosed : OnLoginMessageClosed);
    // The server may hang up too, and the news of that would take the reason's place.
    if (s_pSocket)
        s_pSocket->Close();
    // A final refusal of an automatic log-in needs no new connection, since closing the message
    // quits.
    if (g_bAutoLogin && !forNow)
        return;

    if (m_window)
        m_window->ClearPassword();
    g_bLoginKeyKept = false;
    // The connection was closed above, so the next try needs a new one. If that fails too, a
    // message follows whose Ok ends the program.
    ConnectOrGiveUp();
}

void CGameProcLogin::OnNotice(ByteReader& in)
{
    in.Skip(1);
    const std::string text = in.Text8();
    if (!in.Failed())
        ShowMessageBox(text);
}

void CGameProcLogin::OnBusyMessageClosed(BoxAnswer)
{
    // Null if the scene is gone by the time the player closes the box.
    if (s_pProcLogin)
        s_pProcLogin->OfferWindow();
}

void CGameProcLogin::OnLoginMessageClosed(BoxAnswer answer)
{
    // A box that goes away without Ok must neither move the focus nor end the program.
    if (answer != BoxAnswer::Ok)
        return;

    if (s_pProcLogin && s_pProcLogin->m_window)
        s_pProcLogin->m_window->FocusEmptyField();
    // Without the window there is no way to try again.
    if (g_bAutoLogin || !g_bShowLoginScene)
        platform::RequestQuit();
}
