#pragma once

#include "base/TimePoint.h"
#include "net/IrcVocabulary.h"
#include "platform/TcpSocket.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

struct IrcLine;

// What the messenger shares with its server. From the section MESSENGER of "Server.ini".
struct MessengerSettings
{
    static MessengerSettings Load();

    std::string address;  // empty for no messenger
    uint16_t port = 0;
    std::string domain;  // the password of a log-in by ID
    std::string deleteKey = "Td4MwQp9Ln2GzXs6Hc8RbKv3";
    std::string endToken = "Kq7TzWm3Hs9PdLx2Vb5NcRf8";
};

// The connection to the messenger's server, which speaks in lines. Whoever derives from it learns from
// OnEvent what the server has said, and may make requests from there.
class CIrcClient
{
public:
    CIrcClient() = default;
    CIrcClient(const CIrcClient&) = delete;
    CIrcClient& operator=(const CIrcClient&) = delete;
    virtual ~CIrcClient() = default;

    // An argument with a line break is refused, since a further command would follow it; and so is a name
    // with a blank, which would add a word to the command.
    void Request(IrcRequest request, const IrcArgs& args = {});
    void Close();
    bool IsConnecting() const { return m_state == State::Connecting; }
    bool IsConnected() const { return m_state == State::Connected; }

    // Once a frame: goes on with connecting, and takes a share of what has arrived.
    void Poll();
    // Keeps the connection alive, and reconnects when that has been asked for.
    void RunTimers();
    // Takes bytes of the stream and acts on the lines that are complete. Endless ones are dropped.
    void Receive(std::string_view bytes);

    // While set, it gets every line, without its end, in place of the connection. For tests.
    static inline std::function<void(std::string_view line)> s_lineSink;

protected:
    virtual void OnEvent(IrcEvent, const IrcNews&) {}
    const MessengerSettings& ReadSettings() { return m_settings = MessengerSettings::Load(); }

private:
    enum class State
    {
        Idle,
        Connecting,
        Connected,
    };

    struct PrivateMessage
    {
        std::string target;
        std::string text;
    };

    void Connect(std::string_view address, int port, bool byId);
    void FinishConnecting();
    void Quit();
    void LogIn(std::string_view id, bool byId);
    bool SendLine(std::string_view line);
    bool Write(const std::string& bytes);
    void SendFormatted(IrcRequest request, const IrcArgs& args);
    void Raise(IrcError error) { OnEvent(IrcEvent::Error, {.error = error}); }

    // ---- What the server says (IrcReplies.cpp)

    void ParseLine(std::string_view text);
    void ParseServerLine(const IrcLine& line);
    bool ParseLogInResult(std::string_view text);
    void RefuseLogIn(IrcError error);
    void AnswerPing(std::string_view text);
    void ParseStatus(std::string_view text);
    void ParseSuccess(std::string_view text);
    void ParseContinue(std::string_view text);
    void ParseError(std::string_view text);
    void ParseNumeric(const IrcLine& line);
    void OnNoSuchUser();
    void OnJoin(const IrcLine& line);
    void ParseMessage(const IrcLine& line);
    bool ParseControlMessage(const IrcLine& line, std::string_view text);
    void EndForOtherClient(std::string_view sender);

    MessengerSettings m_settings;
    platform::TcpSocket m_socket;
    State m_state = State::Idle;
    bool m_byId = false;
    bool m_attemptFailed = false;  // until the next Quit
    std::string m_address;
    int m_port = 0;
    std::string m_ownId;
    std::string m_replyPrefix;

    std::string m_line;  // what has arrived of the next line
    bool m_lineTooLong = false;
    int m_closings = 0;

    std::optional<PrivateMessage> m_undelivered;  // the last, until the server has refused it
    std::map<IrcEvent, std::string> m_continued;  // lists whose end has not come yet

    std::optional<TimePoint> m_keepAliveAt;
    std::optional<TimePoint> m_reconnectAt;
};
