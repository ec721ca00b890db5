/*
 * Connects two sockets of this process through a listener on the local machine, which SetUp starts
 * before each test. Reads and writes do not wait, so the tests loop until the data has arrived or
 * the connection is reported closed.
 */
#include "platform/TcpSocket.h"

#include <gmock/gmock.h>

#include <numeric>

using namespace platform;
using namespace std::chrono_literals;

namespace
{

class Tcp : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(m_listener.Listen()); }

    // A failed ASSERT here leaves only this helper, not the test that calls it.
    void Connect()
    {
        ASSERT_EQ(m_client.Connect("127.0.0.1", m_listener.Port()), ConnectResult::Connected);
        m_server = m_listener.Accept(5s);
        ASSERT_TRUE(m_server.IsConnected());
    }

    static void ReadInto(Bytes& received, TcpSocket& socket)
    {
        uint8_t buffer[16384];
        // A count of 0 just means nothing has arrived; the end shows in IsConnected.
        const size_t count = socket.Read(buffer);
        received.insert(received.end(), buffer, buffer + count);
    }

    TcpListener m_listener;
    TcpSocket m_client;
    TcpSocket m_server;
};

TEST_F(Tcp, DeliversThePeersLastWordsBeforeReportingTheClose)
{
    Connect();
    Bytes received;
    ReadInto(received, m_client);
    EXPECT_TRUE(m_client.IsConnected());

    m_server.Write(AsBytes("bye"));
    m_server.Close();
    // The first writes after the peer's close may still succeed. Once one fails, "bye" must still
    // be readable.
    while (m_client.Write(AsBytes("raises no signal")))
        continue;
    while (m_client.IsConnected())
        ReadInto(received, m_client);
    EXPECT_EQ(AsText(received), "bye");
}

TEST_F(Tcp, KeepsWhatASlowPeerCannotTakeYet)
{
    Connect();
    // The values wrap at 256 and the last one is 160, so the pattern breaks at each joint and a
    // lost or doubled piece shows.
    Bytes chunk(100001);
    std::iota(chunk.begin(), chunk.end(), 0);
    Bytes sent;
    // Nobody reads yet, so Write refuses in the end. A refused chunk is not counted as sent, so
    // none of it may arrive.
    while (m_client.Write(chunk))
        sent.insert(sent.end(), chunk.begin(), chunk.end());
    ASSERT_GT(sent.size(), 1000000u);

    Bytes received;
    while (received.size() < sent.size() && m_client.IsConnected())
    {
        ReadInto(received, m_server);
        // The server sends nothing, so this adds no bytes; it gives the client a turn while its
        // kept data drains.
        ReadInto(chunk, m_client);
    }
    EXPECT_TRUE(received == sent);
}

TEST_F(Tcp, ConnectsByNameWithoutWaiting)
{
    m_client.BeginConnect("localhost", m_listener.Port(), 30s);
    while (m_client.PollConnect() == ConnectResult::Pending)
        continue;
    EXPECT_TRUE(m_client.IsConnected());
    EXPECT_TRUE(m_listener.Accept(5s).IsConnected());
    // Without a timeout Accept returns at once, here with an unconnected socket.
    EXPECT_FALSE(m_listener.Accept().IsConnected());
}

TEST_F(Tcp, SaysWhyItCouldNotConnect)
{
    // Taken before Close, so that the port is one where nobody listens any more.
    const uint16_t port = m_listener.Port();
    m_listener.Close();
    EXPECT_EQ(m_client.Connect("127.0.0.1", port), ConnectResult::Failed);
    EXPECT_EQ(m_client.Connect("no..name", port), ConnectResult::UnknownHost);
    EXPECT_EQ(m_client.Connect("", port), ConnectResult::UnknownHost);
    EXPECT_FALSE(m_client.Write(AsBytes("lost")));
}

}  // namespace
