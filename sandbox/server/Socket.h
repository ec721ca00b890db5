#pragma once

#include "sandbox/server/Fields.h"

#include <chrono>
#include <optional>
#include <utility>

namespace stand_in
{

// A TCP socket on 127.0.0.1 that never blocks.
class Socket
{
public:
    // On any free port. Throws when the system refuses.
    static Socket Listen();
    // Returns once one of them has something to read or to accept, or the time is over.
    static void WaitForAny(std::span<const Socket* const> sockets, std::chrono::milliseconds limit);

    Socket(Socket&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, kClosed)) {}
    ~Socket() { Close(); }

    bool IsOpen() const { return m_descriptor != kClosed; }
    void Close();
    uint16_t Port() const;
    uint16_t PeerPort() const;

    std::optional<Socket> Accept();
    // Urgent bytes then arrive among the others.
    void TakeUrgentInLine() const;
    // Appends what has arrived and counts it. The socket closes when the peer has.
    size_t Read(Bytes& stream);
    // Takes off the front of the stream what the system accepts.
    void Write(Bytes& stream);

private:
    static constexpr int kClosed = -1;

    explicit Socket(int descriptor) : m_descriptor(descriptor) {}

    int m_descriptor;
};

}  // namespace stand_in
