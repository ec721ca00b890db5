#pragma once

#include "base/Geometry.h"
#include "ui/UIPtr.h"
#include "world/overhead/ChatTypes.h"

#include <deque>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;
class CLifeEntity;
class CUIChatID;
class CUIChatInput;
class CUIChatListWnd;
class CUIChatMode;
class CUIChatNotice;
class CUIItemIcon;
class CUIShout;
enum class ChatSub : uint8_t;
enum class IconKind;
struct ItemInstance;

struct ChatHistoryLine
{
    std::string text;  // with its tags
    Color colour = kWhite;
    ChatLineKind kind = ChatLineKind::Normal;
};

// Sends what is typed and shows what is said. It owns the chat's windows.
class CChatMgr
{
public:
    CChatMgr();
    CChatMgr(const CChatMgr&) = delete;
    CChatMgr& operator=(const CChatMgr&) = delete;
    // Leaves the list windows' sizes and filters with the options.
    ~CChatMgr();

    void InitWindows();

    CUIChatInput* GetChatInput() const { return m_input.get(); }
    CUIChatMode* GetChatMode() const { return m_mode.get(); }
    CUIChatID* GetChatID() const { return m_whisperIDs.get(); }
    CUIChatNotice* GetChatNotice() const { return m_notice.get(); }
    CUIShout* GetShout() const { return m_shout.get(); }

    // ---- Lines

    // A speaker whom the text's name tag names also gets a speech balloon.
    void AddChatLine(ChatLineKind kind, std::string text, Color colour, CLifeEntity* speaker = nullptr);
    void AddNoticeLine(std::string_view text);
    // The oldest first.
    const std::deque<ChatHistoryLine>& GetHistory() const { return m_history; }

    // A game master sees some requests and replies traced in the chat.
    void SetGameMaster(bool isGameMaster) { m_tracing = isGameMaster; }
    void TraceSent(const std::string& line);

    // ---- List windows

    // The main window first.
    const std::vector<UIPtr<CUIChatListWnd>>& GetListWindows() const { return m_lists; }
    // (0, 0) is the middle of the screen. Null when there are too many.
    CUIChatListWnd* AddChatListWindow(int x, int y);
    void RemoveChatListWindow(int number);
    void RebuildChatList(CUIChatListWnd& window) const;
    void HideListSettings();
    // Hiding also ends typing.
    void SetChatVisible(bool show);
    Point GetFirstListPos() const;

    // ---- Typing

    void SetInputActive(bool active);
    bool IsInputActive() const;
    void OpenWithSlash();
    // Only while the input is open, and for somebody else than the player.
    void SetWhisperTarget(const std::string& name);
    void WhisperToSelectedID();
    void AddItemLink(std::string_view link);
    void ShowItemLink(const ItemInstance& item, IconKind kind);

    // ---- Sending (ChatMgrSend.cpp)

    // A whisper's text is the name, a blank and the message. False when it has been refused.
    bool SendChat(ChatMode mode, std::string_view text);
    // These two tell the player why not.
    bool CheckBannedWords(std::string_view text);
    static bool CanAffordShout();
    void ExplainWhisper();

    // ---- Receiving (ChatMgrReceive.cpp)

    void OnChatPacket(ByteReader& in);

    // ---- The combat log (ChatMgrCombat.cpp)

    // `action` is a skill's id, -1 for a plain attack or -2 for harm over time.
    void AddCombatLine(int targetSid, int attackerSid, int amount, bool critical, bool killed, int action);

private:
    CUIChatListWnd& CreateListWindow(int number);
    void RestoreListWindows();
    void SaveListWindows() const;
    void AddHistory(ChatHistoryLine line);

    bool SendWhisper(std::string_view text);
    bool SendPlayerNotice(std::string_view text);

    void OnChatLine(ChatSub channel, ByteReader& in);
    void OnChatWorldLine(ByteReader& in);
    void OnChatNotice(ByteReader& in);
    void OnChatSystemLine(ByteReader& in);
    void OnChatShout(ByteReader& in);
    void OnChatClassShout(ByteReader& in);

    std::vector<UIPtr<CUIChatListWnd>> m_lists;
    UIPtr<CUIChatInput> m_input;
    UIPtr<CUIShout> m_shout;
    UIPtr<CUIChatID> m_whisperIDs;
    UIPtr<CUIChatNotice> m_notice;
    UIPtr<CUIChatMode> m_mode;
    UIPtr<CUIItemIcon> m_linkIcon;

    std::deque<ChatHistoryLine> m_history;
    bool m_tracing = false;
};

inline CChatMgr* g_pChatMgr = nullptr;
