#pragma once

#include "base/TimePoint.h"
#include "data/MessageArg.h"
#include "data/MessageSink.h"

#include <set>
#include <unordered_map>
#include <utility>

constexpr Color kMessageRed = 0xFFFF0000;
constexpr Color kMessageOwnColour = 0;

// The "message" with which the server says that all went well. It is never shown.
constexpr int32_t kMessageSuccess = 10;
// In a reply 0 says so, too.
constexpr bool IsSuccess(uint16_t result)
{
    return result == kMessageSuccess || result == 0;
}

// Shows messages by id, each where its row of the message table says.
class CMsgMgr
{
public:
    CMsgMgr();
    CMsgMgr(const CMsgMgr&) = delete;
    CMsgMgr& operator=(const CMsgMgr&) = delete;
    ~CMsgMgr();

    // The sink must outlive its use; without one, messages go nowhere.
    void SetSink(MessageSink* sink) { m_sink = sink; }

    // False when the message is withheld: kMessageSuccess, one that does not concern the player's
    // class, or a repeat under SetDelay. An unknown id is shown as an error code. A style other than
    // Ok makes any message a box.
    bool ShowMessage(int32_t id, const MessageArg& arg = {}, Color colour = kMessageOwnColour,
                     BoxStyle style = BoxStyle::Ok, AnswerCallback onAnswer = {});

    // ShowMessage in red, for why something was refused or went wrong. A row's own colour comes before that.
    void ShowWarning(int32_t id, const MessageArg& arg = {});
    // While on, a warning that has been shown so before is withheld: whoever plays by itself asks again and
    // again. Gives what it was.
    bool WarnOnce(bool on) { return std::exchange(m_warnsOnce, on); }
    void ForgetWarnings() { m_warned.clear(); }

    // ShowMessage with the caller's text in place of the row's.
    bool ShowMessageText(int32_t id, const std::string& text, const MessageArg& arg = {},
                         Color colour = kMessageOwnColour, BoxStyle style = BoxStyle::Ok,
                         AnswerCallback onAnswer = {});

    // Shows a text that has no row.
    void ShowString(DisplayKind kind, const std::string& text, BoxStyle style = BoxStyle::Ok,
                    AnswerCallback onAnswer = {});

    // What a request says, for the eyes of a game master.
    void Trace(const std::string& text);

    // Until `until`, the message is shown once only.
    void SetDelay(int32_t id, TimePoint until);

    // Takes down a box of BoxStyle::Waiting.
    void HideWaitingWindow();

    // Sounds of the sound table. A null position plays without one.
    void PlaySound(int32_t soundId, const Vector3* position = nullptr);
    void PlayClickSound(const Vector3* position = nullptr);

    // Empty for a code that names no class or group of classes.
    static const std::string& GetClassName(int code);

private:
    struct Delay
    {
        TimePoint until;
        bool shown = false;
    };

    bool IsWithheld(int32_t id);
    void Display(DisplayKind kind, const std::string& text, Color colour, BoxStyle style,
                 AnswerCallback onAnswer);

    MessageSink* m_sink = nullptr;
    std::unordered_map<int32_t, Delay> m_delays;
    bool m_warnsOnce = false;
    std::set<std::string> m_warned;  // what has been said while it warns once
};

extern CMsgMgr* g_pMsgMgr;
