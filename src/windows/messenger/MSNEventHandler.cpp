#include "windows/messenger/MSNEventHandler.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Log.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "windows/maps/UIMap.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerList.h"

namespace
{
constexpr int kMaxRetries = 3;
constexpr float kLoginRetrySeconds = 30;
constexpr float kClosedRetrySeconds = 120;
constexpr int32_t kMessageGroupExists = 50032;
}  // namespace

CMSNEventHandler::CMSNEventHandler()
{
    g_pIrc = this;
}

CMSNEventHandler::~CMSNEventHandler()
{
    g_pIrc = nullptr;
}

void CMSNEventHandler::ClearRetryCounters()
{
    m_byConnectRetry = m_byLoginRetry = 0;
}

void CMSNEventHandler::Tick()
{
    Poll();
    if (!g_pMessanger)
        return;

    if (IsOneOf(g_pMessanger->GetConnectionState(), MessengerState::LoggedIn, MessengerState::Online))
        RunTimers();
    if (g_pMessanger->IsRetryDue())
        ConnectToServer();
}

void CMSNEventHandler::ConnectToServer()
{
    const MessengerSettings& settings = ReadSettings();
    if (settings.address.empty())
        return g_pMessanger->SetConnectionState(MessengerState::Unscheduled);
    g_pMessanger->SetConnectionState(MessengerState::Connecting);
    Request(IrcRequest::Connect, {.name = settings.address, .number = settings.port});
}

void CMSNEventHandler::ReportArea(std::string_view world, std::string_view zone)
{
    std::string area = std::string(world) + "@" + std::string(zone);
    std::ranges::replace(area, ' ', '_');
    Request(IrcRequest::SetArea, {.text = area});
    RefreshLists();
}

void CMSNEventHandler::RefreshLists()
{
    Request(IrcRequest::GetGroups);
    Request(IrcRequest::GetFriends);
}

void CMSNEventHandler::OnEvent(IrcEvent event, const IrcNews& news)
{
    if (!g_pMessanger || !g_pMSNTalkMgr)
        return;

    CUIMessanger& window = *g_pMessanger;
    CMSNTalkMgr& talks = *g_pMSNTalkMgr;
    switch (event)
    {
    case IrcEvent::Error: return OnError(news.error);
    case IrcEvent::NotConnecting: return OnConnectFailed();
    case IrcEvent::Connected:
    case IrcEvent::ConnectedById:
        m_byConnectRetry = 0;
        Request(IrcRequest::LogIn, {.name = GetMSNID()});
        return window.SetConnectionState(MessengerState::LoggingIn);
    case IrcEvent::LoggedIn:
    case IrcEvent::LoggedInById: return OnLogIn(news.error);
    case IrcEvent::ConnectionClosed: return OnClosedByServer();

    case IrcEvent::FriendDeleted:
    case IrcEvent::FriendAccepted:
    case IrcEvent::GroupAdded:
    case IrcEvent::GroupDeleted:
    case IrcEvent::GroupRenamed:
    case IrcEvent::FriendMoved: return RefreshLists();

    case IrcEvent::Groups:
        if (news.text.empty())
            return;
        window.SetListLoading(true);
        window.ClearGroups();
        return window.ParseList(news.text, MessengerList::Groups);
    case IrcEvent::NoGroups: return OnError(IrcError::NoSuchGroup);
    case IrcEvent::Friends:
        if (news.text.empty())
            return window.SetListLoading(false);
        window.OnFriendsArrived();
        return window.ParseList(news.text, MessengerList::Friends);
    case IrcEvent::NoFriends: return OnError(IrcError::NoSuchFriend);
    case IrcEvent::Areas: return window.ParseList(news.text, MessengerList::Areas);
    case IrcEvent::FriendRequest:
        if (!news.name.empty() && news.name != "NOT_FOUND_RESULT" && !IsBadMessengerName(news.name))
            window.OnFriendRequest(news.name);
        return;

    case IrcEvent::Joined: return talks.OnJoin(news.name, news.room);
    case IrcEvent::Left: return talks.OnPart(news.name, news.room);
    case IrcEvent::Invited: return AcceptInvitation(news.room, news.name);
    case IrcEvent::Members: return talks.OnNames(news.text, news.room);
    case IrcEvent::Said: return talks.OnRoomMessage(news.name, news.room, news.text);
    case IrcEvent::FriendOnline:
    case IrcEvent::FriendOffline:
    {
        if (news.name.empty() || IsBadMessengerName(news.name))
            return;
        const bool online = event == IrcEvent::FriendOnline;
        window.SetFriendOnline(news.name, online);
        talks.OnFriendLogin(news.name, online);
        if (online)
            Request(IrcRequest::GetAreas, {.name = news.name});
        return;
    }
    default: return;
    }
}

void CMSNEventHandler::OnError(IrcError error)
{
    switch (error)
    {
    case IrcError::ConnectFailed: return OnConnectFailed();
    case IrcError::NoSuchGroup: g_pMessanger->SetListLoading(true); return g_pMessanger->ClearGroups();
    case IrcError::NoSuchFriend: return g_pMessanger->OnFriendsArrived();
    case IrcError::GroupExists: return g_pMsgMgr->ShowWarning(kMessageGroupExists);
    default: return;
    }
}

void CMSNEventHandler::OnConnectFailed()
{
    ++m_byConnectRetry;
    Close();
    g_pMessanger->ClearLists();
    if (m_byConnectRetry > kMaxRetries)
    {
        ClearRetryCounters();
        return g_pMessanger->SetConnectionState(MessengerState::Closed);
    }
    g_pMessanger->SetConnectionState(MessengerState::Starting);
    g_pMessanger->SetRetryTime(GetElapsedTime());
}

void CMSNEventHandler::OnLogIn(IrcError error)
{
    CUIMessanger& window = *g_pMessanger;
    if (error == IrcError::None)
    {
        m_byLoginRetry = 0;
        window.SetConnectionState(MessengerState::LoggedIn);
        ReportArea(g_strServerName, g_pUIHandler->GetUIMap()->GetZoneNameText());
        Request(IrcRequest::GetFriendRequests);
        return Request(IrcRequest::GetReceivedMemos);
    }

    WriteLog("IRC Login Fail : {}", static_cast<int>(error));
    ++m_byLoginRetry;
    Close();
    window.ClearLists();
    if (m_byLoginRetry > kMaxRetries)
    {
        ClearRetryCounters();
        window.SetConnectionState(MessengerState::Closed);
        return WriteLog("3번 재접해도 IRC 로긴 실패나네");
    }
    window.SetConnectionState(MessengerState::LoginFailed);
    window.SetRetryTime(GetElapsedTime() + kLoginRetrySeconds);
}

void CMSNEventHandler::OnClosedByServer()
{
    g_pMessanger->ClearLists();
    g_pMSNTalkMgr->RemoveAll();
    ClearRetryCounters();
    Close();
    g_pMessanger->SetConnectionState(MessengerState::Starting);
    g_pMessanger->SetRetryTime(GetElapsedTime() + kClosedRetrySeconds);
}

void CMSNEventHandler::AcceptInvitation(std::string_view room, std::string_view inviter)
{
    constexpr uint8_t kInvitedToTalk = 19;
    if (!g_pMSNTalkMgr->OnInvite(room, inviter))
        return;
    Send(::Request(Command::Chat, kInvitedToTalk));
    Request(IrcRequest::Join, {.name = GetMSNID(), .room = room});
}
