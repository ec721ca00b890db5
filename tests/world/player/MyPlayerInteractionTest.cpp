/*
 * Sends the local player to an NPC, a house object and a seat, and checks which requests go out
 * when it gets there. Each test places a target, starts the interaction, lets the world run and
 * then looks at the collected requests. Taking requests removes them, so a later check counts new
 * ones alone.
 */
#include "data/TableMgr.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/player/WalkUpTo.h"

#include <gmock/gmock.h>

using namespace testing;
using MyPlayerInteraction = MyPlayerFixture;

TEST_F(MyPlayerInteraction, WalksUpToAnNpcAndTalksOnce)
{
    const CHumanEntity& elder = world.AddNpc(kFoe, 1001, world.Near(16, 0), 0);
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.SetInteractTarget(InteractKind::Npc, kFoe, elder.GetPosition(), 0);
    me.Interact();
    // The NPC stands 16 away, so the request can only follow a walk; a single 5701 in all this
    // time shows that arriving does not ask again.
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("57"), ElementsAre(StartsWith("5701")));
    EXPECT_FALSE(me.IsBusy());
}

TEST_F(MyPlayerInteraction, OnlyTheOwnerHarvestsButAVisitorMayUseTheFunction)
{
    auto made = std::make_unique<CHouseEntity>();
    CHouseEntity& shed = *made;
    ASSERT_TRUE(shed.Create({.sid = kFoe, .houseId = 44, .tid = 90, .position = world.Near(1, 0)}));
    g_pLifeEntityMgr->Add(std::move(made));
    g_pLifeEntityMgr->SelectTarget(kFoe);
    me.SetInteractTarget(InteractKind::House, kFoe, shed.GetPosition(), 0);

    me.Interact();
    EXPECT_THAT(world.TakeRequests("AC"), IsEmpty());
    shed.m_bOpenToVisitors = true;
    me.Interact();
    EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC0C214E00000500000002000000"));
    // From here on the shed, whose houseId is 44, counts as the player's own, so one interaction
    // sends both AC07 and AC0C.
    g_OwnHouse.id = 44;
    me.Interact();
    EXPECT_THAT(world.TakeRequests("AC"),
                ElementsAre(MatchesRegex("AC07214E00000700000001000000.{8}"), StartsWith("AC0C")));

    // Having walked up to it, the player is free again.
    shed.SetPosition(world.Near(12, 0));
    me.SetInteractTarget(InteractKind::House, kFoe, shed.GetPosition(), 0);
    me.Interact();
    world.RunFor(5);
    EXPECT_THAT(world.TakeRequests("AC"), SizeIs(2));
    EXPECT_FALSE(me.HasPendingAction());
}

TEST_F(MyPlayerInteraction, ASeatIsTakenWhereverItStandsOnItsTile)
{
    constexpr int kSeat = 90;
    constexpr int kSitting = 3;
    constexpr const char* kSitsDown = "AC 07 0A00 214E0000 07000000 03000000 00000000";
    const_cast<HouseTableRow*>(g_pTableMgr->houses.Find(kSeat))->motion = kSitting;
    g_OwnHouse.id = 44;
    // The first seat stands off the centre of its tile, the second on it. The second pass starts
    // from the first seat, so the player must also be able to get up.
    for (const Vector3& place :
         {GridCellCentre(world.Near(8, 0)) + Vector3{0.5f, 0, -0.4f}, GridCellCentre(world.Near(2, 0))})
    {
        auto seat = std::make_unique<CHouseEntity>();
        ASSERT_TRUE(seat->Create({.sid = kFoe, .houseId = 44, .tid = kSeat, .position = place}));
        g_pLifeEntityMgr->Add(std::move(seat));

        WalkUpTo(InteractKind::House, kFoe, place);
        world.RunFor(4);
        EXPECT_THAT(world.TakeRequests("AC07"), SizeIs(1));
        EXPECT_FALSE(me.IsBusy());
        world.Receive(kSitsDown);
        world.Frames(2);
        EXPECT_EQ(me.GetActionState(), ActionState::Sitting);
    }

    // An answer that comes after the player has walked on is no trap for its way back.
    me.SetOff(world.Near(8, 0));
    // The answer must arrive in mid-walk, so the run is too short to cover the 8 to the goal.
    world.RunFor(0.5);
    world.Receive(kSitsDown);
    world.RunFor(2);
    me.SetOff(world.Near(-6, 0));
    world.RunFor(2);
    EXPECT_EQ(me.GetActionState(), ActionState::Moving);
}
