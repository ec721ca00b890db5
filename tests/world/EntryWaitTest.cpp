/*
 * Checks what still reaches the server while a portal request is unanswered, by reading the
 * requests that TestWorld has collected as hex.
 */
#include "net/EntryWait.h"

#include "tests/support/TestWorld.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

TEST(EntryWait, RequestsAreDroppedWhileAPortalIsUnanswered)
{
    TestWorld world;
    RequestPortal(1001);
    RequestPortal(1002);
    EXPECT_FALSE(SendCommand(Request(Command::Rest, 1)));
    EXPECT_TRUE(SendCommand(Request(Command::Ping)));
    // E9030000 is 1001 in little-endian order, so the second portal request was dropped, while the
    // ping passed the wait.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000", "FB"));

    g_EntryWait.awaitsAnswer = false;
    world.Frames();
    // Lifting the wait releases nothing, because a refused request is dropped and not queued.
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST(EntryWait, WhatTheServerDoesNotHearOfWaitsToo)
{
    TestWorld world;
    g_EntryWait.AwaitPortal();
    g_pMyPlayer->ToggleStance();
    EXPECT_FALSE(g_pMyPlayer->m_bCombatStance);
    g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
    EXPECT_FALSE(g_pMyPlayer->m_bMeditating);
    ASSERT_TRUE(g_pMyPlayer->MoveToPoint(world.Near(12, 0)));  // into another cell
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    world.Receive("28 05000000");
    // The walk itself was allowed during the wait; what it has to tell the server goes out once
    // the portal's answer arrives.
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("2201"), "2708000700"));
}

TEST(EntryWait, NothingIsAskedForACharacterThatHasLeft)
{
    TestWorld world;
    world.Receive("09 09 00");
    EXPECT_FALSE(SendCommand(Request(Command::Rest, 1)));
}
}  // namespace
