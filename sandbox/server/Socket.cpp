/*
 * Wraps a non-blocking loopback TCP descriptor for a loop without threads, where WaitForAny is the
 * one place meant to wait. Each Socket owns its descriptor: a move leaves -1 behind, and the
 * destructor closes what is left. Listen throws on failure, Accept returns nothing, Read closes
 * the socket, and Write keeps the unsent bytes.
 */
#include "sandbox/server/Socket.h"

#include <array>
#include <system_error>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace stand_in
{
namespace
{

constexpr int kFlags = SOCK_NONBLOCK | SOCK_CLOEXEC;

uint16_t PortOf(int descriptor, int (*ask)(int, sockaddr*, socklen_t*))
{
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    // When the call fails, the zeroed address stays and the port comes out as 0.
    ask(descriptor, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

}  // namespace

Socket Socket::Listen()
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // The port stays 0, which lets the system pick a free one; Port asks for it afterwards.
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);

    Socket listener(socket(AF_INET, SOCK_STREAM | kFlags, 0));
    // Covers a failed socket() too, since bind then fails on -1.
    if (bind(listener.m_descriptor, reinterpret_cast<sockaddr*>(&address), sizeof(address)) != 0 ||
        listen(listener.m_descriptor, SOMAXCONN) != 0)
        throw std::system_error(errno, std::generic_category(), "cannot listen on 127.0.0.1");
    return listener;
}

void Socket::WaitForAny(std::span<const Socket* const> sockets, std::chrono::milliseconds limit)
{
    std::vector<pollfd> watched;
    // A closed socket contributes -1, which poll skips, so a stopped listener may stay in the
    // list.
    for (const Socket* socket : sockets)
        watched.push_back({socket->m_descriptor, POLLIN, 0});
    poll(watched.data(), watched.size(), static_cast<int>(limit.count()));
}

void Socket::Close()
{
    // The member is reset as it is closed, so a second Close cannot hit a descriptor number that
    // has been reused.
    if (IsOpen())
        close(std::exchange(m_descriptor, kClosed));
}

uint16_t Socket::Port() const
{
    return PortOf(m_descriptor, getsockname);
}

uint16_t Socket::PeerPort() const
{
    return PortOf(m_descriptor, getpeername);
}

std::optional<Socket> Socket::Accept()
{
    Socket accepted(accept4(m_descriptor, nullptr, nullptr, kFlags));
    if (!accepted.IsOpen())
        return std::nullopt;

    const int on = 1;
    setsockopt(accepted.m_descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    return accepted;
}

void Socket::TakeUrgentInLine() const
{
    const int on = 1;
    setsockopt(m_descriptor, SOL_SOCKET, SO_OOBINLINE, &on, sizeof(on));
}

size_t Socket::Read(Bytes& stream)
{
    const size_t before = stream.size();
    std::array<uint8_t, 4096> buffer;
    while (IsOpen())
    {
        // Reads until nothing is left: 5000 waiting bytes may come as 4096 and 904, then EAGAIN
        // ends the loop. A count of 0 means that the peer has closed; what was read before stays
        // in the stream.
        const ssize_t count = recv(m_descriptor, buffer.data(), buffer.size(), 0);
        if (count > 0)
            stream.insert(stream.end(), buffer.begin(), buffer.begin() + count);
        else if (count < 0 && (errno == EAGAIN || errno == EINTR))
            break;
        else
            Close();
    }
    return stream.size() - before;
}

void Socket::Write(Bytes& stream)
{
    if (stream.empty())
        return;

    // A broken connection is left for Read to find, after the requests that are still waiting.
    const ssize_t count = send(m_descriptor, stream.data(), stream.size(), MSG_NOSIGNAL);
    // A partial send keeps the rest in order: if 60 of 100 bytes are taken, 40 wait for the next
    // call.
    if (count > 0)
        stream.erase(stream.begin(), stream.begin() + count);
}

}  // namespace stand_in
