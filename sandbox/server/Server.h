#pragma once

#include "sandbox/server/Account.h"
#include "sandbox/server/MessengerPeer.h"
#include "sandbox/server/Session.h"

#include <array>
#include <functional>
#include <list>
#include <map>

namespace stand_in
{

class Server;

// Reads a request behind its command byte, to the last byte, and answers it.
using Handler = std::function<void(Server& server, Session& session, Fields& in)>;

// Plays the log-in server, two game servers and the messenger's, each on a free port of 127.0.0.1. It has no
// thread and no clock: everything happens in Poll.
class Server
{
public:
    static constexpr std::string_view kAddress = "127.0.0.1";

    uint16_t Port(Role role) const { return m_ports[static_cast<size_t>(role)]; }
    // From now on, connections to this port are refused.
    void StopListening(Role role) { m_listeners[static_cast<size_t>(role)].Close(); }

    // Accepts, reads, answers, runs what is due and writes. `now` is in seconds.
    void Poll(double now);
    // Returns once a Poll has something to read, or the time is over.
    void Wait(std::chrono::milliseconds limit) const;

    // ---- For scripts

    Account account = Account::Sample();
    MessengerPeer messenger;
    // The character that the session has chosen. A Fault when it has none.
    Character& CharacterOf(const Session& session);

    double Now() const { return m_now; }
    // Runs `action` in that many seconds, unless the session has ended by then.
    void After(double seconds, Session& session, std::function<void()> action);
    // Tells whoever watches the stand-in what has happened.
    void Note(std::string_view text) const;
    std::function<void(std::string_view)> onNote;

    // ---- For tests

    // The open connections, oldest first.
    std::list<Session>& Sessions() { return m_sessions; }
    // The newest of them. Throws when there is none.
    Session& Current();
    void Send(ByteSpan body) { Current().Send(body); }
    // Of the connection that was accepted last, even if it has ended since.
    uint16_t LastPeerPort() const { return m_lastPeerPort; }

    // Answers a command in place of the script; an empty handler gives it back.
    void Script(uint8_t command, Handler handler) { m_scripted[command] = std::move(handler); }
    // Only records the command's requests.
    void Ignore(uint8_t command);

    // Sees every request before it is answered.
    std::function<void(ByteSpan body)> onRequest;
    // Every request since the last call, in order.
    std::vector<Request> TakeRequests() { return std::exchange(m_requests, {}); }
    // The same for what the client did wrong.
    std::vector<std::string> TakeFaults() { return std::exchange(m_faults, {}); }

private:
    struct Timer
    {
        const Session* session;
        std::function<void()> action;
    };

    void Accept();
    void Serve(Session& session);
    void Dispatch(Session& session, ByteSpan body);
    void RunTimers();
    void DropEndedSessions();

    std::array<Socket, 3> m_listeners{Socket::Listen(), Socket::Listen(), Socket::Listen()};
    std::array<uint16_t, 3> m_ports{m_listeners[0].Port(), m_listeners[1].Port(), m_listeners[2].Port()};
    std::list<Session> m_sessions;
    uint16_t m_lastPeerPort = 0;
    std::multimap<double, Timer> m_timers;
    std::map<uint8_t, Handler> m_scripted;
    std::vector<Request> m_requests;
    std::vector<std::string> m_faults;
    double m_now = 0;
};

}  // namespace stand_in
