/*
 * Wraps asio sockets so that a main loop can poll them. A connection goes from look-up through one
 * or more endpoints to a final status, moved along by State::Advance, which Connect calls with the
 * deadline and PollConnect with the present moment. Once connected, Write queues bytes in the
 * backlog, and Flush hands the system as much as it takes, from Write, Read and the destructor.
 * The handlers run inside Advance, on the caller's thread; only the name look-up has a thread of
 * its own.
 */
#include "platform/TcpSocket.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>

#include <future>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <thread>

namespace platform
{
namespace
{

using Tcp = asio::ip::tcp;
using Endpoints = std::vector<Tcp::endpoint>;

// The network runs on real time, whatever drives the program's clock.
using RealClock = std::chrono::steady_clock;

constexpr int kSystemBufferSize = 64 * 1024;
constexpr size_t kMaxBacklog = 4 * 1024 * 1024;
// What the peer's system has not confirmed by then never arrives. The system itself would try for a quarter
// of an hour.
constexpr unsigned kMostUnconfirmedMilliseconds = 30'000;

Endpoints LookUp(const std::string& host, uint16_t port)
{
    // The context is local because the thread may outlive the socket that asked. An error leaves
    // the list empty, which the caller reports as an unknown host.
    asio::io_context context;
    asio::error_code error;
    Endpoints found;
    for (const auto& entry :
         Tcp::resolver(context).resolve(host, std::to_string(port), Tcp::resolver::numeric_service, error))
        found.push_back(entry.endpoint());
    return found;
}

// A look-up cannot be interrupted, so it gets a thread that nobody has to wait for.
std::future<Endpoints> BeginLookUp(const std::string& host, uint16_t port)
{
    asio::error_code notAnAddress;
    const asio::ip::address address = asio::ip::make_address(host, notAnAddress);
    // An address needs no look-up, and an empty host gives an empty list, so in both cases the
    // result is ready at once and no thread is started.
    if (!notAnAddress || host.empty())
    {
        std::promise<Endpoints> known;
        known.set_value(host.empty() ? Endpoints{} : Endpoints{{address, port}});
        return known.get_future();
    }

    // Host and port are captured by value, since the caller may be gone before the thread ends.
    // Unlike one from std::async, this future does not block when it is destroyed.
    std::packaged_task<Endpoints()> task([host, port] { return LookUp(host, port); });
    std::future<Endpoints> result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

// Only the non-blocking mode is a must; a connection works without the other options.
bool Configure(Tcp::socket& socket)
{
    asio::error_code error;
    socket.set_option(Tcp::no_delay(true), error);
    socket.set_option(Tcp::socket::send_buffer_size(kSystemBufferSize), error);
    socket.set_option(Tcp::socket::receive_buffer_size(kSystemBufferSize), error);
    setsockopt(socket.native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &kMostUnconfirmedMilliseconds,
               sizeof(kMostUnconfirmedMilliseconds));
    // Overwrites the error of the options above, so the result depends on this call alone.
    socket.non_blocking(true, error);
    return !error;
}

}  // namespace

// Lives on the heap, so that the pointer held by the connect handler stays valid when the
// TcpSocket is moved. The context is declared before the socket, which needs it for its whole
// life.
struct TcpSocket::State
{
    ~State();

    void Advance(RealClock::time_point waitUntil);
    void TryNextEndpoint(ConnectResult whenNoneIsLeft);
    bool Flush();

    asio::io_context context;
    Tcp::socket socket{context};
    ConnectResult status = ConnectResult::Pending;
    RealClock::time_point deadline;
    std::future<Endpoints> lookUp;
    Endpoints untried;
    Bytes backlog;
    bool urgent = false;
    uint64_t written = 0;
    uint64_t read = 0;
};

// Closing with unread bytes resets the connection, and the peer could lose what was sent last.
TcpSocket::State::~State()
{
    if (status != ConnectResult::Connected)
        return;

    // Does not wait: what the system refuses now is dropped with the backlog.
    Flush();
    asio::error_code error;
    Bytes unread(socket.available(error));
    socket.read_some(asio::buffer(unread), error);
}

void TcpSocket::State::Advance(RealClock::time_point waitUntil)
{
    if (status != ConnectResult::Pending)
        return;

    // Taking the result makes the future invalid, so this happens once per connection.
    if (lookUp.valid() && lookUp.wait_until(waitUntil) == std::future_status::ready)
    {
        untried = lookUp.get();
        TryNextEndpoint(ConnectResult::UnknownHost);
    }

    // A context that has run out of work stays stopped until it is restarted. The poll is needed
    // besides run_until, which runs nothing when its time has already passed, as it has for
    // PollConnect.
    context.restart();
    context.poll();
    context.run_until(waitUntil);

    // Looked at last, so that a connection completed at the final moment still counts. Advance
    // does nothing once the status is set, so the handler of the closed socket does not run and
    // TimedOut stands.
    if (status == ConnectResult::Pending && RealClock::now() >= deadline)
    {
        status = ConnectResult::TimedOut;
        asio::error_code error;
        socket.close(error);
    }
}

// The argument is the status to report if the list is empty. It starts as UnknownHost, becomes
// NoSocket when a socket cannot be made, and stays Failed once an endpoint has failed: with one
// refused address and one without a socket, in that order, the result is Failed.
void TcpSocket::State::TryNextEndpoint(ConnectResult whenNoneIsLeft)
{
    asio::error_code error;
    // The socket object is used again for the next endpoint, and an open one cannot be opened
    // anew.
    socket.close(error);
    if (untried.empty())
    {
        status = whenNoneIsLeft;
        return;
    }

    const Tcp::endpoint endpoint = untried.front();
    untried.erase(untried.begin());
    socket.open(endpoint.protocol(), error);
    if (error || !Configure(socket))
    {
        TryNextEndpoint(whenNoneIsLeft == ConnectResult::Failed ? ConnectResult::Failed
                                                                : ConnectResult::NoSocket);
        return;
    }

    socket.async_connect(endpoint, [this](const asio::error_code& failure) {
        if (failure)
            TryNextEndpoint(ConnectResult::Failed);
        else
            status = ConnectResult::Connected;
    });
}

bool TcpSocket::State::Flush()
{
    asio::error_code error;
    const int flags = urgent ? Tcp::socket::message_out_of_band : 0;
    while (!backlog.empty() && !error)
    {
        // On an error sent is 0 and nothing is erased. If the system takes 6 of 10 bytes, 4 stay,
        // and the next round either sends them or ends with would_block, which is no failure.
        const size_t sent = socket.send(asio::buffer(backlog), flags, error);
        backlog.erase(backlog.begin(), backlog.begin() + static_cast<ptrdiff_t>(sent));
    }
    return !error || error == asio::error::would_block;
}

// Defined here because the header only declares State, and unique_ptr needs the complete type to
// destroy it.
TcpSocket::TcpSocket() = default;
TcpSocket::TcpSocket(TcpSocket&&) noexcept = default;
TcpSocket& TcpSocket::operator=(TcpSocket&&) noexcept = default;
TcpSocket::~TcpSocket() = default;

ConnectResult TcpSocket::Connect(std::string_view host, uint16_t port, std::chrono::milliseconds timeout)
{
    BeginConnect(host, port, timeout);
    if (!m_state)
        return ConnectResult::NoSocket;

    // Ends at the deadline at the latest, since Advance then replaces Pending with TimedOut.
    while (m_state->status == ConnectResult::Pending)
        m_state->Advance(m_state->deadline);
    return m_state->status;
}

void TcpSocket::BeginConnect(std::string_view host, uint16_t port, std::chrono::milliseconds timeout)
{
    Close();
    try
    {
        m_state = std::make_unique<State>();
        m_state->deadline = RealClock::now() + timeout;
        m_state->lookUp = BeginLookUp(std::string(host), port);
    }
    catch (const std::system_error&)  // out of descriptors or threads
    {
        Close();
    }
    // The first step is taken at once, so a dotted address starts connecting before this returns.
    PollConnect();
}

ConnectResult TcpSocket::PollConnect()
{
    if (!m_state)
        return ConnectResult::Failed;

    m_state->Advance(RealClock::now());
    return m_state->status;
}

bool TcpSocket::IsConnected() const
{
    return m_state && m_state->status == ConnectResult::Connected;
}

void TcpSocket::Close()
{
    m_state.reset();
}

size_t TcpSocket::Read(std::span<uint8_t> buffer)
{
    if (!IsConnected())
        return 0;

    // Lets a caller that only reads still push out what an earlier Write left behind.
    m_state->Flush();
    asio::error_code error;
    const size_t count = m_state->socket.read_some(asio::buffer(buffer.data(), buffer.size()), error);
    m_state->read += count;
    // The end of the stream arrives as an error too, but only after the bytes before it have been
    // read.
    if (error && error != asio::error::would_block)
        Close();
    return count;
}

bool TcpSocket::Write(ByteSpan bytes, bool urgent)
{
    // The limit is checked before the new bytes are added, so one call can carry the backlog
    // beyond it.
    if (!IsConnected() || !m_state->Flush() || m_state->backlog.size() > kMaxBacklog)
        return false;

    m_state->urgent = urgent;
    m_state->backlog.insert(m_state->backlog.end(), bytes.begin(), bytes.end());
    // Counts what was accepted, including bytes still in the backlog.
    m_state->written += bytes.size();
    return m_state->Flush();
}

TcpSocket::Traffic TcpSocket::GetTraffic() const
{
    if (!IsConnected())
        return {};
    asio::error_code error;
    return {m_state->socket.local_endpoint(error).port(), m_state->written, m_state->read};
}

std::optional<std::string> LookUpAddress(std::string_view host)
{
    // The port plays no part in the answer, so 0 will do. IPv6 results are skipped below.
    std::future<Endpoints> lookUp = BeginLookUp(std::string(host), 0);
    if (lookUp.wait_for(TcpSocket::kDefaultTimeout) == std::future_status::ready)
        for (const Tcp::endpoint& endpoint : lookUp.get())
            if (endpoint.address().is_v4())
                return endpoint.address().to_string();
    return std::nullopt;
}

struct TcpListener::State
{
    asio::io_context context;
    Tcp::acceptor acceptor{context};
};

TcpListener::TcpListener() = default;
TcpListener::~TcpListener() = default;

bool TcpListener::Listen(uint16_t port)
{
    m_state = std::make_unique<State>();
    Tcp::acceptor& acceptor = m_state->acceptor;
    asio::error_code error;
    // Each call yields its error, and the chain stops at the first one. Reusing the address allows
    // the port to be bound again while old connections on it are still expiring.
    if (acceptor.open(Tcp::v4(), error) || acceptor.set_option(Tcp::acceptor::reuse_address(true), error) ||
        acceptor.bind({asio::ip::address_v4::loopback(), port}, error) ||
        acceptor.listen(Tcp::acceptor::max_listen_connections, error) || acceptor.non_blocking(true, error))
    {
        Close();
    }
    return m_state != nullptr;
}

uint16_t TcpListener::Port() const
{
    asio::error_code error;
    // Asks the system, so after Listen(0) this is the port that was really given.
    return m_state ? m_state->acceptor.local_endpoint(error).port() : 0;
}

void TcpListener::Close()
{
    m_state.reset();
}

TcpSocket TcpListener::Accept(std::chrono::milliseconds wait)
{
    TcpSocket accepted;
    if (!m_state)
        return accepted;

    if (wait.count() > 0)
    {
        // The handler is empty because only the waiting matters: run_for returns when a connection
        // is there or the time is up. The cancel then ends a wait that is still open.
        m_state->acceptor.async_wait(Tcp::acceptor::wait_read, [](const asio::error_code&) {});
        m_state->context.restart();
        m_state->context.run_for(wait);
        m_state->acceptor.cancel();
    }

    // The new socket gets a context of its own and so does not depend on the listener's life. The
    // accept below does not block; with nobody waiting it fails, and the unconnected socket is
    // returned.
    auto state = std::make_unique<TcpSocket::State>();
    asio::error_code error;
    m_state->acceptor.accept(state->socket, error);
    if (!error && Configure(state->socket))
    {
        state->status = ConnectResult::Connected;
        accepted.m_state = std::move(state);
    }
    return accepted;
}

}  // namespace platform
