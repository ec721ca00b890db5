/*
 * Keeps the messenger's connection alive and turns its events into changes of the friend list, the
 * talks and the windows. Start makes an attempt due, Tick carries it out, and OnEvent leads from
 * connecting through the login to the lists. Failures and lost connections go back to Waiting with
 * a time for the next attempt, until too many in a row end in Closed. After a login the area is
 * reported and the lists are asked for; the state becomes Online when the friends have come.
 */
#include "windows/messenger/MSNEventHandler.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMessanger.h"
#include "world/ServerList.h"
#include "world/WorldChannel.h"
#include "world/player/MyPlayer.h"

namespace
{
// Three failures in a row are each followed by another attempt; the fourth gives up.
constexpr int kMaxRetries = 3;
constexpr float kRetrySeconds = 30;
constexpr float kLoginAnswerSeconds = 30;
constexpr float kClosedRetrySeconds = 120;
constexpr int32_t kMessageGroupExists = 50032;
}  // namespace

CMSNEventHandler::CMSNEventHandler()
{
    g_pIrc = this;
}

CMSNEventHandler::~CMSNEventHandler()
{
    // CMSNTalkMgr::LeaveRoom tests this pointer, as talks can be closed after the client is gone.
    g_pIrc = nullptr;
}

std::string GetMSNID()
{
    return g_pMyPlayer ? g_pMyPlayer->GetName() : "";
}

void CMSNEventHandler::Tick()
{
    Poll();
    if (IsOneOf(m_state, MessengerState::LoggedIn, MessengerState::Online))
        RunTimers();
    // A login without an answer in time is treated as a refused one, so it counts as a failure and
    // is tried again.
    if (m_state == MessengerState::LoggingIn && GetElapsedTime() >= m_retryTime)
        OnLogIn(IrcError::NoService);
    if (IsRetryDue())
        ConnectToServer();
}

// ---- The connection

void CMSNEventHandler::SetState(MessengerState state)
{
    m_state = state;
    if (g_pMessanger)
        g_pMessanger->ShowConnection(state);
}

void CMSNEventHandler::WaitUntil(TimePoint time)
{
    // Set directly and not through SetState: the window is not told of the waiting and goes on
    // showing the state before it, such as Starting or LoginFailed.
    m_state = MessengerState::Waiting;
    m_retryTime = time;
}

bool CMSNEventHandler::IsRetryDue() const
{
    return m_state == MessengerState::Waiting && GetElapsedTime() >= m_retryTime;
}

void CMSNEventHandler::Start()
{
    // After giving up, the window has to show Starting again. The attempt is then due at once, and
    // the next Tick makes it. In the other states this does nothing, so a pause that is running is
    // not cut short.
    if (m_state == MessengerState::Closed)
        SetState(MessengerState::Starting);
    if (IsOneOf(m_state, MessengerState::Unscheduled, MessengerState::Starting))
        WaitUntil(GetElapsedTime());
}

void CMSNEventHandler::Disconnect()
{
    if (IsConnected() || IsConnecting())
        Request(IrcRequest::Quit);
    m_failures = {};
    ClearLists();
    // Unscheduled has no retry time, so nothing connects again until Start is called.
    SetState(MessengerState::Unscheduled);
}

void CMSNEventHandler::OnZoneEntered()
{
    m_failures = {};
    // This asks for the lists again too, in case they have not come.
    if (IsOneOf(m_state, MessengerState::LoggedIn, MessengerState::Online))
        return ReportArea();
    if (g_pMyPlayer->GetLevel() > 0)
        Start();
}

void CMSNEventHandler::OnOwnRename()
{
    // The server keeps them under the old name.
    for (const std::string& name : friends.Names())
        Request(IrcRequest::DeleteFriend, {.name = name});
    if (m_state == MessengerState::Unscheduled)
        return;
    g_pMSNTalkMgr->RemoveAll();
    Disconnect();
    Start();
}

void CMSNEventHandler::ConnectToServer()
{
    const MessengerSettings& settings = ReadSettings();
    // Without an address there is nothing to retry, and the state leaves Waiting so that Tick does
    // not come here each frame.
    if (settings.address.empty())
        return SetState(MessengerState::Unscheduled);
    SetState(MessengerState::Connecting);
    Request(IrcRequest::Connect, {.name = settings.address, .number = settings.port});
}

void CMSNEventHandler::ReportArea()
{
    const std::string& world = g_WorldChannel.worldName;
    // The server's name stands in when the world has none. With the world "Red Sea" and the zone
    // title "Old Town" the text sent is "Red_Sea@Old_Town".
    std::string area = (world.empty() ? g_strServerName : world) + "@" + GetZoneTitle();
    std::ranges::replace(area, ' ', '_');
    Request(IrcRequest::SetArea, {.text = area});
    RefreshLists();
}

void CMSNEventHandler::OnEvent(IrcEvent event, const IrcNews& news)
{
    // The handlers below use both windows without a check of their own, so news that comes without
    // them is dropped.
    if (!g_pMessanger || !g_pMSNTalkMgr)
        return;

    CMSNTalkMgr& talks = *g_pMSNTalkMgr;
    switch (event)
    {
    case IrcEvent::Error: return OnError(news.error);
    case IrcEvent::NotConnecting: return OnConnectFailed();
    case IrcEvent::Connected:
    case IrcEvent::ConnectedById:
        // The count of failed logins stays. A server that accepts connections but refuses logins
        // would otherwise be tried without end.
        m_failures.connecting = 0;
        Request(IrcRequest::LogIn, {.name = GetMSNID()});
        // m_retryTime has a second use here: while LoggingIn it is the deadline for the answer,
        // which Tick watches.
        m_retryTime = GetElapsedTime() + kLoginAnswerSeconds;
        return SetState(MessengerState::LoggingIn);
    case IrcEvent::LoggedIn:
    case IrcEvent::LoggedInById: return OnLogIn(news.error);
    case IrcEvent::ConnectionClosed:
    case IrcEvent::EndedByOtherClient: return OnConnectionLost();

    case IrcEvent::FriendDeleted:
    case IrcEvent::FriendAccepted:
    case IrcEvent::GroupAdded:
    case IrcEvent::GroupDeleted:
    case IrcEvent::GroupRenamed:
    case IrcEvent::FriendMoved: return RefreshLists();

    case IrcEvent::Groups:
        // An empty text leaves the present lists alone. Otherwise they are cleared before the new
        // groups are read, and the friends are awaited.
        if (news.text.empty())
            return;
        OnGroupsArrived();
        return ParseList(news.text, List::Groups);
    // The server's way to say that there are none counts as an arrival: the old lists go, and the
    // friends are awaited as usual.
    case IrcEvent::NoGroups: return OnError(IrcError::NoSuchGroup);
    case IrcEvent::Friends:
        if (news.text.empty())
            return void(m_friendsAwaited.End());
        OnFriendsArrived();
        return ParseList(news.text, List::Friends);
    case IrcEvent::NoFriends: return OnError(IrcError::NoSuchFriend);
    case IrcEvent::Areas: return ParseList(news.text, List::Areas);
    case IrcEvent::FriendRequest:
        if (!news.name.empty() && news.name != "NOT_FOUND_RESULT" && !IsBadMessengerName(news.name))
            g_pMessanger->OnFriendRequest(news.name);
        return;

    case IrcEvent::Joined: return talks.OnJoin(news.name, news.room);
    case IrcEvent::Left:
        // Without a room the person has left the server, and with it all talks; with one, just
        // that room.
        return news.room.empty() ? talks.OnQuit(news.name) : talks.OnPart(news.name, news.room);
    case IrcEvent::Invited: return AcceptInvitation(news.room, news.name);
    case IrcEvent::Members: return talks.OnNames(news.text, news.room);
    case IrcEvent::Said: return talks.OnRoomMessage(news.name, news.room, news.text);
    case IrcEvent::FriendOnline:
    case IrcEvent::FriendOffline:
    {
        MessengerFriend* member = friends.Find(news.name).member;
        if (!member)
            return;
        const bool online = event == IrcEvent::FriendOnline;
        SetFriendOnline(*member, online);
        talks.OnFriendLogin(news.name, online);
        // Anybody can say this of anybody, but the server knows.
        return Request(IrcRequest::GetAreas, {.name = news.name});
    }
    default: return;
    }
}

void CMSNEventHandler::OnError(IrcError error)
{
    switch (error)
    {
    case IrcError::ConnectFailed: return OnConnectFailed();
    case IrcError::NoSuchGroup: return OnGroupsArrived();
    case IrcError::NoSuchFriend: return OnFriendsArrived();
    case IrcError::GroupExists: return g_pMsgMgr->ShowWarning(kMessageGroupExists);
    default: return;
    }
}

// The reference is to one of the two counters in m_failures. With a limit of 3, the first three
// failures each wait 30 seconds; the fourth closes for good and zeroes both counters, so that a
// later Start has its full number of attempts.
void CMSNEventHandler::OnFailure(int& failures, MessengerState state)
{
    Close();
    ClearLists();
    if (++failures > kMaxRetries)
    {
        m_failures = {};
        return SetState(MessengerState::Closed);
    }
    // The order matters: SetState shows the reason in the window, then WaitUntil replaces the
    // state without telling it.
    SetState(state);
    WaitUntil(GetElapsedTime() + kRetrySeconds);
}

void CMSNEventHandler::OnConnectFailed()
{
    OnFailure(m_failures.connecting, MessengerState::Starting);
}

void CMSNEventHandler::OnLogIn(IrcError error)
{
    if (error == IrcError::None)
    {
        m_failures.loggingIn = 0;
        SetState(MessengerState::LoggedIn);
        ReportArea();
        Request(IrcRequest::GetFriendRequests);
        return Request(IrcRequest::GetReceivedMemos);
    }

    WriteLog("IRC Login Fail : {}", static_cast<int>(error));
    OnFailure(m_failures.loggingIn, MessengerState::LoginFailed);
    // OnFailure has changed the state by now, and Closed means that this was the last attempt.
    if (m_state == MessengerState::Closed)
        WriteLog("3번 재접해도 IRC 로긴 실패나네");
}

void CMSNEventHandler::OnConnectionLost()
{
    ClearLists();
    g_pMSNTalkMgr->RemoveAll();
    // The loss of a working connection is not counted as a failure. It has a longer pause of 120
    // seconds instead, and the attempts after it start from zero.
    m_failures = {};
    Close();
    SetState(MessengerState::Starting);
    WaitUntil(GetElapsedTime() + kClosedRetrySeconds);
}

void CMSNEventHandler::AcceptInvitation(std::string_view room, std::string_view inviter)
{
    constexpr uint8_t kInvitedToTalk = 19;
    // OnInvite has to note the room before the join is asked for, since OnJoin looks it up there.
    // If it refuses, the invitation is dropped without an answer.
    if (!g_pMSNTalkMgr->OnInvite(room, inviter))
        return;
    // The :: is needed: within this class the plain name means the messenger's own Request.
    Send(::Request(Command::Chat, kInvitedToTalk));
    Request(IrcRequest::Join, {.name = GetMSNID(), .room = room});
}
