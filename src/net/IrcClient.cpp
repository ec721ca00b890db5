/*
 * Keeps the connection to the messenger's server and turns requests into its text lines. Request
 * either handles a request itself or has SendFormatted fill in a row of kFormats, and SendLine
 * checks the line and writes it. Poll finishes a pending connect and passes what it reads to
 * Receive, which puts lines together and gives them to ParseLine. RunTimers sends the keep-alive
 * and repeats connecting. Handlers of OnEvent may make requests or close the connection, so state
 * is mostly brought up to date before an event is raised.
 */
#include "net/IrcClient.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "base/CodeSet.h"
#include "base/Log.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"

#include <fmt/format.h>

namespace
{
// Enough for any list that the server sends in one piece.
constexpr size_t kMaxLine = 8191;
constexpr size_t kMaxReplyPrefix = 255;
// A share for one frame, so that a talkative server cannot hold the game up.
constexpr size_t kReadSize = 8 * 1024;

constexpr float kKeepAliveSeconds = 60;
constexpr float kReconnectSeconds = 10;

constexpr std::string_view kLineEnd = "\r\n";

struct LineFormat
{
    IrcRequest request;
    const char* format;
};

// The names in braces must be among those that SendFormatted passes. The format is only checked
// when it is used, and fmt throws for a name it does not know.
constexpr LineFormat kFormats[] = {
    {IrcRequest::KeepAlive, "DUMMYMSG"},
    {IrcRequest::GetAllLists, "GETALLLIST"},
    {IrcRequest::AddFriend, "ADDFRIENDLIST {name},{number}"},
    {IrcRequest::AddFriendWithText, "ADDFRIENDLIST {name},{number},{text}"},
    {IrcRequest::DeleteFriend, "DELFRIENDLIST {name}"},
    {IrcRequest::DeleteAllFriends, "ALLDELETEFRIENDLIST {key}"},
    {IrcRequest::GetFriendsByGroup, "GETFRIENDLISTBYGNAME"},
    {IrcRequest::GetFriends, "GETFRIENDLIST"},
    {IrcRequest::GetFriendRequests, "ISADDFRIENDLIST"},
    {IrcRequest::DeclineFriend, "SETFRIENDTRUST {name} 99"},
    {IrcRequest::AcceptFriend, "SETFRIENDTRUST {name} 20"},
    {IrcRequest::AddGroup, "ADDGROUPLIST {name}"},
    {IrcRequest::DeleteGroup, "DELGROUPLIST {name}"},
    {IrcRequest::GetGroups, "GETGROUPLIST"},
    {IrcRequest::Block, "ADDBLACKLIST {name}"},
    {IrcRequest::Unblock, "DELBLACKLIST {name}"},
    {IrcRequest::GetBlocked, "GETBLACKLIST"},
    {IrcRequest::Ignore, "ADDIGNORELIST {name}"},
    {IrcRequest::StopIgnoring, "DELIGNORELIST {name}"},
    {IrcRequest::GetIgnored, "GETIGNORELIST"},
    {IrcRequest::RenameGroup, "CHGGROUPNAME {name} {text}"},
    {IrcRequest::MoveFriend, "CHGGROUPIDX {name} {number}"},
    {IrcRequest::SetArea, "USERAREA {text}"},
    {IrcRequest::SetData, "USERDATA {text}"},
    {IrcRequest::SetInfo, "USERINFO -all {text}"},
    {IrcRequest::GetAreas, "GETUSERAREA {name}"},
    {IrcRequest::GetData, "GETUSERDATA {name}"},
    {IrcRequest::GetInfo, "GETUSERINFO -all {name}"},
    {IrcRequest::Join, "JOIN #{room}"},
    {IrcRequest::Leave, "PART #{room}"},
    {IrcRequest::Invite, "INVITE {name} #{room}"},
    {IrcRequest::Tell, "PRIVMSG {target} : {text}"},
    {IrcRequest::SaveMessage, "SAVEMSG {name} {target} {text}"},
    {IrcRequest::Reply, "PRIVMSG {target} : {prefix} {text}"},
    {IrcRequest::Say, "PRIVMSG #{room} : {text}"},
    {IrcRequest::SendMemo, "SENDMEMO {name} {target} {text}"},
    {IrcRequest::GetSentMemos, "GETSENDMEMOLIST"},
    {IrcRequest::GetReceivedMemos, "GETRECVMEMOLIST"},
    {IrcRequest::GetSentMemo, "GETSENDMEMO {number} {target}"},
    {IrcRequest::GetReceivedMemo, "GETRECVMEMO {number} {name}"},
    {IrcRequest::DeleteSentMemo, "DELSENDMEMO {number} {target}"},
    {IrcRequest::DeleteReceivedMemo, "DELRECVMEMO {number} {name}"},
    {IrcRequest::MarkMemoRead, "READRECVMEMO {number} {name}"},
};
}  // namespace

MessengerSettings MessengerSettings::Load()
{
    // A key that is absent from the file leaves the default of its member in place; an absent port
    // becomes 0.
    const CIniFile file(kServerSettingsFile);
    const auto read = [&](std::string_view key, std::string& value) {
        value = file.FindString("MESSENGER", key).value_or(value);
    };

    MessengerSettings settings;
    read("ADDRESS", settings.address);
    settings.port = static_cast<uint16_t>(file.FindInt("MESSENGER", "PORT").value_or(0));
    read("DOMAIN", settings.domain);
    read("DELETE_KEY", settings.deleteKey);
    read("END_TOKEN", settings.endToken);
    return settings;
}

// ---- The connection

void CIrcClient::Connect(std::string_view address, int port, bool byId)
{
    // RunTimers passes a view of m_address itself, so the host is copied before the members
    // change.
    const std::string host(address);
    Close();
    m_byId = byId;
    m_address = host;
    m_port = port;
    m_socket.BeginConnect(m_address, static_cast<uint16_t>(port));
    // The first look finds an attempt that fails at once. One that succeeds at once still goes
    // through Connecting, so the event comes from the next Poll and not from within the request.
    const platform::ConnectResult result = m_socket.PollConnect();
    if (result == platform::ConnectResult::Pending || result == platform::ConnectResult::Connected)
    {
        m_state = State::Connecting;
        m_keepAliveAt = GetElapsedTime() + kKeepAliveSeconds;
        return;
    }
    // Close leaves this flag alone. While it is set, ParseLogInResult does not refuse a log-in as
    // already connected, and AnswerPing answers with the address.
    m_attemptFailed = true;
    Close();
    OnEvent(IrcEvent::NotConnecting, {});
}

void CIrcClient::FinishConnecting()
{
    const platform::ConnectResult result = m_socket.PollConnect();
    if (result == platform::ConnectResult::Pending)
        return;
    if (result != platform::ConnectResult::Connected)
    {
        // Closed first, so that a handler of the error finds the client idle and may connect
        // again.
        Close();
        return Raise(IrcError::ConnectFailed);
    }
    m_state = State::Connected;
    // Only a connection that stands stops the reconnect timer. Neither Close nor a failed attempt
    // does, so attempts go on every ten seconds.
    m_reconnectAt.reset();
    OnEvent(m_byId ? IrcEvent::ConnectedById : IrcEvent::Connected, {});
}

void CIrcClient::Close()
{
    m_socket.Close();
    m_state = State::Idle;
    m_keepAliveAt.reset();
    m_line.clear();
    m_lineTooLong = false;
    m_continued.clear();
    // Receive compares this count to notice that a line it has just handled closed the connection.
    ++m_closings;
}

void CIrcClient::Quit()
{
    SendLine("QUIT");
    Close();
    m_attemptFailed = false;
}

void CIrcClient::Poll()
{
    if (m_state == State::Connecting)
        FinishConnecting();
    // A connection that FinishConnecting has just completed is read from in the same call.
    if (m_state != State::Connected)
        return;

    std::array<uint8_t, kReadSize> bytes;
    const size_t count = m_socket.Read(bytes);
    // No bytes alone mean only that nothing has arrived; the connection is over when the socket
    // says so too.
    if (count == 0 && !m_socket.IsConnected())
    {
        Close();
        return OnEvent(IrcEvent::ConnectionClosed, {});
    }
    Receive(AsText(std::span(bytes).first(count)));
}

void CIrcClient::RunTimers()
{
    const TimePoint now = GetElapsedTime();
    if (m_keepAliveAt && now >= *m_keepAliveAt)
    {
        m_keepAliveAt = now + kKeepAliveSeconds;
        Request(IrcRequest::KeepAlive);
    }
    if (m_reconnectAt && now >= *m_reconnectAt)
    {
        // Set again before the attempt, since Connect may raise an event. An attempt still pending
        // when the time comes is closed and replaced by a new one.
        m_reconnectAt = now + kReconnectSeconds;
        Request(IrcRequest::Connect, {.name = m_address, .number = m_port});
    }
}

void CIrcClient::Receive(std::string_view bytes)
{
    const int closings = m_closings;
    // Once a handler has closed the connection, the remaining bytes belong to the old one and are
    // dropped.
    while (!bytes.empty() && m_closings == closings)
    {
        // Up to and including the next '\n', or everything without one. For "AB\r\nC" that is
        // min(3, 4) + 1 = 4 bytes, and "C" waits for the next turn.
        const size_t piece = std::min(bytes.find('\n'), bytes.size() - 1) + 1;
        m_line.append(bytes.substr(0, piece));
        bytes.remove_prefix(piece);

        // Asked of the gathered line and not of the piece, since '\r' and '\n' may arrive in
        // different calls. A lone '\n' does not end a line.
        if (!m_line.ends_with(kLineEnd))
        {
            if (m_line.size() <= kMaxLine)
                continue;
            m_lineTooLong = true;
            // An endless line thus takes no memory while its end is awaited. m_lineTooLong then
            // has the remainder thrown away along with that end.
            m_line.erase(0, m_line.size() - 1);  // it may be the first byte of the line's end
            continue;
        }
        // m_line is emptied before the line is parsed, and the line lives here, so views of it
        // stay valid even if a handler calls Close.
        std::string line = std::exchange(m_line, {});
        if (std::exchange(m_lineTooLong, false) || line.size() > kMaxLine)
            continue;
        line.resize(line.size() - kLineEnd.size());
        std::erase(line, '\0');
        ParseLine(line);
    }
}

// ---- Requests

void CIrcClient::Request(IrcRequest request, const IrcArgs& args)
{
    const bool needsConnection = !IsOneOf(request, IrcRequest::Connect, IrcRequest::ConnectById,
                                          IrcRequest::Quit, IrcRequest::EndOtherClient);
    // The error does not end the request, which goes on below. Before the first log-in m_ownId is
    // empty and nothing is raised here.
    if (needsConnection && m_state == State::Idle && !m_ownId.empty())
        Raise(IrcError::NotConnected);

    switch (request)
    {
    case IrcRequest::Connect: return Connect(args.name, args.number, false);
    case IrcRequest::ConnectById: return Connect(args.name, args.number, true);
    case IrcRequest::ReconnectLater:
        // Asking again while the timer runs does not put the attempt off.
        if (!m_reconnectAt)
            m_reconnectAt = GetElapsedTime() + kReconnectSeconds;
        return;
    case IrcRequest::LogIn: return LogIn(args.name, false);
    case IrcRequest::LogInById: return LogIn(args.name, true);
    case IrcRequest::Quit: return Quit();
    case IrcRequest::EndOtherClient:
    {
        // Only the part of the ID before the mark is sent: "BobPID:[7]" gives "USERKILL Bob".
        const size_t id = m_ownId.find("PID:[");
        SendLine("USERKILL " + (id == std::string::npos ? "" : m_ownId.substr(0, id)));
        return;
    }
    case IrcRequest::SetReplyPrefix:
        m_replyPrefix = cp949::Cut(args.text, kMaxReplyPrefix);
        return OnEvent(IrcEvent::ReplyPrefixSet, {.text = m_replyPrefix});
    case IrcRequest::Tell:
    // Kept so that OnNoSuchUser can hand the text back if the server does not know the target. A
    // later message replaces it.
    case IrcRequest::Reply: m_undelivered = {std::string(args.target), std::string(args.text)}; break;
    default: break;
    }
    SendFormatted(request, args);
}

// By ID, the ID and the password go ahead of the name. The name is remembered first, as replies
// are compared with it: OnJoin and ParseControlMessage look for it.
void CIrcClient::LogIn(std::string_view id, bool byId)
{
    m_ownId = id;
    if (byId)
    {
        m_byId = true;
        SendLine("ID " + m_ownId);
        SendLine("PASS " + m_settings.domain);
    }
    SendLine("NICK " + m_ownId);
    SendLine(fmt::format("USER {0} * * {0}", m_ownId));
}

void CIrcClient::SendFormatted(IrcRequest request, const IrcArgs& args)
{
    const auto* row = std::ranges::find(kFormats, request, &LineFormat::request);
    // A request without a row sends nothing and raises no error.
    if (row == std::end(kFormats))
        return;
    // The text is not checked here, since it may hold blanks; SendLine refuses line breaks in it.
    for (const std::string_view name : {args.name, args.target, args.room})
        if (name.find(' ') != std::string_view::npos)
            return WriteLog("CIrcClient - a request is dropped, as the name '{}' has a blank in it", name);
    // Each row takes just the arguments it names: name "Bob" and number 3 make "ADDFRIENDLIST
    // Bob,3". Braces within an argument are not read as placeholders.
    SendLine(fmt::format(fmt::runtime(row->format), fmt::arg("name", args.name),
                         fmt::arg("target", args.target), fmt::arg("room", args.room),
                         fmt::arg("text", args.text), fmt::arg("number", args.number),
                         fmt::arg("key", m_settings.deleteKey), fmt::arg("prefix", m_replyPrefix)));
}

bool CIrcClient::SendLine(std::string_view line)
{
    // The length is given because the view would otherwise end before the '\0'.
    constexpr std::string_view kNotInALine("\r\n\0", 3);
    // The limit includes the line's end, which leaves 8189 bytes for the line itself.
    if (line.size() + kLineEnd.size() > kMaxLine || line.find_first_of(kNotInALine) != std::string_view::npos)
    {
        WriteLog("CIrcClient - a request is too long, or has a line break in it");
        return false;
    }
    // Comes after the checks, so the sink gets just the lines that would be written.
    if (s_lineSink)
    {
        s_lineSink(line);
        return true;
    }
    return Write(std::string(line) + std::string(kLineEnd));
}

// The server is used to out-of-band bytes.
bool CIrcClient::Write(const std::string& bytes)
{
    const bool sent = m_socket.Write(AsBytes(bytes), true);
    if (!sent)
        Raise(IrcError::SendFailed);
    return sent;
}
