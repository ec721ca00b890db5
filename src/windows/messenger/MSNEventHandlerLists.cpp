// The messenger's friends and groups, as its server tells them.
#include "windows/messenger/MSNEventHandler.h"

#include "base/Text.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"

namespace
{
// Names that go into one request for areas; the tenth friend starts the next request.
constexpr int kNamesInARequest = 9;

// The text up to the separator, behind any that it begins with; nothing without one after it.
std::optional<std::string_view> TakeUpTo(char separator, std::string_view& rest)
{
    // Separators in front are skipped, so ",,A,1" gives "A" and leaves "1". If there is nothing
    // else, the whole rest is removed and no field is returned.
    rest.remove_prefix(std::min(rest.find_first_not_of(separator), rest.size()));
    const size_t end = rest.find(separator);
    if (end == std::string_view::npos)
        return std::nullopt;
    const std::string_view field = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    return field;
}
}  // namespace

bool IsBadMessengerName(std::string_view name)
{
    return name.find_first_of(",: \r\n") != std::string_view::npos ||
           name.find("[||]") != std::string_view::npos;
}

// "NAME,INDEX,NAME,INDEX" or, for areas, "NAME:AREA,NAME:AREA". The friends' areas are asked for a few at a
// time.
void CMSNEventHandler::ParseList(std::string_view text, List kind)
{
    // Collects friends' names for the next request. From "A,1,B,2" it becomes "A,B": the comma
    // follows a name when more text comes after its value. For the other lists askedCount stays 0
    // and nothing of it is sent.
    std::string asked;
    int askedCount = 0;
    while (const std::optional<std::string_view> name = TakeUpTo(kind == List::Areas ? ':' : ',', text))
    {
        const bool usable = !IsBadMessengerName(*name);
        if (kind == List::Friends && usable)
        {
            if (askedCount == kNamesInARequest)
            {
                Request(IrcRequest::GetAreas, {.name = std::exchange(asked, {})});
                askedCount = 0;
            }
            asked += *name;
            ++askedCount;
        }
        if (text.empty())
            break;

        std::optional<std::string_view> value = TakeUpTo(',', text);
        // The last value has no comma behind it, so it takes all that is left, which also ends the
        // loop.
        if (!value)
            value = std::exchange(text, {});
        else if (usable)
            asked += ',';
        // Tested only now because the value of a bad name must be taken out too; otherwise it
        // would be read as the next name and shift all pairs after it.
        if (!usable)
            continue;

        // What is not a number becomes 0, which for a friend means no group. For areas the index
        // is not used.
        const int index = ParseNumber<int>(Trim(*value)).value_or(0);
        if (kind == List::Groups)
            friends.AddGroup(*name, index);
        else if (kind == List::Areas)
            SetFriendArea(*name, *value);
        else
            friends.AddFriend(*name, index);
    }
    if (askedCount > 0)
        Request(IrcRequest::GetAreas, {.name = asked});
    g_pMessanger->OnListsChanged();
}

void CMSNEventHandler::SetFriendOnline(MessengerFriend& member, bool online)
{
    // The notice appears only on the change from offline, not when the server repeats itself.
    if (online && !member.online)
        g_pUIHandler->GetUIMSNLogMessage()->Show(CUIMSNLogMessage::Kind::FriendOnline, member.name);
    member.online = online;
    // The old area no longer holds; it stays empty until an answer about areas fills it.
    member.area.clear();
    g_pMessanger->OnListsChanged();
}

void CMSNEventHandler::SetFriendArea(std::string_view name, std::string_view area)
{
    MessengerFriend* member = area == "NO_SUCH_USER" ? nullptr : friends.Find(name).member;
    if (!member)
        return;
    // An area is given for those who are online, so the answer itself marks the friend as such.
    // The talks are told only if he was offline until now.
    if (!std::exchange(member->online, true))
        g_pMSNTalkMgr->OnFriendLogin(name, true);
    // "W@Z" becomes "(W@Z)", and "NO_DATA" becomes "()".
    member->area = "(" + std::string(area == "NO_DATA" ? "" : area) + ")";
}

void CMSNEventHandler::RefreshLists()
{
    // Groups go first: their arrival clears everything, and friends can be sorted only into groups
    // that are known.
    Request(IrcRequest::GetGroups);
    Request(IrcRequest::GetFriends);
}

void CMSNEventHandler::ClearLists()
{
    friends.Clear();
    m_friendsAwaited.End();
    // The connection can be ended while there is no messenger window.
    if (g_pMessanger)
        g_pMessanger->OnListsCleared();
}

// The friends follow.
void CMSNEventHandler::OnGroupsArrived()
{
    ClearLists();
    m_friendsAwaited.Restart();
}

void CMSNEventHandler::OnFriendsArrived()
{
    // Only the first list after a login changes the state; later refreshes find it Online already.
    if (m_state == MessengerState::LoggedIn)
        SetState(MessengerState::Online);
    m_friendsAwaited.End();
    g_pMessanger->OnListsChanged();
}
