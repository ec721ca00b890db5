#pragma once

#include "data/BoxStyle.h"
#include "net/Packet.h"
#include "net/PacketCipher.h"
#include "net/RingBuffer.h"
#include "platform/TcpSocket.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

class ByteWriter;

// The one connection, first to the log-in server and then to a game server.
class CGameSocket
{
public:
    enum class ConnectResult
    {
        UnknownHost = -1,
        Failed = 0,
        Connected = 1,
    };

    // The text of the string table for a server that does not answer.
    static constexpr int32_t kTextCannotConnect = 2;

    CGameSocket();
    CGameSocket(const CGameSocket&) = delete;
    CGameSocket& operator=(const CGameSocket&) = delete;
    ~CGameSocket();

    // The newest socket, while it lives.
    static CGameSocket* Current() { return s_pCurrent; }

    // A failure is shown in the shared message box.
    ConnectResult Connect(std::string_view host, uint16_t port);
    // Forgets everything that was received and not yet handled.
    void Close();
    bool IsConnected() const { return m_open; }
    const std::string& Host() const { return m_host; }
    uint16_t Port() const { return m_port; }
    platform::TcpSocket::Traffic GetTraffic() const { return m_socket.GetTraffic(); }
    // Changes with each Close and differs between sockets, so that the pump sees a handler switch
    // connections.
    uint64_t ConnectionId() const { return m_connectionId; }

    // Once a frame: queues what has arrived, or deals with the end of the connection.
    void Poll();
    // Takes bytes of the stream and queues the frames that are complete.
    void Receive(ByteSpan bytes);
    std::optional<CPacket> TakePacket();

    // False when the request did not go out: no connection, too long, or a peer that no longer reads.
    bool Send(ByteSpan body);
    bool SendBuilder(const ByteWriter& request);

    // Takes the server's key words and turns encryption on.
    void SetKey(uint32_t first, uint32_t second);
    void DisableEncryption() { m_encrypting = false; }
    // The server has been told that we are leaving, so its closing is no error.
    void ExpectClose() { m_closeExpected = true; }

    static void QuitProgram();

    // Runs in every Close, for those who keep packets of the connection to handle later.
    static inline std::function<void()> s_onClose;
    // While set, it gets every request in place of the connection. For tests.
    static inline std::function<void(ByteSpan body)> s_requestSink;

private:
    // False when there is no further frame in this pass.
    bool SplitFrame();
    bool SkipDamage(size_t count);
    void OnPeerClosed();

    static inline CGameSocket* s_pCurrent = nullptr;
    static inline uint64_t s_connections = 0;

    platform::TcpSocket m_socket;
    CRingBuffer m_received;
    std::deque<CPacket> m_packets;
    CPacketCipher m_cipher;
    std::string m_host;
    uint16_t m_port = 0;
    uint64_t m_connectionId = ++s_connections;
    bool m_open = false;
    bool m_encrypting = false;
    bool m_closeExpected = false;
    bool m_inDamage = false;
};

// The answer to a message box that ends the program once the connection is gone.
void QuitOnOkDisconnected(BoxAnswer answer);

// Shows why the connection is over, in a box whose first button ends the program.
void ForceCloseMsg(int32_t messageId);

// Set once the connection has ended or is being ended; no packet is handled after that.
inline bool g_bDisconnected = false;
