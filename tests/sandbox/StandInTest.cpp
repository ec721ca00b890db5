// The journeys rely on the stand-in to find what the client does wrong.

#include "base/Clock.h"
#include "net/GameSocket.h"
#include "sandbox/server/Server.h"
#include "tests/support/Hex.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace
{

class StandIn : public testing::Test
{
protected:
    void Connect(stand_in::Role role)
    {
        socket.Connect(server.kAddress, server.Port(role));
        while (server.LastPeerPort() != socket.GetTraffic().localPort)
            Poll();
    }

    std::vector<std::string> FaultsOf(std::string_view request)
    {
        socket.Send(Hex(request));
        while (!server.Sessions().empty() && server.Current().BytesReceived() < socket.GetTraffic().written)
            Poll();
        return server.TakeFaults();
    }

    void Poll()
    {
        server.Wait(1ms);
        server.Poll(0);
    }

    TempInstallation installation;
    DrivenClock clock;
    stand_in::Server server;
    CGameSocket socket;
};

TEST_F(StandIn, FindsRequestsThatItCannotReadExactly)
{
    Connect(stand_in::Role::Login);
    EXPECT_THAT(FaultsOf("38"), IsEmpty());
    EXPECT_THAT(FaultsOf("38 00"), ElementsAre(HasSubstr("left over")));
    EXPECT_THAT(FaultsOf("0000 05 'gue'"), ElementsAre(HasSubstr("ends inside")));
    EXPECT_THAT(FaultsOf("FE"), ElementsAre(HasSubstr("no script")));
}

TEST_F(StandIn, DecryptsAndChecksTheCrc)
{
    Connect(stand_in::Role::Game);
    server.Ignore(0x71);
    server.Current().SetKey({0x01020304, 0xA0B0C0D0});
    socket.SetKey(0x01020304, 0xA0B0C0D0);
    EXPECT_THAT(FaultsOf("71 'longer than the key'"), IsEmpty());
    EXPECT_EQ(server.TakeRequests().at(0).body, Hex("71 'longer than the key'"));

    socket.SetKey(0x01020304, 0xA0B0C0D1);
    EXPECT_THAT(FaultsOf("71 'longer than the key'"), ElementsAre(HasSubstr("wrong CRC")));
}

}  // namespace
