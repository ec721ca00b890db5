/*
 * Tests the game connection from the byte stream up to real sockets on the local machine. A frame
 * is AA55, a two-byte length with the low byte first, the body, and 55AA. The frame tests push
 * bytes straight into Receive, while the Connection fixture pairs a CGameSocket with a listening
 * peer and must call Poll to move data. Game time is driven by hand, but waiting for the system
 * uses the real clock.
 */
#include "net/GameSocket.h"
#include "base/Clock.h"
#include "data/MsgMgr.h"
#include "net/PacketFields.h"
#include "net/TickEcho.h"
#include "platform/Events.h"
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

#include <chrono>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using Bodies = std::vector<std::string>;

namespace
{
Bodies TakeAll(CGameSocket& socket)
{
    Bodies bodies;
    while (const auto packet = socket.TakePacket())
        bodies.push_back(ToHex(packet->data));
    return bodies;
}

// For what the system does in its own time.
bool Eventually(const std::function<bool()>& step)
{
    // Uses the steady clock because the game clock stands still unless it is moved. There is no
    // sleep between tries, so the step itself must do the polling.
    const auto deadline = std::chrono::steady_clock::now() + 20s;
    while (std::chrono::steady_clock::now() < deadline)
    {
        if (step())
            return true;
    }
    return false;
}

class Connection : public testing::Test
{
protected:
    void SetUp() override
    {
        // The cipher settings must be on disk before the socket is made. The encrypted bytes
        // expected further down depend on these values.
        platform::SaveFile("Server.ini",
                           "[CIPHER]\nKEY0=4294967295\nKEY1=0\nSTART=256\nMULTIPLIER=2\nLENGTH_FACTOR=3");
        socket = std::make_unique<CGameSocket>();
        ASSERT_TRUE(listener.Listen());
        Connect();
    }

    void Connect()
    {
        ASSERT_EQ(socket->Connect("127.0.0.1", listener.Port()), CGameSocket::ConnectResult::Connected);
        peer = listener.Accept(20s);
    }

    // Polls the sending side between reads, because frames that the system would not take at once
    // go out only then. It asks for no more than count bytes, so whatever follows stays for the
    // next call.
    Bytes PeerReads(size_t count)
    {
        Bytes bytes(count);
        size_t got = 0;
        EXPECT_TRUE(Eventually([&] {
            socket->Poll();
            got += peer.Read(std::span(bytes).subspan(got));
            return got == count;
        }));
        return bytes;
    }

    void PeerCloses()
    {
        peer.Close();
        // The comma runs Poll first and then returns only the state of the connection.
        EXPECT_TRUE(Eventually([&] { return socket->Poll(), !socket->IsConnected(); }));
    }

    TempInstallation installation;
    DrivenClock clock;
    LogCapture log;
    platform::TcpListener listener;
    platform::TcpSocket peer;
    std::unique_ptr<CGameSocket> socket;
};
}  // namespace

TEST(Frames, AreFoundWhereverTheStreamIsCut)
{
    // The third body holds both the end mark and the start mark, so frames must be measured by
    // their length and not by searching for marks. Cuts at 0 and at the full size also cover an
    // empty first or second piece.
    const Bytes stream = Hex("AA55 0100 18 55AA  AA55 0000 55AA  AA55 0400 55AAAA55 55AA");
    for (size_t cut = 0; cut <= stream.size(); ++cut)
    {
        CGameSocket socket;
        socket.Receive(std::span(stream).first(cut));
        socket.Receive(std::span(stream).subspan(cut));
        EXPECT_THAT(TakeAll(socket), ElementsAre("18", "", "55AAAA55")) << cut;
    }
}

// A false start mark costs one pass for its two bytes, and other stray bytes cost one pass each.
// "AA55 0080" claims 0x8000 bytes and takes 1 + 2 = 3 passes; "AA55 0100 18 0000" lacks its end
// mark and takes 1 + 5 = 6. A run of damage is logged once, not once per pass.
TEST(Frames, DamageIsSkippedAByteOrTwoEachPass)
{
    struct Case
    {
        const char* damage;
        int passesLost;
    };
    const Case cases[] = {{"00", 1}, {"000000", 3}, {"AA55 0080", 3}, {"AA55 0100 18 0000", 6}};
    for (const Case& c : cases)
    {
        LogCapture log;
        CGameSocket socket;
        socket.Receive(Hex(std::string(c.damage) + "AA55 0100 38 55AA"));
        for (int pass = 0; pass < c.passesLost; ++pass)
        {
            EXPECT_THAT(TakeAll(socket), IsEmpty()) << c.damage;
            // An empty Receive starts the next pass without adding data.
            socket.Receive({});
        }
        EXPECT_THAT(TakeAll(socket), ElementsAre("38")) << c.damage;
        EXPECT_EQ(log.LinesWith("damaged").size(), 1u) << c.damage;
    }
}

TEST(RingBuffer, KeepsItsOrderWhenItGrowsWhileWrapped)
{
    CRingBuffer ring;
    // Moves the write position to two bytes before the end, so the next four bytes are split, two
    // at the end and two at the start.
    ring.Append(Bytes(ring.Capacity() - 2));
    ring.Drop(ring.Size());
    ring.Append(Hex("01020304"));
    // 4 + (capacity - 5) is one byte short of full, the most it holds without growing. The next
    // byte doubles the capacity, and the split part must be put back in order.
    ring.Append(Bytes(ring.Capacity() - 5, 9));
    EXPECT_EQ(ring.Capacity(), CRingBuffer::kInitialCapacity);

    ring.Append(Hex("05"));
    EXPECT_EQ(ring.Capacity(), 2 * CRingBuffer::kInitialCapacity);
    Bytes start(5);
    ring.Peek(0, start);
    EXPECT_EQ(ToHex(start), "0102030409");
    EXPECT_EQ(ring.At(ring.Size() - 1), 5);
}

TEST_F(Connection, RequestsArePlainUntilTheKeyComes)
{
    Send(Request(Command::Trade, 3).U16(0x0102).Text8("ab"));
    EXPECT_EQ(PeerReads(13), Hex("AA55 0700 53 03 0201 02 'ab' 55AA"));

    // The CRC of "123456789" is CBF43926, here not inverted: D9 C6 0B 34. The key is FF FF FF FF 10 00 00 00,
    // the length byte 13 x 3 = 27, and the generator gives 01 02 04 08 10 20 40 80 and then zeros.
    socket->SetKey(0, 0x10);
    // Sending the same body twice must give the same bytes, so the cipher starts afresh for each
    // packet. The length 0x10 covers 02, the two-byte 13 and 13 encrypted bytes, which are 4 of
    // checksum and 9 of body.
    for (int i = 0; i < 2; ++i)
    {
        socket->Send(Hex("'123456789'"));
        EXPECT_EQ(PeerReads(22), Hex("AA55 1000 02 0D00 E8E8EFE4 1231509F E1011ED3 03 55AA"));
    }

    socket->DisableEncryption();
    Send(Request(Command::KeepAlive));
    EXPECT_EQ(PeerReads(7), Hex("AA55 0100 18 55AA"));
}

TEST_F(Connection, WhatDoesNotFitIsRefusedWhole)
{
    // A frame may take 8192 bytes. Plain framing adds 6, so 8187 is one too many; with the key it
    // adds 13, so 8180 fails and 8179 just fits.
    EXPECT_FALSE(socket->Send(Bytes(8187)));
    // The text length is a single byte, so 256 characters cannot be written.
    EXPECT_FALSE(Send(Request(Command::Chat).Text8(std::string(256, 'x'))));
    socket->SetKey(1, 2);
    EXPECT_FALSE(socket->Send(Bytes(8180)));
    EXPECT_EQ(log.Lines().size(), 3u);

    EXPECT_TRUE(socket->Send(Bytes(8179)));
    EXPECT_EQ(ToHex(PeerReads(7)), "AA55FA1F02F71F");
}

TEST_F(Connection, APeerThatStopsReadingLaterGetsWholeFramesInOrder)
{
    constexpr size_t kBody = 8000;
    int sent = 0;
    // Each body is filled with its own number, which makes a lost or swapped frame visible. The
    // limit of 10,000 ends the loop even if Send never fails, and the log check then reports it.
    while (sent < 10'000 && socket->Send(Bytes(kBody, static_cast<uint8_t>(sent))))
        ++sent;
    EXPECT_TRUE(log.Contains("API Send Fail() "));

    for (int i = 0; i < sent; ++i)
    {
        const Bytes body(kBody, static_cast<uint8_t>(i));
        ASSERT_TRUE(PeerReads(kBody + 6) ==
                    ByteWriter().Append(Hex("AA55 401F")).Append(body).Append(Hex("55AA")).Data());
    }
}

TEST_F(Connection, APeerThatClosesMidFrameLeavesNothingForTheNextConnection)
{
    // One whole frame, then one that promises 9 bytes and brings 2. If that rest survived, the
    // next connection's first frame would be swallowed as its body.
    peer.Write(Hex("AA55 0100 18 55AA  AA55 0900 0102"));
    PeerCloses();
    EXPECT_TRUE(g_bDisconnected);
    EXPECT_TRUE(log.Contains("ForceCloseMsg"));
    EXPECT_FALSE(platform::QuitRequested());
    // Even the complete frame is gone, since closing discards what was received and not yet taken.
    EXPECT_THAT(TakeAll(*socket), IsEmpty());

    Connect();
    socket->Receive(Hex("AA55 0100 38 55AA"));
    EXPECT_THAT(TakeAll(*socket), ElementsAre("38"));
}

TEST_F(Connection, AnExpectedCloseEndsTheProgram)
{
    socket->ExpectClose();
    PeerCloses();
    EXPECT_TRUE(platform::QuitRequested());
    EXPECT_FALSE(log.Contains("ForceCloseMsg"));
}

TEST_F(Connection, WithoutAServerItFailsAfterItsPause)
{
    const uint16_t port = listener.Port();
    listener.Close();
    const TimePoint before = GetElapsedTime();
    EXPECT_EQ(socket->Connect("127.0.0.1", port), CGameSocket::ConnectResult::Failed);
    // The clock is driven, so the difference is exactly the pause that Connect itself adds when it
    // fails.
    EXPECT_EQ(GetElapsedTime() - before, 0.5f);
    EXPECT_FALSE(Send(Request(Command::KeepAlive)));
}

TEST_F(Connection, TicksAreEchoedOnceAnInterval)
{
    CTickEcho echo;
    // 100 only sets the starting point. 120 is 20 later and too soon; 130 is echoed and becomes
    // the new start, then 150 is too soon and 160 is echoed.
    for (const uint32_t tick : {100, 120, 130, 150, 160})
        echo.OnTick(tick, 30);
    echo.Reset();
    echo.OnTick(500, 30);
    echo.OnTick(530, 30);
    // Another zone's server has not run for as long.
    echo.OnTick(17, 30);
    // 82 and A0 are 130 and 160, 1202 is 530, and 11 is 17: a tick lower than the last echo is
    // echoed at once. Each echo also carries the interval, 1E for 30.
    EXPECT_EQ(PeerReads(56), Hex("AA55 0800 720E 82000000 1E00 55AA  AA55 0800 720E A0000000 1E00 55AA"
                                 "AA55 0800 720E 12020000 1E00 55AA  AA55 0800 720E 11000000 1E00 55AA"));
}
