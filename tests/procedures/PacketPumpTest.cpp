/*
 * Feeds raw messages into the game socket and checks in which order and in how many passes
 * PumpPackets hands them on. The fixture Pump is itself a game procedure: Arrive wraps a body and
 * gives it to the socket, PumpPackets unpacks it, and ProcessPacket notes each body as hex in
 * handled. The tests then compare that list, so it shows order as well as loss.
 */
#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "net/GameSocket.h"
#include "procedures/GameProc.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>
#include <lzf.h>

using testing::ElementsAre;

namespace
{
class Pump : public testing::Test, public CGameProc
{
protected:
    Pump() { s_pSocket = std::make_unique<CGameSocket>(); }
    ~Pump() override { s_pSocket.reset(); }

    void Init() override {}
    void Release() override {}
    bool ProcessPacket(ByteReader& packet) override
    {
        // The hook is emptied before it is called, so it runs for one packet and not again for
        // those that follow.
        if (beforeReading)
            std::exchange(beforeReading, {})();
        Clock::Sleep(milliseconds);
        handled.push_back(ToHex(packet.Rest()));
        return true;
    }

    static void Arrive(const Bytes& body)
    {
        s_pSocket->Receive(ByteWriter().Append(Hex("AA55")).Text16(AsText(body)).Append(Hex("55AA")).Data());
    }

    DrivenClock clock;
    std::function<void()> beforeReading;
    int milliseconds = 0;  // that each packet takes
    std::vector<std::string> handled;
};
}  // namespace

TEST_F(Pump, UnpacksBundlesAsFarAsTheyAreSound)
{
    struct Case
    {
        const char* name;
        const char* body;
        std::vector<std::string> handled;
        bool logged;
    };
    // A bundle is 17, the compressed size (0 if it is raw), the unpacked size and then bodies with
    // a length before each, all low byte first. In the raw case 0700 covers 0200 0102 and 0100 03,
    // that is 4 and 3 bytes. Whatever was sound before the damage is still handled.
    const Case cases[] = {
        {"no bundle", "0102", {"0102"}, false},
        {"raw", "17 0000 0700 0200 0102 0100 03", {"0102", "03"}, false},
        {"a bundle inside stays packed", "17 0000 0300 0100 17", {"17"}, false},
        {"compressed", "17 0500 0400 03 0200 0102", {"0102"}, false},
        {"inflates to another size", "17 0500 0500 03 0200 0102", {}, true},
        {"negative compressed size", "17 FFFF 0300 0100 01", {}, true},
        {"payload cut short", "17 0000 0900 0100 01", {}, true},
        {"empty sub-body ends it", "17 0000 0800 0100 01 0000 0100 02", {"01"}, true},
        {"sub-body runs past the end", "17 0000 0600 0100 01 0200 02 03", {"01"}, true},
    };
    for (const Case& c : cases)
    {
        // A capture for each case, so that a report of damage from an earlier one is not counted
        // again.
        LogCapture log;
        handled.clear();
        Arrive(Hex(c.body));
        PumpPackets();
        EXPECT_EQ(handled, c.handled) << c.name;
        EXPECT_EQ(log.Contains("damaged"), c.logged) << c.name;
    }
}

TEST_F(Pump, ALargeCompressedBundleComesBeforeTheNextPacket)
{
    ByteWriter payload;
    // Each body has 30 bytes, a number and 28 zeros, plus 2 for its length: 32000 bytes in all,
    // which still fits the 16 bit size field.
    for (int i = 0; i < 1000; ++i)
        payload.U16(30).U16(static_cast<uint16_t>(i)).Zeros(28);
    Bytes packed(payload.Size());
    packed.resize(lzf_compress(payload.Data().data(), payload.Size(), packed.data(), packed.size()));

    Arrive(ByteWriter().U8(0x17).U16(packed.size()).U16(payload.Size()).Append(packed).Data());
    Arrive(Hex("09"));
    PumpPackets();
    ASSERT_EQ(handled.size(), 1001u);
    // The last body carries 999, which is 03E7, written with the low byte first.
    EXPECT_THAT(handled[999], testing::StartsWith("E70300"));
    EXPECT_EQ(handled[1000], "09");
}

TEST_F(Pump, SlowPacketsGetAShareOfEachTickAndKeepTheirOrder)
{
    // At 30 milliseconds a packet, two fit into a pass. The second pass has to finish the bundle
    // with 03 before it may take 04 from the socket.
    milliseconds = 30;
    Arrive(Hex("17 0000 0900 0100 01 0100 02 0100 03"));
    Arrive(Hex("04"));
    for (const size_t done : {2u, 4u})
    {
        PumpPackets();
        EXPECT_EQ(handled.size(), done);
    }
    EXPECT_THAT(handled, ElementsAre("01", "02", "03", "04"));

    // The rest of a bundle goes with its connection.
    Arrive(Hex("17 0000 0900 0100 01 0100 02 0100 03"));
    // Handles 01 and 02 and leaves 03 waiting. Closing the socket must drop it, or it would turn
    // up before 05.
    PumpPackets();
    s_pSocket->Close();
    handled.clear();
    Arrive(Hex("05"));
    PumpPackets();
    EXPECT_THAT(handled, ElementsAre("05"));
}

TEST_F(Pump, AHandlerMayReplaceTheSocketUnderItsOwnPacket)
{
    // Replaces the socket while 01 is still being handled. Its bytes must stay readable, 02 and 03
    // go with the old connection, and 04 from the new one waits for the next pass.
    beforeReading = [] {
        s_pSocket = std::make_unique<CGameSocket>();
        Arrive(Hex("04"));
    };
    Arrive(Hex("17 0000 0600 0100 01 0100 02"));
    Arrive(Hex("03"));

    PumpPackets();
    EXPECT_THAT(handled, ElementsAre("01"));
    PumpPackets();
    EXPECT_THAT(handled, ElementsAre("01", "04"));
}
