#pragma once

#include "sandbox/server/Server.h"
#include "tests/support/TestClient.h"

// A TestClient with a stand-in server of its own. Before each frame the server has answered all that the
// client sent, and the client's socket holds all that the server sent, however busy the machine is. Whatever
// the server finds wrong with a request fails the test.
//
//     OnlineClient client;
//     ASSERT_TRUE(client.Start() && client.LogIn());
//     client.Receive("00 05 00 04 'Full'");
//     EXPECT_THAT(client.TakeRequests(), ElementsAre("0002"));
class OnlineClient : public TestClient
{
public:
    explicit OnlineClient(Screen screen = Screen::Counting);
    ~OnlineClient();

    using TestClient::Start;
    // Each of these goes one screen further with the sample account, and is false when it does not get there.
    [[nodiscard]] bool Start();
    [[nodiscard]] bool LogIn();
    [[nodiscard]] bool ChooseServer();
    // Gives the account a faction, and ends when the main game has begun to ask for the character.
    [[nodiscard]] bool EnterWorld();

    // Has the server send a body, written as for Hex, and runs the frame that handles it.
    void Receive(std::string_view hex);
    // The bodies that the server got since the last call, as by ToHex and without the keep-alives.
    std::vector<std::string> TakeRequests();
    // Lets both sides catch up without running a frame.
    void Exchange();

    stand_in::Server server;

private:
    bool IsServerUpToDate();
    bool IsClientUpToDate();
    // The server's end of the client's connection; null for none.
    const stand_in::Session* ClientSession();
    void WaitUntil(bool (OnlineClient::*done)());
};
