#pragma once

#include "base/Color.h"
#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

class CJ8UIEdit;
class CJ8UIScrollBar;
class CJ8UIString;
class CUIMSNInviteFriend;

// One conversation. It needs a room on the server, which it makes with the first text; until the partner has
// come there, texts wait.
class CUIMSNTalk : public CJ8UIBase
{
public:
    CUIMSNTalk();
    ~CUIMSNTalk() override;

    void Setup(std::string_view partner);

    // ---- What the server says of its room

    // Of the player's own name: the window takes the room, unless it has one. A quiet member is not
    // announced.
    void AddMember(std::string_view name, std::string_view room, bool quiet);
    void AddName(std::string_view name);
    void OnMemberLeft(std::string_view name, bool loggedOut);
    // In any case the partner counts as online from then on.
    void ShowOnlineNotice(std::string_view name, bool announce);
    void AddChatLines(std::string_view sender, std::string_view text);

    bool HasRoom() const { return !m_room.empty(); }
    bool IsRoom(std::string_view room) const { return HasRoom() && m_room == room; }
    // In a talk with that one person.
    bool IsPartner(std::string_view name) const { return m_partner == name && m_members.size() < 2; }
    bool HasMember(std::string_view name) const { return m_members.contains(name); }
    bool HasMemberCount(size_t count) const { return m_members.size() == count; }
    const std::string& GetPartner() const { return m_partner; }

    // ---- What the player does

    void SetFocus(bool focus);
    void SendToRoom(std::string_view text);
    // Into the room, or else into a new one.
    void Invite(const std::string& name);
    void OnInviteListClosed() { m_inviting = false; }
    // The talk manager deletes it once it has sent what was typed, or has waited long enough for the partner.
    void Close() override;
    bool IsClosed() const { return m_closedAt.has_value(); }
    bool HasSentAll() const;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    struct Line
    {
        std::string text;
        Color colour;
    };

    void LeaveRoom();
    void MakeRoom();
    void TakeRoom(std::string_view room, bool quiet);
    void InviteAbsent();
    void FinishJoining();
    void ShowTitle();
    void ShowMembers();
    void AddLine(const std::string& text, Color colour);
    void SendTyped();
    void OpenInviteList();

    std::string m_room;
    std::string m_partner;
    std::map<std::string, bool, std::less<>> m_members;  // true for those in the room
    bool m_partnerOnline = false;
    std::optional<TimePoint> m_closedAt;

    // Until the room is complete.
    bool m_roomCreated = false;
    bool m_queueing = true;
    bool m_awaitingMembers = true;
    std::vector<std::string> m_queue;
    std::vector<std::string> m_guests;

    std::deque<Line> m_lines;
    RowList m_lineList;
    std::vector<CJ8UIString*> m_lineRows;
    RowList m_memberList;
    std::vector<CJ8UIString*> m_memberRows;

    bool m_inviting = false;
    UIPtr<CUIMSNInviteFriend> m_inviteList;

    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_label = nullptr;
    CJ8UIString* m_lineArea = nullptr;
    CJ8UIScrollBar* m_lineBar = nullptr;
    CJ8UIScrollBar* m_memberBar = nullptr;
    CJ8UIEdit* m_edit = nullptr;
};
