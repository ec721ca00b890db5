#include "net/EntryWait.h"

#include "tests/support/TestWorld.h"
#include "world/player/MyPlayerRequests.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

TEST(EntryWait, RequestsAreDroppedWhileAPortalIsUnanswered)
{
    TestWorld world;
    RequestPortal(1001);
    RequestPortal(1002);
    EXPECT_FALSE(SendCommand(Request(Command::Rest, 1)));
    EXPECT_TRUE(SendCommand(Request(Command::Ping)));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000", "FB"));

    g_EntryWait.awaitsAnswer = false;
    world.Frames();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST(EntryWait, NothingIsAskedForACharacterThatHasLeft)
{
    TestWorld world;
    world.Receive("09 09 00");
    EXPECT_FALSE(SendCommand(Request(Command::Rest, 1)));
}
}  // namespace
