#pragma once

#include "net/IrcClient.h"

// Follows the messenger's connection: logs in, retries, and hands what the server says to the messenger's
// windows.
class CMSNEventHandler final : public CIrcClient
{
public:
    CMSNEventHandler();
    ~CMSNEventHandler() override;

    // Once a frame, in the main game. Connects when the messenger's window wants it and Server.ini names a
    // server.
    void Tick();
    void ClearRetryCounters();
    // Tells the server where the player is, and asks for the groups and friends.
    void ReportArea(std::string_view world, std::string_view zone);

private:
    void OnEvent(IrcEvent event, const IrcNews& news) override;
    void ConnectToServer();
    void OnError(IrcError error);
    void OnConnectFailed();
    void OnLogIn(IrcError error);
    void OnClosedByServer();
    void RefreshLists();
    void AcceptInvitation(std::string_view room, std::string_view inviter);

    // Failures in a row.
    int m_byConnectRetry = 0;
    int m_byLoginRetry = 0;
};

inline CMSNEventHandler* g_pIrc = nullptr;
