#pragma once

#include "base/TimePoint.h"
#include "procedures/GameProc.h"

class CUILogin;
class MenuScene;

// The first procedure: it connects to a log-in server and logs the account in, with what the player types
// or, while g_bShowLoginScene is off, at once with what is remembered.
class CGameProcLogin : public CGameProc
{
public:
    CGameProcLogin();
    ~CGameProcLogin() override;

    void Init() override;
    void Release() override;
    void Tick() override;
    void Render() override;
    bool ProcessPacket(ByteReader& packet) override;

    // With the launcher's key, or with the digest of a password. Either is refused within ten seconds of
    // the last request; then the second gives false.
    void SendPortalLogin(std::string_view account, std::string_view key);
    bool SendPortalLoginMD(std::string_view account, std::string_view password);

private:
    // Gives the folders that are still named after their account their present names, once.
    static void ConvertUserFolders();
    static void RenameUserFolders(std::string_view folder);

    // False, with the message that ends the program, when no log-in server answers.
    static bool ConnectOrGiveUp();
    static bool ConnectLoginServer();
    static void OnLoginMessageClosed(BoxAnswer answer);
    static void OnBusyMessageClosed(BoxAnswer answer);

    void BuildScreen();
    // Where a silent log-in has got nowhere, the player goes on by hand.
    void OfferWindow();
    // False, with a request to wait, when it is too early for another attempt.
    bool MayTryAgain(AnswerCallback onAnswer);
    void SendLogin(std::string_view account, std::string_view proof);

    void OnLoginReply(ByteReader& in);
    void OnLoginSucceeded(ByteReader& in);
    void OnLoginRefused(std::string_view reason, bool forNow);
    static void OnNotice(ByteReader& in);

    TimePoint m_resendDeadline;
    bool m_awaitsAnswer = false;  // until that deadline
    // Both are missing in a silent log-in, and when no server answered.
    std::unique_ptr<MenuScene> m_scene;
    UIPtr<CUILogin> m_window;
};
