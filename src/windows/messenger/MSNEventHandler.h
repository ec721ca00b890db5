#pragma once

#include "net/IrcClient.h"
#include "ui/Pending.h"
#include "windows/messenger/FriendGroups.h"

enum class MessengerState
{
    Closed = 0,       // given up
    Unscheduled = 1,  // nobody has asked for it yet
    Starting = 2,     // the connection has failed or ended
    LoginFailed = 3,
    Waiting = 4,  // for the time of the next attempt
    Connecting = 5,
    LoggingIn = 6,
    LoggedIn = 7,
    Online = 8,  // with the friend list
};

// The messenger's connection, and the friends as its server tells them. It logs in, retries, and hands the
// news to the messenger's windows.
class CMSNEventHandler final : public CIrcClient
{
public:
    CMSNEventHandler();
    ~CMSNEventHandler() override;

    // Once a frame, in the main game. Connects when somebody has asked for it and Server.ini names a server.
    void Tick();

    MessengerState GetState() const { return m_state; }
    bool IsRetryDue() const;
    // Unless it is connected, or waits for its next attempt.
    void Start();
    void Disconnect();
    // The server learns where the player is. Without a connection it is tried again.
    void OnZoneEntered();
    // Deletes the friends on the server and connects anew under the present name.
    void OnOwnRename();

    // While they are on their way, the window takes no clicks on its rows and buttons.
    bool IsLoadingLists() const { return m_friendsAwaited.IsOut(); }

    FriendGroups friends;

private:
    // The lists that come as one text.
    enum class List
    {
        Groups,
        Friends,
        Areas,
    };

    void OnEvent(IrcEvent event, const IrcNews& news) override;
    void SetState(MessengerState state);
    void WaitUntil(TimePoint time);
    void ConnectToServer();
    // Tries again after the pause, or gives up when `failures` are too many by now.
    void OnFailure(int& failures, MessengerState state);
    void OnError(IrcError error);
    void OnConnectFailed();
    void OnLogIn(IrcError error);
    void OnConnectionLost();
    void ReportArea();
    void AcceptInvitation(std::string_view room, std::string_view inviter);

    // ---- The lists (MSNEventHandlerLists.cpp)

    void RefreshLists();
    void ClearLists();
    void ParseList(std::string_view text, List kind);
    void OnGroupsArrived();
    void OnFriendsArrived();
    void SetFriendOnline(MessengerFriend& member, bool online);
    void SetFriendArea(std::string_view name, std::string_view area);

    MessengerState m_state = MessengerState::Unscheduled;
    TimePoint m_retryTime;  // while logging in, when the server has had its time to answer
    // In a row.
    struct Failures
    {
        int connecting = 0;
        int loggingIn = 0;
    };
    Failures m_failures;
    Pending m_friendsAwaited;
};

inline CMSNEventHandler* g_pIrc = nullptr;

// The name under which the messenger's server knows the player: that of the character.
std::string GetMSNID();
// Whether a name would upset the lists, which are separated by these signs.
bool IsBadMessengerName(std::string_view name);
