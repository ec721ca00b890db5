/*
 * Plays the whole server side in single passes: one Poll accepts connections, reads and answers
 * requests, runs due timers, writes the replies and drops what has ended. Serve turns frames into
 * requests, and Dispatch hands each to a test's script or else the built-in handler. Session::Send
 * only queues, so the flush follows both answers and timers. Timers hold plain session pointers,
 * which stay valid because a std::list never moves its elements.
 */
#include "sandbox/server/Server.h"

#include "sandbox/server/Handlers.h"

#include <fmt/format.h>

namespace stand_in
{

void Server::Poll(double now)
{
    m_now = now;
    Accept();
    for (Session& session : m_sessions)
        Serve(session);
    RunTimers();
    for (Session& session : m_sessions)
        session.Flush();
    DropEndedSessions();
    messenger.Poll();
}

void Server::Wait(std::chrono::milliseconds limit) const
{
    std::vector<const Socket*> sockets;
    for (const Socket& listener : m_listeners)
        sockets.push_back(&listener);
    for (const Session& session : m_sessions)
        sockets.push_back(&session.GetSocket());
    messenger.AddSocketsTo(sockets);
    Socket::WaitForAny(sockets, limit);
}

Character& Server::CharacterOf(const Session& session)
{
    if (Character* character = account.Find(session.characterId))
        return *character;
    throw Fault("it comes before a character was chosen");
}

void Server::After(double seconds, Session& session, std::function<void()> action)
{
    m_timers.emplace(m_now + seconds, Timer{&session, std::move(action)});
}

void Server::Note(std::string_view text) const
{
    if (onNote)
        onNote(text);
}

Session& Server::Current()
{
    if (m_sessions.empty())
        throw std::logic_error("no client is connected to the stand-in");
    return m_sessions.back();
}

void Server::Ignore(uint8_t command)
{
    // Serve has already recorded the request; taking the rest keeps Dispatch from faulting unread
    // bytes.
    Script(command, [](Server&, Session&, Fields& in) { in.TakeRest(); });
}

void Server::Accept()
{
    for (size_t i = 0; i < m_listeners.size(); ++i)
    {
        // The listener's index becomes the Role, so both must keep the same order: index 2 is
        // SecondGame.
        while (std::optional<Socket> socket = m_listeners[i].Accept())
        {
            const Session& session = m_sessions.emplace_back(std::move(*socket), static_cast<Role>(i));
            m_lastPeerPort = session.PeerPort();
            if (session.GetRole() != Role::Login)
                Note("a client has come to a game server");
        }
    }
}

void Server::Serve(Session& session)
{
    session.Receive();
    try
    {
        // A handler's Fault is caught in Dispatch and costs one request; one from TakeRequest ends
        // the connection.
        while (const std::optional<Request> request = session.TakeRequest())
        {
            m_requests.push_back(*request);
            if (onRequest)
                onRequest(request->body);
            Dispatch(session, request->body);
        }
    }
    catch (const Fault& fault)
    {
        // Nothing that follows a damaged frame can be trusted.
        m_faults.emplace_back(fault.what());
        session.HangUp();
    }
}

void Server::Dispatch(Session& session, ByteSpan body)
{
    Fields in(body);
    try
    {
        const uint8_t command = in.U8();
        const Handler handler =
            m_scripted[command] ? m_scripted[command] : FindHandler(session.GetRole(), command);
        if (!handler)
            throw Fault("no script knows it");

        handler(*this, session, in);
        if (in.Left() > 0)
            throw Fault(fmt::format("{} bytes are left over", in.Left()));
    }
    catch (const Fault& fault)
    {
        m_faults.push_back(fmt::format("{}: {}", in.Name(), fault.what()));
    }
}

void Server::RunTimers()
{
    // Extracted before it runs, so an action may add timers; one added with no delay still runs in
    // this loop.
    while (!m_timers.empty() && m_timers.begin()->first <= m_now)
        m_timers.extract(m_timers.begin()).mapped().action();
}

void Server::DropEndedSessions()
{
    // Timers go first: the test follows their session pointers, which would dangle once the
    // sessions were removed.
    std::erase_if(m_timers, [](const auto& timer) { return !timer.second.session->IsOpen(); });
    m_sessions.remove_if([](const Session& session) { return !session.IsOpen(); });
}

}  // namespace stand_in
