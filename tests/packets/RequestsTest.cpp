/*
 * Checks the requests that SendCommand and RequestPortal produce, byte by byte, and that an
 * unanswered portal holds others back. The hex strings are read by Hex, where text in quotes
 * stands for its letters.
 */
#include "packets/PacketHandler.h"

#include "data/MsgMgr.h"
#include "settings/Account.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "world/LifeEntityMgr.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Requests, HaveTheirExactBytes)
{
    TestWorld world;
    g_strAccount = "mira";
    g_strSessionKey = "key";
    g_LauncherServer.id = 0x0102;
    world.AddPlayer(0x0123, world.Near(2, 0));
    // The target is the subject of the invitation and the talk: 0x0123 goes out low byte first, as
    // 2301.
    g_pLifeEntityMgr->SelectTarget(0x0123);
    world.TakeRequests();

    // Some arguments don't reach the wire as they are: Rest turns 5 into 1, and Respawn leaves its
    // argument out.
    const struct
    {
        Command command;
        int argument;
        std::string_view body;  // empty when nothing is sent
    } cases[] = {
        {Command::ZoneEntry, static_cast<int>(ZoneEntrySub::Enter), "01 07 04'mira' 01'0' 01000000"},
        {Command::Teleport, 0, "73 02010000 0000 03'key'"},
        {Command::Respawn, 5, "24"},
        {Command::Rest, 5, "43 01"},
        {Command::Party, static_cast<int>(PartySub::Invite), "52 01 2301"},
        {Command::Party, static_cast<int>(PartySub::Leave), "52 03 01000000"},
        {Command::NpcService, static_cast<int>(NpcServiceSub::Talk), "57 01 2301 00000000"},
        {Command::Refresh, 1, "79 01"},
        {Command::Refresh, 2, ""},
        {Command::Silent, 1, ""},
    };
    for (const auto& request : cases)
    {
        EXPECT_EQ(g_pPacketHandler->SendCommand(request.command, request.argument), !request.body.empty());
        const std::vector<std::string> sent = world.TakeRequests();
        // Compares the last request sent, or an empty string if there was none.
        EXPECT_EQ(sent.empty() ? "" : sent.back(), ToHex(Hex(request.body)));
    }
}

TEST(Requests, AreDroppedWhileAPortalIsUnanswered)
{
    TestWorld world;
    // 1001 is 0x3E9, hence E9030000. The second portal is dropped as well; Ping alone gets
    // through.
    g_pPacketHandler->RequestPortal(1001);
    g_pPacketHandler->RequestPortal(1002);
    EXPECT_FALSE(g_pPacketHandler->SendCommand(Command::Rest, 1));
    EXPECT_TRUE(g_pPacketHandler->SendCommand(Command::Ping));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000", "FB"));

    // What was dropped isn't made up for once the wait is over.
    g_pPacketHandler->m_bWaitReply = false;
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}
}  // namespace
