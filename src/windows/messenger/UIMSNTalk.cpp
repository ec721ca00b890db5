/*
 * Carries one conversation from the first typed text to the last line shown. SendTyped() shows a
 * text at once, asks for a room if there is none and queues the text. The server's answer arrives
 * through AddMember(): the player's own name brings the room, which sends out the invitations, and
 * another name ends the waiting. Tick() then sends the queue, and later texts go straight to the
 * room. LeaveRoom() turns the flags back so that the same steps can start again. Lines and members
 * are each shown through a row list that asks for the text of an item by its index.
 */
#include "windows/messenger/UIMSNTalk.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "base/Random.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/SubWindow.h"
#include "ui/TextWrap.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMSNInviteFriend.h"
#include "windows/messenger/UIMSNTalkCenter.h"
#include "windows/messenger/UIMessanger.h"
#include "world/WordFilter.h"

#include <fmt/format.h>

namespace
{
constexpr size_t kMaxLines = 100;
constexpr size_t kMaxMembers = 100;
constexpr int kRowGap = 4;
constexpr Point kInviteListOffset{10, 66};

constexpr Color kSpeakerColour = 0xFFB9B900;
constexpr Color kSpeechColour = 0xFFFFFFFF;
constexpr Color kOfflineColour = 0xFF9F9F9F;
constexpr Color kArrivalColour = 0xFF26BD00;
constexpr Color kDepartureColour = 0xFFC49246;
constexpr Color kMemberColour = 0xFF55F0FF;

constexpr int32_t kTextInvite = 157;
constexpr int32_t kTextMembers = 158;
constexpr int32_t kTextSend = 159;
constexpr int32_t kTextMinimiseTip = 2014;
constexpr int32_t kTextCloseTip = 2015;
constexpr int32_t kTextTitleTip = 2016;

constexpr int32_t kMessageSays = 50018;
constexpr int32_t kMessageJoined = 50021;
constexpr int32_t kMessageLeft = 50022;
constexpr int32_t kMessagePartnerOffline = 50028;
constexpr int32_t kMessageLoggedOut = 50029;

// The player's name and a part that no other room has.
std::string MakeRoomName()
{
    // The hexadecimal numbers are not padded, so the unique part varies in length, up to 37
    // characters before this limit cuts it. With a player name of 10 bytes, the longest kept
    // whole, the room name has at most 39.
    constexpr size_t kMaxUniquePart = 29;
    // Two draws, one shifted by 8 bits, are mixed and masked to 16 bits. Two such words side by
    // side fill the 32 bits of the first number.
    const auto word = [] { return static_cast<unsigned>(Random::Next() << 8 ^ Random::Next()) & 0xFFFF; };
    std::string unique = fmt::format("_{:x}_{:x}_{:x}_", word() << 16 | word(), word(), word());
    for (int i = 0; i < 8; ++i)
        unique += fmt::format("{}{:x}", i == 2 ? "_" : "", word() & 0xFF);

    const std::string own = GetMSNID();
    return std::string(own.size() > 10 ? cp949::Cut(own, 9) : own) + unique.substr(0, kMaxUniquePart);
}
}  // namespace

CUIMSNTalk::CUIMSNTalk() = default;

CUIMSNTalk::~CUIMSNTalk()
{
    LeaveRoom();
}

bool CUIMSNTalk::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMSNTalk");
    const auto texts = bind.Texts<4>("Text_%d");
    m_title = texts[0];
    m_label = texts[1];
    m_lineArea = texts[2];
    const auto buttons = bind.Buttons<4>("Button_%d").OnClick([this](int button) {
        switch (button)
        {
        case 0: return OpenInviteList();
        case 1: return SendTyped();
        // Minimising puts the talk in the dock without a blink before it hides the window. The
        // room stays open, unlike after Close().
        case 2: g_pMSNTalkMgr->GetTalkCenter().AddTalk(*this, false); return SetVisible(false);
        default: return Close();
        }
    });
    m_lineBar = bind.ScrollBar("Scrollbar_Page").Hide();
    m_memberBar = bind.ScrollBar("Scrollbar_Roomlist").Hide();
    m_edit = bind.Edit("Edit_Talk").On(UIMessage::EditEnter, [this] { SendTyped(); });
    bind.Text("uitext_0").Caption(GetUIString(kTextMembers));

    buttons[0]->SetText(GetUIString(kTextInvite));
    buttons[1]->SetText(GetUIString(kTextSend));
    buttons[2]->SetTooltipText(TipText(GetUIString(kTextMinimiseTip)));
    buttons[3]->SetTooltipText(TipText(GetUIString(kTextCloseTip)));
    m_title->SetTooltipText(TipText(GetUIString(kTextTitleTip)));
    SetDragRect(m_title->GetRegion());

    m_lineRows = CreateTextRows(*this, *m_lineArea, kRowGap, kRowGap);
    // The row list calls this for each visible row. A row without an item is blanked, or it would
    // keep the text it had before.
    m_lineList.Attach(*this, *m_lineBar, static_cast<int>(m_lineRows.size()), [this](int row, auto item) {
        CJ8UIString& text = *m_lineRows[static_cast<size_t>(row)];
        text.SetString(item ? m_lines[static_cast<size_t>(*item)].text : "");
        if (item)
            text.SetColor(m_lines[static_cast<size_t>(*item)].colour);
    });
    m_memberRows = CreateTextRows(*this, *texts[3], kRowGap, kRowGap);
    for (CJ8UIString* row : m_memberRows)
    {
        row->SetColor(kMemberColour);
        row->SetClipRect(row->GetRegion());
    }
    // An item is a position in the map, so members appear in the order of their names. Any
    // insertion or removal shifts these positions and has to be followed by ShowMembers().
    m_memberList.Attach(*this, *m_memberBar, static_cast<int>(m_memberRows.size()),
                        [this](int row, auto item) {
                            m_memberRows[static_cast<size_t>(row)]->SetString(
                                item ? std::next(m_members.begin(), *item)->first : "");
                        });
    return true;
}

void CUIMSNTalk::Setup(std::string_view partner)
{
    m_room.clear();
    m_partner = partner;
    // The partner is listed from the start but marked as not in the room, which makes
    // InviteAbsent() call them later.
    m_members = {{m_partner, false}};
    ShowTitle();
}

// ---- The room

// The server knows nothing of the player there any more. The window can begin a new one.
void CUIMSNTalk::LeaveRoom()
{
    // The destructor comes here too, and the manager may be gone by then.
    if (HasRoom() && g_pMSNTalkMgr)
        g_pMSNTalkMgr->LeaveRoom(m_room);
    m_room.clear();
    m_roomCreated = false;
    m_queueing = m_awaitingMembers = true;
}

void CUIMSNTalk::MakeRoom()
{
    g_pMSNTalkMgr->CreateRoom(MakeRoomName(), *this);
}

void CUIMSNTalk::Invite(const std::string& name)
{
    if (HasRoom())
        return g_pMSNTalkMgr->Invite(name, m_room);
    // The guest waits in m_guests until TakeRoom() knows which room to invite them to.
    m_guests.push_back(name);
    MakeRoom();
}

void CUIMSNTalk::AddMember(std::string_view name, std::string_view room, bool quiet)
{
    // The player's own name never enters m_members by this way; it only tells which room the
    // player is now in.
    if (name == GetMSNID())
        return TakeRoom(room, quiet);

    const bool known = HasMember(name);
    // Somebody already listed is let through even when the list is full, since only their mark
    // changes.
    if (!known && m_members.size() >= kMaxMembers)
        return;
    // Whoever comes takes the place of a partner who has logged out.
    if (!known && !m_partnerOnline)
    {
        m_members.erase(m_partner);
        m_partner = name;
    }
    // This follows the replacement above, so that the newcomer is compared with the new partner
    // and counts as online. The |= keeps a partner online when someone else arrives.
    AddName(name);
    m_partnerOnline |= name == m_partner;
    if (!known && !quiet)
        AddLine(fmt::format("- {}{}", name, GetMessageText(kMessageJoined)), kArrivalColour);
    FinishJoining();
}

void CUIMSNTalk::TakeRoom(std::string_view room, bool quiet)
{
    // Each text that is typed before the first room is there has asked for another.
    if (HasRoom())
        return g_pMSNTalkMgr->LeaveRoom(room);

    m_room = room;
    m_roomCreated = true;
    // The exchange empties m_guests, so a later room does not invite the same guests again.
    for (const std::string& guest : std::exchange(m_guests, {}))
        g_pMSNTalkMgr->Invite(guest, m_room);
    // A quiet entry sends no invitations to the absent. It ends the waiting only if some member is
    // already marked as present.
    if (quiet)
        return FinishJoining();
    InviteAbsent();
}

void CUIMSNTalk::InviteAbsent()
{
    for (const auto& [name, joined] : m_members)
        if (!joined)
            g_pMSNTalkMgr->Invite(name, m_room);
}

// Nobody waits for the others, who may never come.
void CUIMSNTalk::FinishJoining()
{
    // One present member is enough. With nobody there the texts stay queued, since they would
    // reach no one.
    if (std::ranges::none_of(m_members, [](const auto& member) { return member.second; }))
        return;
    m_awaitingMembers = false;
    ShowMembers();
}

void CUIMSNTalk::AddName(std::string_view name)
{
    if (const auto member = m_members.find(name); member != m_members.end())
        member->second = true;
    else if (m_members.size() < kMaxMembers)
    {
        m_members.emplace(name, true);
        ShowTitle();
        ShowMembers();
    }
}

void CUIMSNTalk::OnMemberLeft(std::string_view name, bool loggedOut)
{
    const auto member = m_members.find(name);
    if (member == m_members.end())
        return;

    // The name may be a view of a key in m_members or of m_partner, which are erased or
    // overwritten below, so the messages use a copy.
    const std::string who(name);
    // The last other person stays listed as absent, so the window keeps its partner and the next
    // text can start a new room. The exchange lets a logout be reported once, and not for a
    // partner already offline.
    if (m_members.size() < 2)
    {
        LeaveRoom();
        member->second = false;
        m_partner = who;
        ShowTitle();
        if (loggedOut && std::exchange(m_partnerOnline, false))
            AddLine(who + " " + GetMessageText(kMessageLoggedOut), kDepartureColour);
        return;
    }
    // In a group, logging out changes nothing here; only leaving the room takes a name off the
    // list.
    if (loggedOut)
        return;

    // At least one member is left, as there were two or more, so begin() is valid when a new
    // partner is chosen.
    m_members.erase(member);
    if (m_partner == who)
        m_partner = m_members.begin()->first;
    ShowMembers();
    ShowTitle();
    AddLine("- " + who + GetMessageText(kMessageLeft), kDepartureColour);
}

void CUIMSNTalk::ShowTitle()
{
    // A pair shows the partner's name alone. With three members and the partner Ann, the label
    // reads "Ann(3)".
    const bool isPair = m_members.size() < 2;
    m_title->SetString((isPair ? ShortenName(m_partner, 11, 8) : BracketName(m_partner, 9, 6)) +
                       GetMessageText(kMessageTalk));
    m_label->SetString(isPair ? m_partner : fmt::format("{}({})", m_partner, m_members.size()));
}

void CUIMSNTalk::ShowMembers()
{
    m_memberList.SetItemCount(static_cast<int>(m_members.size()));
    m_memberBar->SetVisible(m_members.size() > m_memberRows.size());
}

// ---- The conversation

void CUIMSNTalk::ShowOnlineNotice(std::string_view name, bool announce)
{
    // The exchange stands first so that the flag is set even if nothing is announced.
    if (!std::exchange(m_partnerOnline, true) && announce)
        AddLine(fmt::format("{} {}", name, GetMessageText(kMessageIsOnline)), kArrivalColour);
}

void CUIMSNTalk::AddChatLines(std::string_view sender, std::string_view text)
{
    AddLine(std::string(sender) + GetMessageText(kMessageSays),
            m_partnerOnline ? kSpeakerColour : kOfflineColour);
    AddLine(std::string(text), m_partnerOnline ? kSpeechColour : kOfflineColour);
    if (!m_partnerOnline && sender == GetMSNID())
        AddLine(GetMessageText(kMessagePartnerOffline), kOfflineColour);
}

void CUIMSNTalk::AddLine(const std::string& text, Color colour)
{
    // Whether the reader is at the end has to be asked before the new lines move the end.
    const bool following = m_lineBar->GetCurrentPos() >= m_lineBar->GetMaxPos();
    for (std::string& piece : WrapText(m_lineArea->GetFont(), text, m_lineArea->GetWidth()))
        m_lines.push_back({std::move(piece), colour});
    // With 99 lines, a text that wraps into 3 pieces makes 102, so the oldest 2 go. A reader whose
    // first line was item 10 is then scrolled to 8, which is the same line; one at the end follows
    // the new text.
    const size_t dropped = m_lines.size() - std::min(m_lines.size(), kMaxLines);
    m_lines.erase(m_lines.begin(), m_lines.begin() + static_cast<ptrdiff_t>(dropped));

    const int count = static_cast<int>(m_lines.size());
    const int first = following ? count : m_lineList.GetFirstItem() - static_cast<int>(dropped);
    m_lineList.SetItemCount(count);
    m_lineList.ScrollTo(first);
    m_lineBar->SetVisible(m_lines.size() > m_lineRows.size());
}

void CUIMSNTalk::SendToRoom(std::string_view text)
{
    g_pMSNTalkMgr->SendRoomMessage(m_room, text);
}

void CUIMSNTalk::SendTyped()
{
    const std::string text = m_edit->GetString();
    if (text.empty())
        return;
    m_edit->SetString("");
    // A refused text is not sent. The notice takes its place as a line under the player's own
    // name.
    if (g_pWordFilter->Check(text))
        return AddChatLines(GetMSNID(), GetTableString(kTextBannedWord));

    AddChatLines(GetMSNID(), text);
    if (!m_partnerOnline)
        return;
    if (!m_roomCreated)
    {
        // Another window may already talk with this partner. Its room carries the text, while this
        // window keeps the line it has shown.
        if (CUIMSNTalk* other = g_pMSNTalkMgr->FindTalkByPartner(m_partner); other && other != this)
            return other->SendToRoom(text);
        MakeRoom();
    }
    else if (m_awaitingMembers)
        InviteAbsent();  // they may have been offline when the room came
    // Queueing goes on until Tick() has emptied the queue, even if the partner has come by now, so
    // no later text overtakes an earlier one.
    if (m_queueing)
        m_queue.push_back(text);
    else
        SendToRoom(text);
}

void CUIMSNTalk::Tick()
{
    // This does not ask whether the window is visible, so a closed talk can still deliver its last
    // texts.
    if (m_queueing && !m_awaitingMembers)
    {
        for (const std::string& text : std::exchange(m_queue, {}))
            SendToRoom(text);
        m_queueing = false;
    }
    // The wheel is taken only while the pointer is over the text, there is something to scroll and
    // the invitation list is closed.
    if (IsVisible() && !m_inviting && m_lineBar->IsVisible() &&
        m_lineArea->IsIn(g_pJ8UIManager->GetPointer()))
        if (const int lines = TakeWheelLines())
            m_lineList.ScrollTo(m_lineList.GetFirstItem() + lines);
    CJ8UIBase::Tick();
}

// ---- The window

void CUIMSNTalk::SetFocus(bool focus)
{
    if (!focus)
        m_edit->KillFocus();
    else if (!m_edit->HasFocus())
    {
        // An edit field that already has the focus is left alone. Otherwise each click in the
        // window would throw the caret back to the end.
        m_edit->SetFocus();
        m_edit->SetCaretToEnd();
    }
    g_pMSNTalkMgr->SetActiveTalk(*this, focus);
}

void CUIMSNTalk::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
    {
        SetFocus(true);
        m_memberList.ScrollTo(0);
        ShowMembers();
    }
    else if (g_pMSNTalkMgr)
        SetFocus(false);
}

MouseResult CUIMSNTalk::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While the invitation list is open, this window swallows the mouse.
    if (m_inviting && IsIn(point))
        return kMouseTaken;
    if (flags & mouse::kLeftPress)
        SetFocus(IsIn(point));
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNTalk::Close()
{
    m_closedAt = GetElapsedTime();
    // Right after closing, only an empty queue passes this test. With texts waiting, the room is
    // kept, so that the partner can still come and receive them.
    if (HasSentAll())
        LeaveRoom();
    m_inviteList.reset();
    SetVisible(false);
}

bool CUIMSNTalk::HasSentAll() const
{
    constexpr float kSecondsForPartner = 30;
    // For a window that is not closed, only the queue counts. Once it is closed, the waiting ends
    // after 30 seconds, even with unsent texts.
    return m_queue.empty() || (m_closedAt && GetElapsedTime() - *m_closedAt > kSecondsForPartner);
}

void CUIMSNTalk::OpenInviteList()
{
    // The list window is kept between openings, but its place and names are set each time, as this
    // window may have moved and members may have changed.
    if (!m_inviteList)
        m_inviteList =
            OpenSubWindow<CUIMSNInviteFriend>("UI\\ui_msn_InviteFriend.uif", UIAnchor::None, *this);
    m_inviteList->SetPos(GetPos() + kInviteListOffset);
    std::vector<std::string> names = g_pIrc->friends.OnlineNames();
    std::erase_if(names, [this](const std::string& name) { return HasMember(name); });
    m_inviteList->ShowList(std::move(names));
    m_inviting = true;
}
