#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "windows/chat/ChatLinks.h"
#include "world/overhead/ChatTypes.h"

#include <deque>

class CJ8UIEdit;
class CJ8UIString;

// The line in which the player types. Enter opens it and sends, Escape closes it; a prefix such as "# "
// chooses the channel. The window itself stays visible, so that it can watch for Enter.
class CUIChatInput : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    bool IsActive() const { return m_open; }
    // Whether it says more than whom it is for.
    bool HasWords() const;
    void SetActive(bool open);
    void OpenWithSlash();
    // Leaves only the prefix of the chosen channel.
    void ResetInput();
    // These say anew whom the line is for, and leave the words.
    void FollowChannel();
    void SetWhisperPrefix(std::string_view name);
    // Shows the link as its bracketed name, and keeps its tag for sending.
    void AddItemLink(std::string_view link);

    Point GetModeImagePos() const { return m_modeImage->GetPos(); }
    int GetModeImageHeight() const { return m_modeImage->GetHeight(); }
    void AlignRight(int x);

private:
    struct Emote
    {
        int32_t soundId = 0;
        int32_t rowNumber = -1;
    };

    static bool IsChatKeyAllowed();
    void SetLangIndicator();
    void PlaceCaret();
    void SetLine(std::string_view text);
    bool NamesSomebody() const;
    void Address(std::string_view start);
    void BeginAnewBehindLeft();
    void HistoryOlder();
    void HistoryNewer();
    void KeepUnsent();
    void AddToHistory(std::string text);
    bool IsShown(std::string_view sent) const;
    void Recall(std::string_view line);

    bool AwaitsName();
    void Submit();
    size_t ReplacedLength(std::string_view line) const;
    void KeepWhisper(const std::string& start);
    // False when the line has kept no name.
    bool GoBackToKeptWhisper();
    bool AcceptWhisper(std::string_view nameAndMessage);
    // Whoever has erased the channel's sign still speaks in the channel that the button names. False when
    // nothing is left to say, or for a whisper: the player is to see first who gets the words.
    bool AddSign(std::string& text);
    ChatMode ParsePrefix(std::string& text);
    // False, after saying why, while it is too early for another.
    bool IsShoutsTurn() const;
    bool SendEmotion(std::string_view words);
    std::optional<uint8_t> FindEmotion(std::string_view words);

    void FollowTyping();
    void KeepRoomForTags();

    CJ8UIBase* m_modeImage = nullptr;
    CJ8UIBase* m_centreImage = nullptr;
    CJ8UIBase* m_rightImage = nullptr;
    CJ8UIBase* m_whisperButton = nullptr;
    CJ8UIString* m_language = nullptr;
    CJ8UIEdit* m_edit = nullptr;
    bool m_open = false;
    bool m_isInterrupted = false;  // by the loading of a zone

    std::string m_keptWhisper;  // the start of the line, for another word to the same person
    std::string m_left;         // the line as it was last closed, if there were words in it
    std::string m_waiting;      // the words behind the place for a name, with their blank
    ChatLinks m_links;
    size_t m_roomForTags = 0;

    std::deque<std::string> m_history;  // the newest first
    size_t m_historyCursor = 0;
    bool m_holdsUnsent = false;  // one of them has not been sent
    Emote m_lastEmote;
    TimePoint m_lastShoutTime;
};
