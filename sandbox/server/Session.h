#pragma once

#include "sandbox/server/Frames.h"
#include "sandbox/server/Scene.h"
#include "sandbox/server/Socket.h"

namespace stand_in
{

// Which of the stand-in's three ports a connection came in on.
enum class Role
{
    Login,
    Game,
    SecondGame,  // where a move to another server leads
};

struct Request
{
    Role role;
    bool encrypted;
    Bytes body;
};

// One connection of a client.
class Session
{
public:
    Session(Socket socket, Role role);

    Role GetRole() const { return m_role; }
    bool IsOpen() const { return m_socket.IsOpen(); }

    // These go out, in order, with the server's next Poll.
    void Send(ByteSpan body);
    void SendRaw(ByteSpan bytes);
    void HangUp() { m_hangingUp = true; }
    // For a test: says everything twice.
    bool stutters = false;

    // For the words that are being sent to the client. Once it has used them, a plain request is a Fault
    // until AllowPlain.
    void SetKey(KeyWords key);
    void AllowPlain() { m_secrecy = Secrecy::Optional; }

    // What the scripts know of the client.
    bool greeted = false;
    std::string account;
    int32_t characterId = 0;  // 0 until one has been chosen
    Scene scene;
    int sceneNumber = 0;  // changes when a scene ends

    // For the server, and for a test that waits until nothing is on its way.
    void Receive() { m_bytesReceived += m_socket.Read(m_incoming); }
    std::optional<Request> TakeRequest();
    void Flush();
    const Socket& GetSocket() const { return m_socket; }
    uint16_t PeerPort() const { return m_peerPort; }
    uint64_t BytesReceived() const { return m_bytesReceived; }
    uint64_t BytesSent() const { return m_bytesSent; }

private:
    enum class Secrecy
    {
        Optional,
        Offered,
        Required,
    };

    Socket m_socket;
    Role m_role;
    uint16_t m_peerPort;
    Bytes m_incoming;
    Bytes m_outgoing;
    uint64_t m_bytesReceived = 0;
    uint64_t m_bytesSent = 0;
    std::optional<KeyWords> m_key;
    Secrecy m_secrecy = Secrecy::Optional;
    bool m_hangingUp = false;
};

}  // namespace stand_in
