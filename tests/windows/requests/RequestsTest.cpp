/*
 * Checks the bytes that commands turn into, and when commands are held back. SendCommand reports
 * by its result whether a request went out, and the tests compare that with the requests the world
 * has collected.
 */
#include "windows/requests/Requests.h"

#include "data/MsgMgr.h"
#include "net/commands/GameCommands.h"
#include "net/commands/TradeCommands.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/StagedItem.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Requests, HaveTheirExactBytes)
{
    TestWorld world;
    g_StagedItem.itemId = 7;
    g_StagedItem.count = 2;
    world.AddPlayer(0x0123, world.Near(2, 0));
    g_pLifeEntityMgr->SelectTarget(0x0123);
    world.TakeRequests();

    const struct
    {
        Command command;
        int argument;
        std::string_view body;  // empty when nothing is sent
    } cases[] = {
        {Command::Refresh, 1, "79 01"},
        {Command::Refresh, 2, ""},
        {Command::Silent, 1, ""},
    };
    // An empty body stands for a command that must be refused, so the result and the list have to
    // agree. Passing the expected text through Hex and ToHex removes its spaces.
    for (const auto& request : cases)
    {
        EXPECT_EQ(SendCommand(request.command, request.argument), !request.body.empty());
        const std::vector<std::string> sent = world.TakeRequests();
        EXPECT_EQ(sent.empty() ? "" : sent.back(), ToHex(Hex(request.body)));
    }
}

TEST(Requests, AreDroppedWhileAPortalIsUnanswered)
{
    TestWorld world;
    RequestPortal(1001);
    RequestPortal(1002);
    EXPECT_FALSE(SendCommand(Request(Command::Rest, 1)));
    EXPECT_TRUE(SendCommand(Request(Command::Ping)));
    // Only the first portal, 1001 or E9030000, is sent. The ping still passes while the answer is
    // awaited.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000", "FB"));

    g_EntryWait.awaitsAnswer = false;
    // Refused requests are dropped and not queued, so nothing follows once the wait is over.
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}
}  // namespace
