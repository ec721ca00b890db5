/*
 * Buffers one connection in both directions. Receive collects raw bytes, TakeRequest cuts one
 * frame off them and decrypts it if needed, and Send queues frames that reach the socket only in
 * Flush.
 */
#include "sandbox/server/Session.h"

namespace stand_in
{

Session::Session(Socket socket, Role role)
    : m_socket(std::move(socket)), m_role(role), m_peerPort(m_socket.PeerPort())
{}

void Session::Send(ByteSpan body)
{
    const Body frame = Frame(body);
    for (int times = stutters ? 2 : 1; times > 0; --times)
        SendRaw(frame);
}

void Session::SendRaw(ByteSpan bytes)
{
    // Nothing joins the queue after HangUp, so Flush can empty it and then close.
    if (m_hangingUp || !IsOpen())
        return;
    m_outgoing.insert(m_outgoing.end(), bytes.begin(), bytes.end());
    m_bytesSent += bytes.size();
}

void Session::SetKey(KeyWords key)
{
    m_key = key;
    m_secrecy = Secrecy::Offered;
}

std::optional<Request> Session::TakeRequest()
{
    const std::optional<Bytes> contents = TakeFrame(m_incoming);
    if (!contents)
        return std::nullopt;

    if (!IsEncrypted(*contents))
    {
        if (m_secrecy == Secrecy::Required)
            throw Fault("a plain frame follows encrypted ones");
        return Request{m_role, false, *contents};
    }

    if (!m_key)
        throw Fault("a frame is encrypted before any key was given");
    // Plain requests may still be under way when a key is offered; the first encrypted one ends
    // that. After AllowPlain, encrypted frames leave the state Optional.
    if (m_secrecy == Secrecy::Offered)
        m_secrecy = Secrecy::Required;
    return Request{m_role, true, Decrypt(*contents, *m_key)};
}

void Session::Flush()
{
    m_socket.Write(m_outgoing);
    if (m_hangingUp && m_outgoing.empty())
        m_socket.Close();
}

}  // namespace stand_in
