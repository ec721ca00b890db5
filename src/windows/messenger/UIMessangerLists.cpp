// What the player does with the messenger's friends and groups.
#include "windows/messenger/UIMessanger.h"

#include "data/MsgMgr.h"
#include "ui/Question.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kMessageBadName = 50000;
constexpr int32_t kMessageAskFriendRequest = 50001;
constexpr int32_t kMessageGroupHasMembers = 50002;
constexpr int32_t kMessageAskDeleteFriend = 50004;
}  // namespace

// Drops whatever refers to the old lists: the menus that act on a selection, the rows, the scroll
// range and the selection mark. The raised flag records that the rows no longer match the
// connection.
void CUIMessanger::OnListsCleared()
{
    HideMenus(Menu::Both);
    m_rows.clear();
    m_list.Reset(0);
    m_selection->SetVisible(false);
    m_rowsChanged = true;
}

// ---- Requests of others to become friends

void CUIMessanger::OnFriendRequest(std::string_view name)
{
    // Only the first request stores its name and sets the alarm. The others just raise the count,
    // which later tells AnswerFriendRequest to ask the server again.
    if (++m_requestCount > 1)
        return;
    m_requester = name;
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::Messenger, true);
}

void CUIMessanger::ShowFriendRequest()
{
    if (m_requestCount <= 0 || m_requester.empty())
        return;
    // Builds the two handlers for yes and no. Each keeps its own copy of accept, because it runs
    // after this method has returned.
    const auto answer = [this](bool accept) { return [this, accept] { AnswerFriendRequest(accept); }; };
    AskYesNo(Asker::Others, kMessageAskFriendRequest, m_requester, answer(true), answer(false));
}

void CUIMessanger::AnswerFriendRequest(bool accept)
{
    // The request has to go out before m_requester is cleared, as it takes the name from there.
    g_pIrc->Request(accept ? IrcRequest::AcceptFriend : IrcRequest::DeclineFriend, {.name = m_requester});
    m_requester.clear();
    // The server reports the next one.
    if (std::exchange(m_requestCount, 0) > 1)
        g_pIrc->Request(IrcRequest::GetFriendRequests);
}

// ---- What the player does

void CUIMessanger::RequestAddFriend(std::string_view name)
{
    // The new friend goes into the group of the selected row, whether that row is a group or a
    // friend in it. Without a selection the number is 0.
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
    // Only the new name is checked; the old one merely tells the server which group is meant.
    if (IsBadMessengerName(newName))
        return g_pMsgMgr->ShowWarning(kMessageBadName);
    g_pIrc->Request(IrcRequest::RenameGroup, {.name = name, .text = newName});
}

// Does nothing for a friend's row or for the connection's ungrouped entry, which is recognised by
// its address. A group with members is refused with a warning, so they must be moved or deleted
// first.
void CUIMessanger::DeleteSelectedGroup()
{
    const MessengerRow* selected = GetSelected();
    if (!selected || !selected->IsGroup() || selected->group == &g_pIrc->friends.ungrouped)
        return;
    if (!selected->group->members.empty())
        return g_pMsgMgr->ShowWarning(kMessageGroupHasMembers);
    g_pIrc->Request(IrcRequest::DeleteGroup, {.name = selected->group->name});
}

void CUIMessanger::MoveSelectedFriend(std::string_view group)
{
    const MessengerRow* selected = GetSelected();
    const auto target = g_pIrc->friends.groups.find(group);
    // The group is looked up by name now, so one that has vanished since the list was built ends
    // the move without a request.
    if (!selected || !selected->member || target == g_pIrc->friends.groups.end())
        return;
    // A copy, so that the request does not depend on the row still being there after the menus are
    // hidden.
    const std::string name = selected->member->name;
    HideMenus(Menu::Friend);
    g_pIrc->Request(IrcRequest::MoveFriend, {.name = name, .number = target->second.index});
}

void CUIMessanger::AskDeleteSelectedFriend()
{
    const MessengerRow* selected = GetSelected();
    if (!selected || !selected->member)
        return;
    // The name is captured by value: the answer comes later, when the selection or the lists may
    // have changed, and it must still delete the friend that was asked about.
    AskYesNo(*this, kMessageAskDeleteFriend, selected->member->name,
             [name = selected->member->name] { g_pIrc->Request(IrcRequest::DeleteFriend, {.name = name}); });
}

void CUIMessanger::TalkToSelected()
{
    // This check also guarantees that the selection and its member are not null in the next line.
    if (IsSelectedOnline())
        g_pMSNTalkMgr->OpenTalk(std::string(GetSelected()->member->name));
}

// False without a selection and for a group's row, as well as for a friend who is offline.
bool CUIMessanger::IsSelectedOnline() const
{
    const MessengerRow* selected = GetSelected();
    return selected && selected->member && selected->member->online;
}
