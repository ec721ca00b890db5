#pragma once

#include "base/Bytes.h"

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace platform
{

enum class ConnectResult
{
    Connected,
    Pending,
    UnknownHost,
    NoSocket,  // the system would not make one
    Failed,    // refused, unreachable, or no attempt was begun
    TimedOut,
};

// A TCP connection that is polled from the main loop. Only Connect ever waits.
class TcpSocket
{
public:
    static constexpr std::chrono::milliseconds kDefaultTimeout{5000};

    TcpSocket();
    TcpSocket(TcpSocket&&) noexcept;
    TcpSocket& operator=(TcpSocket&&) noexcept;
    ~TcpSocket();

    // Closes any earlier connection. The host is a dotted address or a name; the time-out covers the look-up.
    ConnectResult Connect(std::string_view host, uint16_t port,
                          std::chrono::milliseconds timeout = kDefaultTimeout);
    // The same without waiting: call PollConnect until it is no longer Pending.
    void BeginConnect(std::string_view host, uint16_t port,
                      std::chrono::milliseconds timeout = kDefaultTimeout);
    ConnectResult PollConnect();

    // Turns false when Read finds that the connection has ended, which is after it has handed over
    // everything that the peer sent.
    bool IsConnected() const;
    void Close();

    // The number of bytes read; 0 when none are waiting or the connection has ended.
    size_t Read(std::span<uint8_t> buffer);
    // Sends all of the bytes or none: what the system cannot take yet is kept, in order, and goes out with
    // later calls of Read and Write. False when not connected or when the peer has long stopped reading.
    // Urgent bytes go out with the out-of-band flag, which some servers expect.
    bool Write(ByteSpan bytes, bool urgent = false);

    // Of the present connection; all zero without one.
    struct Traffic
    {
        uint16_t localPort = 0;
        uint64_t written = 0;
        uint64_t read = 0;
    };
    Traffic GetTraffic() const;

private:
    friend class TcpListener;
    struct State;

    std::unique_ptr<State> m_state;
};

// The first dotted address of a host; nothing when the name is unknown or the look-up times out.
std::optional<std::string> LookUpAddress(std::string_view host);

// Accepts connections from this machine only, for tests.
class TcpListener
{
public:
    TcpListener();
    ~TcpListener();

    // Port 0 takes any free one.
    bool Listen(uint16_t port = 0);
    uint16_t Port() const;
    void Close();

    // A socket that is not connected when nobody came in that time.
    TcpSocket Accept(std::chrono::milliseconds wait = {});

private:
    struct State;

    std::unique_ptr<State> m_state;
};

}  // namespace platform
