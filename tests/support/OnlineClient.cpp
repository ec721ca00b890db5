/*
 * Runs the game client against a server that lives in the same test, and keeps the two in step by
 * counting bytes. Exchange is hooked in before each frame and compares the traffic of the client's
 * socket with that of the server session whose peer port equals the socket's local port. Start,
 * LogIn, ChooseServer and EnterWorld build on the screen that the one before has reached, so they
 * are called in that order.
 */
#include "tests/support/OnlineClient.h"

#include "net/GameSocket.h"
#include "procedures/GameProcCharacterSelect.h"
#include "sandbox/server/Handlers.h"
#include "sandbox/server/SampleAccount.h"
#include "settings/Account.h"
#include "tests/support/Hex.h"
#include "tests/support/JourneyRecord.h"
#include "world/CurrentZone.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using stand_in::Role;

namespace
{

// Of real time. Only a broken test ever waits this long.
constexpr auto kPatience = 30s;

// Without a socket all the counts are zero, and a local port of 0 stands for "no connection"
// below.
platform::TcpSocket::Traffic ClientTraffic()
{
    return CGameProc::s_pSocket ? CGameProc::s_pSocket->GetTraffic() : platform::TcpSocket::Traffic{};
}

}  // namespace

OnlineClient::OnlineClient(Screen screen) : TestClient(screen)
{
    beforeFrame = [this] { Exchange(); };
    server.onRequest = journey_record::AddRequest;
}

OnlineClient::~OnlineClient()
{
    // The requests of the last frame are checked too.
    Stop();
    // Has to happen here and not in the base destructor, which runs when the server member is
    // already destroyed.
    Exchange();
}

bool OnlineClient::Start()
{
    return Start({"XPROCESS", std::string(server.kAddress), std::to_string(server.Port(Role::Login))});
}

bool OnlineClient::LogIn()
{
    Type(stand_in::sample::kAccount);
    Press(Key::Tab);
    Type(stand_in::sample::kPassword);
    Press(Key::Enter);
    return RunUntil([] { return Find("Button_Connect") != nullptr; });
}

bool OnlineClient::ChooseServer()
{
    Click("Button_Connect");
    return RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; });
}

bool OnlineClient::EnterWorld()
{
    // The list has not been asked for yet, unless the test has run on since ChooseServer.
    if (server.account.faction == faction::kNone)
        server.account.faction = faction::kJustice;
    if (!RunUntil([] { return Find("Text_name") != nullptr; }))
        return false;
    Press(Key::Enter);
    return RunUntil([] { return g_bInMainGame; });
}

void OnlineClient::Receive(std::string_view hex)
{
    // Earlier requests are answered first, so this body follows those answers. Frames then runs
    // Exchange again, which waits for the body before the frame is stepped.
    Exchange();
    server.Send(Hex(hex));
    Frames();
}

std::vector<std::string> OnlineClient::TakeRequests()
{
    Exchange();
    std::vector<std::string> bodies;
    for (const stand_in::Request& request : server.TakeRequests())
        if (request.body != Bytes{stand_in::kKeepAlive})
            bodies.push_back(ToHex(request.body));
    return bodies;
}

void OnlineClient::Exchange()
{
    // The server goes first, because its answers add to the bytes that the client then has to
    // read.
    WaitUntil(&OnlineClient::IsServerUpToDate);
    WaitUntil(&OnlineClient::IsClientUpToDate);
    for (const std::string& fault : server.TakeFaults())
        ADD_FAILURE() << "The stand-in server found a fault: " << fault;
}

void OnlineClient::WaitUntil(bool (OnlineClient::*done)())
{
    // The deadline is in real time, since the driven clock is advanced by Frames and stands still
    // in this loop.
    const auto deadline = std::chrono::steady_clock::now() + kPatience;
    for (server.Poll(GetElapsedTime().Seconds()); !(this->*done)(); server.Poll(GetElapsedTime().Seconds()))
    {
        if (std::chrono::steady_clock::now() > deadline)
            throw std::runtime_error("bytes between the client and the stand-in never arrived");
        server.Wait(1ms);
    }
}

const stand_in::Session* OnlineClient::ClientSession()
{
    const uint16_t port = ClientTraffic().localPort;
    for (const stand_in::Session& session : server.Sessions())
        if (port != 0 && session.PeerPort() == port)
            return &session;
    return nullptr;
}

// The client has one connection at most, so every other session is about to find that it has ended.
bool OnlineClient::IsServerUpToDate()
{
    // After a change of servers the old session may still be listed beside the new one, which
    // makes two: not up to date until polling has removed it.
    const auto traffic = ClientTraffic();
    if (const stand_in::Session* session = ClientSession())
        return server.Sessions().size() == 1 && session->BytesReceived() == traffic.written;
    // A nonzero port that the server has not seen last belongs to a connection it has yet to
    // accept.
    return server.Sessions().empty() &&
           (traffic.localPort == 0 || traffic.localPort == server.LastPeerPort());
}

bool OnlineClient::IsClientUpToDate()
{
    const auto caughtUp = [this] {
        const stand_in::Session* session = ClientSession();
        return session ? session->BytesSent() == ClientTraffic().read : ClientTraffic().localPort == 0;
    };
    // Being behind implies a nonzero local port, so there is a socket to poll.
    if (!caughtUp())
        CGameProc::s_pSocket->Poll();
    return caughtUp();
}
