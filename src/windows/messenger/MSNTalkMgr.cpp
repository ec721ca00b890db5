/*
 * Manages the talk windows and matches them with the rooms on the messenger's server. m_lstTalk
 * owns the windows. m_mapRoom holds rooms that are pending: those a window has asked for until the
 * player's own join is reported, and those of invitations until a window takes them or somebody
 * speaks. CreateRoom and OnInvite put rooms in; OnJoin, OnNames and OnPart keep their members
 * current; TakeOwnRoom and OnRoomMessage move them into a window. Requests go out through g_pIrc,
 * which also calls the On methods with the answers. Closed windows linger until DeleteClosedTalks
 * finds that they have sent everything.
 */
#include "windows/messenger/MSNTalkMgr.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "ui/SubWindow.h"
#include "ui/TextWrap.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMSNTalk.h"
#include "windows/messenger/UIMSNTalkCenter.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"
#include "world/WordFilter.h"

namespace
{
constexpr int kMaxTalks = 8;
// Strangers must leave some to the friends.
constexpr int kMaxTalksOfStrangers = 4;
// Of strangers, and again of everybody else. More than any player is in; others could otherwise invite
// without end.
constexpr int kMaxPendingRooms = 16;
// Names beyond this are ignored while a room is pending, which bounds the memory that a room
// without a window can take.
constexpr size_t kMaxPendingMembers = 100;

constexpr int kSmallScreenWidth = 800;
constexpr int kTalkStep = 34;

constexpr int32_t kMessageTooManyTalks = 50003;

bool IsStranger(std::string_view name)
{
    // While the friend list is cleared, as during a reconnect, everybody counts as a stranger.
    return !g_pIrc->friends.Find(name).member;
}
}  // namespace

CMSNTalkMgr::CMSNTalkMgr() : m_TalkCenter(OpenSubWindow<CUIMSNTalkCenter>("UI\\ui_msn_talkcenter.uif"))
{
    g_pMSNTalkMgr = this;
    const UIScreen& screen = g_UIScreen;
    if (screen.size.width == kSmallScreenWidth)
        m_TalkCenter->SetPos(401, static_cast<int>(45 * screen.ScaleY()));
    else
        m_TalkCenter->SetPos(static_cast<int>(530 * screen.ScaleX()), static_cast<int>(10 * screen.ScaleY()));
}

CMSNTalkMgr::~CMSNTalkMgr()
{
    // The windows are destroyed while g_pMSNTalkMgr is still set, so that whatever they call on
    // the way out finds it.
    RemoveAll();
    g_pMSNTalkMgr = nullptr;
}

// ---- Talk windows

CUIMSNTalk& CMSNTalkMgr::CreateTalk(std::string_view partner, bool show)
{
    UIPtr<CUIMSNTalk> talk = OpenSubWindow<CUIMSNTalk>("UI\\ui_msn_talk.uif");
    // The place depends on the number of windows in the list, so it is worked out before this one
    // is added.
    talk->SetPos(PlaceOfNextTalk(*talk));
    talk->Setup(partner);
    talk->SetVisible(show);
    talk->ShowOnlineNotice(partner, false);
    return *m_lstTalk.emplace_back(std::move(talk));
}

Point CMSNTalkMgr::PlaceOfNextTalk(const CUIMSNTalk& talk) const
{
    // New windows cascade downwards and then start another column at the top. On larger screens,
    // before scaling, windows 0 to 4 stand at x 404 with y 80, 114, 148, 182 and 216, and window 5
    // begins at x 663 with y 80 again. On the small screen a column has three: windows 0, 3 and 6
    // all get y 80, as 102 - 22 and 204 - 124 show.
    const int n = static_cast<int>(m_lstTalk.size());
    const float sx = g_UIScreen.ScaleX(), sy = g_UIScreen.ScaleY();
    const auto at = [](float x, float y) { return Point{static_cast<int>(x), static_cast<int>(y)}; };
    const auto step = static_cast<float>(kTalkStep * n);
    if (g_UIScreen.size.width != kSmallScreenWidth)
        return n < 5 ? at(404 * sx, (step + 80) * sy) : at(663 * sx, (step - 5 * kTalkStep + 80) * sy);

    const auto list = static_cast<float>(g_pUIHandler->GetUIMessanger()->GetWidth());
    const auto width = static_cast<float>(talk.GetWidth());
    if (n < 3)
        return at(list, (step + 80) * sy);
    return n < 6 ? at(width / 2 + list, (step - 22) * sy) : at(kSmallScreenWidth - width, (step - 124) * sy);
}

bool CMSNTalkMgr::HasRoomForTalk() const
{
    // Closed windows that are still sending do not count.
    return std::ranges::count(m_lstTalk, false, &CUIMSNTalk::IsClosed) <= kMaxTalks;
}

bool CMSNTalkMgr::HasRoomForTalkOf(std::string_view sender) const
{
    const auto isOfStranger = [](const auto& talk) {
        return !talk->IsClosed() && IsStranger(talk->GetPartner());
    };
    // The smaller limit applies to strangers alone: with four of their talks open a fifth stranger
    // is refused, while a friend can still get a window.
    return HasRoomForTalk() &&
           !(IsStranger(sender) && std::ranges::count_if(m_lstTalk, isOfStranger) >= kMaxTalksOfStrangers);
}

CUIMSNTalk* CMSNTalkMgr::FindTalkByRoom(std::string_view room) const
{
    const auto talk =
        std::ranges::find_if(m_lstTalk, [=](const auto& listed) { return listed->IsRoom(room); });
    return talk == m_lstTalk.end() ? nullptr : talk->get();
}

CUIMSNTalk* CMSNTalkMgr::FindTalkWithoutRoom(std::string_view partner) const
{
    const auto talk = std::ranges::find_if(m_lstTalk, [=](const auto& listed) {
        // Such a window was opened here but has no room yet, or has lost it. It can take over a
        // room to which the partner invites.
        return !listed->IsClosed() && !listed->HasRoom() && listed->IsPartner(partner);
    });
    return talk == m_lstTalk.end() ? nullptr : talk->get();
}

CUIMSNTalk* CMSNTalkMgr::FindTalkByPartner(std::string_view name) const
{
    const auto talk = std::ranges::find_if(m_lstTalk, [=](const auto& listed) {
        // A member count of 1 leaves out group talks, even if they began with this partner.
        return !listed->IsClosed() && listed->HasRoom() && listed->HasMemberCount(1) &&
               listed->IsPartner(name);
    });
    return talk == m_lstTalk.end() ? nullptr : talk->get();
}

void CMSNTalkMgr::OpenTalk(const std::string& name)
{
    if (!HasRoomForTalk())
        return g_pMsgMgr->ShowWarning(kMessageTooManyTalks);
    for (const auto& talk : m_lstTalk)
    {
        if (talk->IsClosed() || !talk->IsPartner(name))
            continue;
        talk->ShowOnlineNotice(name, false);
        return ShowTalk(*talk, true);
    }
    // The window comes without a room; it gets one through CreateRoom or an invitation from the
    // partner.
    CreateTalk(name, true);
}

void CMSNTalkMgr::ShowTalk(CUIMSNTalk& talk, bool removeTab)
{
    talk.SetVisible(true);
    if (removeTab)
        m_TalkCenter->RemoveTalk(talk);
}

void CMSNTalkMgr::SetActiveTalk(CUIMSNTalk& talk, bool active)
{
    if (active)
        m_pActiveTalk = &talk;
    else if (m_pActiveTalk == &talk)
        m_pActiveTalk = {};
}

void CMSNTalkMgr::KillFocus()
{
    if (m_pActiveTalk)
        m_pActiveTalk->SetFocus(false);
}

bool CMSNTalkMgr::CloseVisibleTalks()
{
    bool any = false;
    for (const auto& talk : m_lstTalk)
        if (talk->IsVisible())
        {
            // Closing leaves the window in the list, so the loop is not disturbed;
            // DeleteClosedTalks takes it out.
            talk->Close();
            any = true;
        }
    return any;
}

void CMSNTalkMgr::DeleteClosedTalks()
{
    // The tab goes at once, and before the window is destroyed, since RemoveTalk needs the window.
    // The window itself stays until its last messages are out.
    for (const auto& talk : m_lstTalk)
        if (talk->IsClosed())
            m_TalkCenter->RemoveTalk(*talk);
    std::erase_if(m_lstTalk, [](const auto& talk) { return talk->IsClosed() && talk->HasSentAll(); });
}

void CMSNTalkMgr::CloseAllTalks()
{
    // The tabs refer to the windows, so they are cleared first.
    m_TalkCenter->Clear();
    m_lstTalk.clear();
}

void CMSNTalkMgr::RemoveAll()
{
    CloseAllTalks();
    // Pending rooms may name a window that has just been destroyed, and they mean nothing on
    // another connection.
    m_mapRoom.clear();
}

// ---- Requests

void CMSNTalkMgr::CreateRoom(const std::string& room, CUIMSNTalk& talk)
{
    // Noted before the join is asked for, so that OnJoin finds the room and TakeOwnRoom gives it
    // to this window. As `invited` is not set, the room is bound to this talk.
    m_mapRoom.insert_or_assign(room, CMSNRoomInfo{.members = {talk.GetPartner()}, .talk = &talk});
    g_pIrc->Request(IrcRequest::Join, {.name = GetMSNID(), .room = room});
    constexpr uint8_t kTalkBegun = 1;
    SendCommand(Request(Command::Refresh, kTalkBegun));
}

void CMSNTalkMgr::Invite(std::string_view user, std::string_view room)
{
    g_pIrc->Request(IrcRequest::Invite, {.name = user, .room = room});
}

void CMSNTalkMgr::LeaveRoom(std::string_view room)
{
    if (!room.empty() && g_pIrc)
        g_pIrc->Request(IrcRequest::Leave, {.name = GetMSNID(), .room = room});
}

void CMSNTalkMgr::SendRoomMessage(std::string_view room, std::string_view text)
{
    if (!text.empty())
        g_pIrc->Request(IrcRequest::Say, {.target = GetMSNID(), .room = room, .text = text});
}

// ---- What the server says

bool CMSNTalkMgr::OnInvite(std::string_view room, std::string_view inviter)
{
    // A room that already has a window needs no second join; the false keeps AcceptInvitation from
    // sending one.
    if (room.empty() || FindTalkByRoom(room))
        return false;
    // A window that waits for a room with this person takes it at once. Nothing is noted as
    // pending, so the later report of the player's own join has nothing left to do.
    if (CUIMSNTalk* talk = FindTalkWithoutRoom(inviter))
    {
        talk->AddMember(GetMSNID(), room, true);
        talk->AddMember(inviter, room, false);
        return true;
    }
    const bool byStranger = IsStranger(inviter);
    const auto isAlike = [=](const auto& pending) { return pending.second.byStranger == byStranger; };
    // Strangers' rooms and the others are counted apart, so strangers cannot use up the places of
    // friends. With 16 of a kind pending another is refused, but a repeated invitation to a noted
    // room passes, as it replaces its entry.
    if (std::ranges::count_if(m_mapRoom, isAlike) >= kMaxPendingRooms && !m_mapRoom.contains(room))
        return false;
    m_mapRoom.insert_or_assign(
        std::string(room),
        CMSNRoomInfo{.members = {std::string(inviter)}, .invited = true, .byStranger = byStranger});
    return true;
}

void CMSNTalkMgr::OnJoin(std::string_view nick, std::string_view room)
{
    const auto pending = m_mapRoom.find(room);
    // The player's own join settles a pending room. Somebody else's adds a member, to the window
    // if the room has one and to the pending entry if not.
    if (nick == GetMSNID())
    {
        if (pending != m_mapRoom.end())
            TakeOwnRoom(pending);
    }
    else if (CUIMSNTalk* talk = FindTalkByRoom(room))
        talk->AddMember(nick, room, false);
    else if (pending != m_mapRoom.end() && pending->second.members.size() < kMaxPendingMembers)
        pending->second.members.emplace(nick);
}

// The player is in it now. A room to which others have invited it waits for a window until somebody speaks.
void CMSNTalkMgr::TakeOwnRoom(RoomMap::iterator room)
{
    CUIMSNTalk* talk = FindTalkToTake(room->second);
    // The room stays in m_mapRoom, and OnRoomMessage opens a window for it with the first message.
    if (!talk && room->second.invited)
        return;
    // Copied because erasing the entry destroys its key, and the name is needed after that.
    const std::string name = room->first;
    m_mapRoom.erase(room);
    // Without a window here the talk that asked for the room is gone, so the player leaves it
    // again.
    talk ? talk->AddMember(GetMSNID(), name, false) : LeaveRoom(name);
}

// There may be several with the same people.
CUIMSNTalk* CMSNTalkMgr::FindTalkToTake(const CMSNRoomInfo& room) const
{
    if (!room.invited)
        return room.talk;
    const auto talk = std::ranges::find_if(m_lstTalk, [&](const auto& listed) {
        // The same number of members, and each of them present, means the same people: a room with
        // A and B fits a window with just these two, not one with A, B and C.
        return !listed->IsClosed() && !listed->HasRoom() && listed->HasMemberCount(room.members.size()) &&
               std::ranges::all_of(room.members,
                                   [&](const std::string& name) { return listed->HasMember(name); });
    });
    return talk == m_lstTalk.end() ? nullptr : talk->get();
}

void CMSNTalkMgr::OnNames(std::string_view names, std::string_view room)
{
    const auto pending = m_mapRoom.find(room);
    // A pending room comes first. Past the next check exactly one of the two is there, so without
    // a talk `pending` can be used.
    CUIMSNTalk* talk = pending == m_mapRoom.end() ? FindTalkByRoom(room) : nullptr;
    if (pending == m_mapRoom.end() && !talk)
        return;

    for (std::string_view name : SplitText(names, " \r\n"))
    {
        // In IRC lists an @ in front marks a channel's operator and is not part of the name:
        // "@Ann" becomes "Ann".
        if (name.size() > 1 && name.starts_with('@'))
            name.remove_prefix(1);
        // The player is in the list too, but the members noted here are the others.
        if (name.empty() || name == GetMSNID())
            continue;
        if (talk)
            talk->AddMember(name, room, true);
        else if (pending->second.members.size() < kMaxPendingMembers)
            pending->second.members.emplace(name);
    }
}

void CMSNTalkMgr::OnPart(std::string_view nick, std::string_view room)
{
    const auto pending = m_mapRoom.find(room);
    if (pending == m_mapRoom.end())
    {
        if (CUIMSNTalk* talk = FindTalkByRoom(room))
            talk->OnMemberLeft(nick, false);
        return;
    }
    auto& members = pending->second.members;
    if (const auto member = members.find(nick); member != members.end())
        members.erase(member);
    // A pending room is given up when fewer than two others remain: of A and B, if B leaves, only
    // A is left, and the player leaves too. It has no window, so nothing is shown.
    if (members.size() < 2)
    {
        LeaveRoom(room);
        m_mapRoom.erase(pending);
    }
}

void CMSNTalkMgr::OnQuit(std::string_view nick)
{
    for (const auto& talk : m_lstTalk)
        if (talk->HasRoom())
            talk->OnMemberLeft(nick, talk->HasMemberCount(1));
}

void CMSNTalkMgr::OnRoomMessage(std::string_view sender, std::string_view room, std::string_view text)
{
    if (room.empty())
        return;
    // A message with a banned word is replaced as a whole, not just the word.
    if (g_pWordFilter->Check(text))
        text = GetTableString(kTextBannedWord);

    const auto pending = m_mapRoom.find(room);
    const bool isPending = pending != m_mapRoom.end();
    CUIMSNTalk* talk = nullptr;
    // A pending room has no window of its own yet, so the search is skipped and a new window is
    // made below.
    if (!isPending)
    {
        talk = FindTalkByRoom(room);
        // The player has just left that room: an answer needs a new one.
        if (!talk)
            talk = FindTalkWithoutRoom(sender);
    }
    if (talk)
        return m_TalkCenter->AddLine(*talk, sender, text, false);
    // The message is lost, but a pending room stays noted, so a later message can still open a
    // window once there is space.
    if (!HasRoomForTalkOf(sender))
        return;

    // Opened hidden, so that a message does not cover the game; the talk center is handed the line
    // and told that the talk is new.
    talk = &CreateTalk(sender, false);
    if (isPending)
    {
        talk->AddMember(GetMSNID(), room, true);
        // The window takes over the members gathered so far. Only then is the entry erased, and
        // from here on FindTalkByRoom answers for this room.
        for (const std::string& name : pending->second.members)
            talk->AddMember(name, room, true);
        m_mapRoom.erase(pending);
    }
    m_TalkCenter->AddLine(*talk, sender, text, true);
}

void CMSNTalkMgr::OnFriendLogin(std::string_view name, bool online)
{
    for (const auto& talk : m_lstTalk)
    {
        // Somebody who goes offline is removed from every talk he is in. Coming online is
        // announced only where he is the sole partner, so group talks stay quiet.
        if (!online && talk->HasMember(name))
            talk->OnMemberLeft(name, true);
        else if (online && talk->HasMemberCount(1) && talk->IsPartner(name))
            talk->ShowOnlineNotice(name, true);
    }
}
