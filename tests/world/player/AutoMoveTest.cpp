/*
 * Sends the player on long walks with AutoMoveTo and disturbs them on the way with new goals,
 * skills, mounts, obstacles and portals. The world's simulated clock carries the body along
 * through RunFor and Frames, while Receive plays the server's part. A test then judges the walk by
 * how far the body is from its goal, and by the requests the client has sent, which TakeRequests
 * hands over and removes.
 */
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIHandler.h"
#include "world/movement/PathGrid.h"
#include "world/player/PlayerHooks.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"
#include "world/player/WalkUpTo.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

using AutoMove = MyPlayerFixture;

TEST_F(AutoMove, ALongRunTurnsWhereNobodyCouldLeap)
{
    const GridCell start = GridCell::Of(me.GetPosition());
    // A wall stands six cells ahead and reaches from z = -6 to 6. Arcs are allowed only up to |z|
    // = 4, so the cells around the wall's ends, from |z| = 7 on, can be walked but not leapt over,
    // and the way round has to turn there.
    for (int x = 0; x <= 20; ++x)
        for (int z = -12; z <= 12; ++z)
            g_pTerrain->SetTileFlags(start.x + x, start.z + z,
                                     (x == 6 && std::abs(z) <= 6 ? 0 : tile_flag::kWalkable) |
                                         (std::abs(z) <= 4 ? tile_flag::kArcPassable : 0));
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 3};
    me.SetMoveMode(MoveMode::Run);
    me.m_runLevel = RunLevel::Low;
    const Vector3 goal = GridCellCentre(world.Near(30, 0));
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    world.RunFor(10);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 1);
}

TEST_F(AutoMove, ALongWalkCanBeginInTheMiddleOfAnother)
{
    // This goal lies 5 units beyond the first one. A body that still followed the first order
    // would stop about 5 away and miss the limit of 2.
    const Vector3 goal = world.Near(-18, 60);
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 55)));
    world.RunFor(2);
    world.GetClock().Advance(0.6);  // the body has yet to follow into the next tile
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    world.RunFor(25);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
}

TEST_F(AutoMove, ClicksOnTheSamePlaceDelayNoLongWalk)
{
    const Vector3 start = me.GetPosition();
    float once = 0;
    // The first round clicks once and sets the mark; the second clicks on every fifth frame, 30
    // times in 150 frames, and must get at least as far. The lower limit of 10 keeps two bodies
    // that stand still from passing.
    for (const bool again : {false, true})
    {
        me.Teleport(start);
        for (int frame = 0; frame < 150; ++frame)
        {
            if (frame == 0 || (again && frame % 5 == 0))
                ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 60)));
            world.Frames();
        }
        const float way = me.GetPosition().FlatDistance(start);
        EXPECT_GE(way, once);
        EXPECT_GT(way, 10);
        once = way;
        me.m_autoMove.StopAutoMove();
    }
}

TEST_F(AutoMove, AnyOtherOrderEndsALongWalk)
{
    constexpr int kElder = 20005;
    // Time goes on within a frame.
    g_PlayerHooks.isHeld = [this] {
        world.GetClock().Advance(0.0003);
        return false;
    };
    // The goal lies in quite another direction than the long walk, so arriving near it shows that
    // the new order was followed and not just that the old one stopped.
    const Vector3 goal = world.Near(30, 4);
    world.AddNpc(kElder, 1001, goal, kNoCamp);
    const std::pair<const char*, std::function<void()>> orders[] = {
        {"a walk", [&] { me.SetOff(goal); }},
        {"a talk",
         [&] {
             me.SetInteractTarget(InteractKind::Npc, kElder, goal, 0);
             me.Interact();
         }},
    };
    for (const auto& [what, order] : orders)
    {
        SCOPED_TRACE(what);
        me.Teleport(world.Near(0, 0));
        me.ResetToStand();
        world.Frames(3);
        ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 60)));
        world.RunFor(2);
        // Without this check an order could pass although there was no long walk left for it to
        // end.
        ASSERT_TRUE(me.m_autoMove.IsAutoMoving() && me.IsBusy());
        order();
        world.RunFor(12);
        EXPECT_FALSE(me.m_autoMove.IsAutoMoving());
        EXPECT_LT(me.GetPosition().FlatDistance(goal), kTalkingDistance);
    }
    // Nothing was taken out before, so this covers both orders: the talk asks once, and the plain
    // walk to the same place does not ask.
    EXPECT_THAT(world.TakeRequests("57"), SizeIs(1));
}

TEST_F(AutoMove, AnotherPaceDoesNotEndALongWalk)
{
    const Vector3 goal = world.Near(-18, 60);
    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = kFeatherStep, .level = 3};
    me.SetMP(100);
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    // The walk starts at a walking pace, so the first toggle gives Run and the second gives Walk
    // again, both on the way.
    for (const MoveMode pace : {MoveMode::Run, MoveMode::Walk})
    {
        world.RunFor(2);
        me.ToggleRun(false);
        EXPECT_EQ(me.m_moveMode, pace);
    }
    world.RunFor(20);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
}

TEST_F(AutoMove, GettingOnAMountAndOffAgainOnlyDelaysALongWalk)
{
    constexpr int kHorse = 6002;
    ItemInstance horse = ItemAt(item_slot::kPet, kHorse);
    horse.options[0] = 90;
    me.AddInvenItem(horse);
    const Vector3 goal = world.Near(-18, 60);
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(goal));
    for (const auto& [answer, rides] : {std::pair("51 01 0A00 00", true), {"51 02 0A00", false}})
    {
        SCOPED_TRACE(answer);
        world.RunFor(2);
        // The button only sends a request. The body gets on or off when the answer comes 0.3
        // seconds later, and the walk has to outlast both the waiting and the change.
        g_pUIHandler->GetUIPetStateButton()->ToggleRide();
        EXPECT_THAT(world.TakeRequests("51"), SizeIs(1));
        world.RunFor(0.3);
        world.Receive(answer);
        world.RunFor(2);
        EXPECT_EQ(me.IsRiding(), rides);
    }
    world.RunFor(25);
    EXPECT_LT(me.GetPosition().FlatDistance(goal), 2);
}

TEST_F(AutoMove, ASkillOnItselfOnlyDelaysALongWalk)
{
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(world.Near(-18, 60)));
    world.RunFor(1);
    BeginVigour();
    ASSERT_TRUE(me.IsUsingSkill());
    world.RunFor(25);
    EXPECT_LT(me.GetPosition().FlatDistance(world.Near(-18, 60)), 2);
}

TEST_F(AutoMove, ALongWalkEntersOnlyThePortalThatItIsTo)
{
    constexpr uint16_t kPortal = 1001;
    const GridCell start = GridCell::Of(me.GetPosition());
    // The portal covers 3 by 5 tiles across the straight way to the first goal, so that walk meets
    // it without being meant for it.
    for (int x = 4; x <= 6; ++x)
        for (int z = -2; z <= 2; ++z)
            g_pPathGrid->GetTileMap().GetTile(start.x + x, start.z + z)->area = kPortal;

    const Vector3 beyond = GridCellCentre(world.Near(20, 0));
    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(beyond));
    world.RunFor(12);
    EXPECT_LT(me.GetPosition().FlatDistance(beyond), 1);
    EXPECT_THAT(world.TakeRequests("28"), IsEmpty());

    ASSERT_TRUE(me.m_autoMove.AutoMoveTo(GridCellCentre(world.Near(10, 0))));
    world.RunFor(6);
    // The request names the portal with its low byte first: E9 03 is 0x03E9, which is 1001.
    EXPECT_THAT(world.TakeRequests("28"), ElementsAre("28E9030000"));
}
