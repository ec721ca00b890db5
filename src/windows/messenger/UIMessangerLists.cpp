// The messenger's friends and groups: what the server tells of them, and what the player asks for.
#include "windows/messenger/UIMessanger.h"

#include "base/Text.h"
#include "data/MsgMgr.h"
#include "ui/Question.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int kNamesInARequest = 9;

constexpr int32_t kMessageBadName = 50000;
constexpr int32_t kMessageAskFriendRequest = 50001;
constexpr int32_t kMessageGroupHasMembers = 50002;
constexpr int32_t kMessageAskDeleteFriend = 50004;

// The text up to the separator, behind any that it begins with; nothing without one after it.
std::optional<std::string_view> TakeUpTo(char separator, std::string_view& rest)
{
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
void CUIMessanger::ParseList(std::string_view text, MessengerList kind)
{
    std::string asked;
    int askedCount = 0;
    while (const std::optional<std::string_view> name =
               TakeUpTo(kind == MessengerList::Areas ? ':' : ',', text))
    {
        const bool usable = !IsBadMessengerName(*name);
        if (kind == MessengerList::Friends && usable)
        {
            if (askedCount == kNamesInARequest)
            {
                g_pIrc->Request(IrcRequest::GetAreas, {.name = std::exchange(asked, {})});
                askedCount = 0;
            }
            asked += *name;
            ++askedCount;
        }
        if (text.empty())
            break;

        std::optional<std::string_view> value = TakeUpTo(',', text);
        if (!value)
            value = std::exchange(text, {});
        else if (usable)
            asked += ',';
        if (!usable)
            continue;

        const int index = ParseNumber<int>(Trim(*value)).value_or(0);
        if (kind == MessengerList::Groups)
            m_friends.AddGroup(*name, index);
        else if (kind == MessengerList::Areas)
            SetFriendArea(*name, *value);
        else
        {
            if (m_list.GetSelection())
                Deselect();
            m_friends.AddFriend(*name, index);
        }
    }
    if (askedCount > 0)
        g_pIrc->Request(IrcRequest::GetAreas, {.name = asked});
    m_rowsChanged = true;
}

void CUIMessanger::SetFriendOnline(std::string_view name, bool online)
{
    MessengerFriend* member = m_friends.Find(name).member;
    if (online && !(member && member->online))
        g_pUIHandler->GetUIMSNLogMessage()->Show(CUIMSNLogMessage::Kind::FriendOnline, name);
    if (!member)
        return;
    member->online = online;
    member->area.clear();
    m_rowsChanged = true;
}

void CUIMessanger::SetFriendArea(std::string_view name, std::string_view area)
{
    MessengerFriend* member = area == "NO_SUCH_USER" ? nullptr : m_friends.Find(name).member;
    if (!member)
        return;
    member->online = true;
    member->area = "(" + std::string(area == "NO_DATA" ? "" : area) + ")";
}

void CUIMessanger::ClearLists()
{
    m_friends.Clear();
    m_rows.clear();
    m_list.Reset(0);
    m_selection->SetVisible(false);
    m_listLoading = false;
    m_rowsChanged = true;
}

void CUIMessanger::ClearGroups()
{
    const bool loading = m_listLoading;
    HideMenus(Menu::Both);
    ClearLists();
    m_listLoading = loading;
}

void CUIMessanger::OnFriendsArrived()
{
    if (m_state == MessengerState::LoggedIn)
        SetConnectionState(MessengerState::Online);
    m_listLoading = false;
    m_rowsChanged = true;
}

// ---- Requests of others to become friends

void CUIMessanger::OnFriendRequest(std::string_view name)
{
    if (++m_requestCount > 1)
        return;
    m_requester = name;
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::Messenger, true);
}

void CUIMessanger::ShowFriendRequest()
{
    if (m_requestCount <= 0 || m_requester.empty())
        return;
    const auto answer = [this](bool accept) {
        return WhileAlive(*this, [this, accept] { AnswerFriendRequest(accept); });
    };
    AskYesNo(kMessageAskFriendRequest, m_requester, answer(true), answer(false));
}

void CUIMessanger::AnswerFriendRequest(bool accept)
{
    g_pIrc->Request(accept ? IrcRequest::AcceptFriend : IrcRequest::DeclineFriend, {.name = m_requester});
    m_requester.clear();
    // The server reports the next one.
    if (std::exchange(m_requestCount, 0) > 1)
        g_pIrc->Request(IrcRequest::GetFriendRequests);
}

// ---- What the player does

void CUIMessanger::RequestAddFriend(std::string_view name)
{
    const MessengerRow* selected = GetSelected();
    g_pIrc->Request(IrcRequest::AddFriend, {.name = name, .number = selected ? selected->group->index : 0});
}

void CUIMessanger::CreateGroup(std::string_view name)
{
    if (IsBadMessengerName(name))
        return g_pMsgMgr->ShowWarning(kMessageBadName);
    g_pIrc->Request(IrcRequest::AddGroup, {.name = name});
}

void CUIMessanger::RenameGroup(std::string_view name, std::string_view newName)
{
    if (IsBadMessengerName(newName))
        return g_pMsgMgr->ShowWarning(kMessageBadName);
    g_pIrc->Request(IrcRequest::RenameGroup, {.name = name, .text = newName});
}

void CUIMessanger::DeleteSelectedGroup()
{
    const MessengerRow* selected = GetSelected();
    if (!selected || !selected->IsGroup() || selected->group == &m_friends.ungrouped)
        return;
    if (!selected->group->members.empty())
        return g_pMsgMgr->ShowWarning(kMessageGroupHasMembers);
    g_pIrc->Request(IrcRequest::DeleteGroup, {.name = selected->group->name});
}

void CUIMessanger::MoveSelectedFriend(std::string_view group)
{
    const MessengerRow* selected = GetSelected();
    const auto target = m_friends.groups.find(group);
    if (!selected || !selected->member || target == m_friends.groups.end())
        return;
    const std::string name = selected->member->name;
    HideMenus(Menu::Friend);
    g_pIrc->Request(IrcRequest::MoveFriend, {.name = name, .number = target->second.index});
}

void CUIMessanger::AskDeleteSelectedFriend()
{
    const MessengerRow* selected = GetSelected();
    if (!selected || !selected->member)
        return;
    AskYesNo(kMessageAskDeleteFriend, selected->member->name,
             [name = selected->member->name] { g_pIrc->Request(IrcRequest::DeleteFriend, {.name = name}); });
}

void CUIMessanger::TalkToSelected()
{
    if (IsSelectedOnline())
        g_pMSNTalkMgr->OpenTalk(std::string(GetSelected()->member->name));
}

bool CUIMessanger::IsSelectedOnline() const
{
    const MessengerRow* selected = GetSelected();
    return selected && selected->member && selected->member->online;
}
