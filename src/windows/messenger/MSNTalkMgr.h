#pragma once

#include "ui/UIPtr.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class CUIMSNTalk;
class CUIMSNTalkCenter;

// Owns the messenger's talk windows, and leads what the server says of its rooms to them. A room name stands
// without its '#'.
class CMSNTalkMgr
{
public:
    CMSNTalkMgr();
    CMSNTalkMgr(const CMSNTalkMgr&) = delete;
    CMSNTalkMgr& operator=(const CMSNTalkMgr&) = delete;
    ~CMSNTalkMgr();

    // ---- What the server says

    void OnJoin(std::string_view nick, std::string_view room);
    void OnPart(std::string_view nick, std::string_view room);
    // Somebody has left the server, and so every room.
    void OnQuit(std::string_view nick);
    // False when the invitation is turned down, as there are too many already.
    bool OnInvite(std::string_view room, std::string_view inviter);
    // The names are separated by blanks.
    void OnNames(std::string_view names, std::string_view room);
    void OnRoomMessage(std::string_view sender, std::string_view room, std::string_view text);
    void OnFriendLogin(std::string_view name, bool online);

    // ---- For the talk windows and the friend list

    void OpenTalk(const std::string& name);
    // Joins a room that the talk window takes when the server says that the player is in it.
    void CreateRoom(const std::string& room, CUIMSNTalk& talk);
    void Invite(std::string_view user, std::string_view room);
    void LeaveRoom(std::string_view room);
    void SendRoomMessage(std::string_view room, std::string_view text);
    void ShowTalk(CUIMSNTalk& talk, bool removeTab);
    // One that has a room; null for none.
    CUIMSNTalk* FindTalkByPartner(std::string_view name) const;
    CUIMSNTalkCenter& GetTalkCenter() const { return *m_TalkCenter; }
    const std::vector<UIPtr<CUIMSNTalk>>& GetTalks() const { return m_lstTalk; }

    void SetActiveTalk(CUIMSNTalk& talk, bool active);
    void KillFocus();
    void OnWorldClick() { KillFocus(); }

    // False without any.
    bool CloseVisibleTalks();
    // Once a frame, as a talk window cannot go in the middle of its own event.
    void DeleteClosedTalks();
    void CloseAllTalks();
    void RemoveAll();

private:
    // A room that no talk window has taken yet.
    struct CMSNRoomInfo
    {
        std::set<std::string, std::less<>> members;
        bool invited = false;         // others have begun it
        bool byStranger = false;      // and no friend
        UIRef<CUIMSNTalk> talk = {};  // for which the player has begun it
    };
    using RoomMap = std::map<std::string, CMSNRoomInfo, std::less<>>;

    CUIMSNTalk& CreateTalk(std::string_view partner, bool show);
    Point PlaceOfNextTalk(const CUIMSNTalk& talk) const;
    CUIMSNTalk* FindTalkByRoom(std::string_view room) const;
    CUIMSNTalk* FindTalkWithoutRoom(std::string_view partner) const;
    CUIMSNTalk* FindTalkToTake(const CMSNRoomInfo& room) const;
    bool HasRoomForTalk() const;
    bool HasRoomForTalkOf(std::string_view sender) const;
    void TakeOwnRoom(RoomMap::iterator room);

    UIPtr<CUIMSNTalkCenter> m_TalkCenter;
    UIRef<CUIMSNTalk> m_pActiveTalk;
    std::vector<UIPtr<CUIMSNTalk>> m_lstTalk;
    RoomMap m_mapRoom;
};

inline CMSNTalkMgr* g_pMSNTalkMgr = nullptr;
