/*
 * Puts the fixture's player through clicks, direct calls and server packets written as hex text,
 * and checks when a walk may start, what ends it and what is sent about it. RunFor and Frames let
 * the world move on; then the position is compared and TakeRequests hands over what was sent since
 * the last call. A call whose result is dropped clears the list, so that the next one sees just
 * the step under test. Numbers inside the packets are little-endian.
 */
#include "base/Clock.h"
#include "data/rows/BuffRows.h"
#include "engine/world/J8TileMap.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/items/ItemUse.h"
#include "world/movement/MoveController.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_item;
using namespace sample_skill;

using MyPlayerWalk = MyPlayerFixture;

TEST_F(MyPlayerWalk, WhatItCannotWalkToLeavesItFree)
{
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    const Vector3 place = world.Near(-3, 10);
    world.DropCoins(5, place);
    const Point pixel = PixelOf(place);

    me.ResetToStand();
    me.AddBuff({.row = &rooted});
    world.Click(pixel);
    // The click came while the buff held, so no walk may be left waiting to start once it is gone.
    // The buff also points to a local row, which ends before the fixture's player does.
    me.m_buffs.clear();
    world.RunFor(1);
    EXPECT_TRUE(me.IsReadyForCommand());

    AddFoe(kFoe, 12, 0);
    world.Receive("12 01");
    world.RunFor(5);
    // Gives the skill a target at a distance, so that there would be a reason to walk.
    g_pLifeEntityMgr->SelectTarget(kFoe);
    world.TakeRequests();
    world.Click(pixel);
    me.UseSkill(kWillowCut);
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the dead stay where they are";
}

TEST_F(MyPlayerWalk, ABuffThatHoldsEndsTheWalkAndAllowsNoOther)
{
    BuffTableRow rooted;
    rooted.controlFlags[0] = 1;
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    world.RunFor(1);
    me.AddBuff({.row = &rooted});
    const Vector3 place = me.GetPosition();

    me.MoveToPoint(world.Near(3, 30));
    // A plain order, a walk towards an attack and a held key are separate ways to start, and none
    // may get past the buff.
    me.StartWalk(world.Near(3, 30), MovePurpose::Attack);
    world.KeyDown(platform::Key::W);
    world.RunFor(1);
    world.KeyUp(platform::Key::W);
    EXPECT_LT(me.GetPosition().Distance(place), 0.2f);
    me.m_buffs.clear();
}

TEST_F(MyPlayerWalk, ANewSpeedHoldsForTheWalkThatIsUnderWay)
{
    ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
    world.RunFor(1);
    me.SetSpeeds(1, 1);
    const Vector3 start = me.GetPosition();
    world.RunFor(2);
    // At a speed of 1, two seconds cover about 2, which the limit of 3 tells from the earlier
    // speed. The walk is not ordered again in between.
    EXPECT_LT(me.GetPosition().FlatDistance(start), 3);

    // A server may hold the player by that.
    me.SetSpeeds(0, 0);
    // The eight digits from 56 on are the speed as a float. 0000803F is 1.0, so the 0 just set is
    // not what is sent.
    EXPECT_EQ(world.TakeRequests("22").back().substr(56, 8), "0000803F")
        << "others ignore a stop without a speed";
    const Vector3 place = me.GetPosition();
    world.RunFor(0.5);
    me.MoveToPoint(world.Near(12, 0));
    world.RunFor(0.5);
    EXPECT_LT(me.GetPosition().FlatDistance(place), 0.2f);
}

TEST_F(MyPlayerWalk, AWalkThatEndsEarlyIsReported)
{
    AddFoe(kFoe, 2, 2);
    // Each entry breaks off a walk in its own way. The lambdas run later, in the loop, so the
    // scroll only has to be in slot 20 by then.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"a scroll",
         [this] {
             UseItem(*me.GetInvenItem(20));
             me.EndTravel();
         }},
        {"a skill on itself", [this] { BeginVigour(); }},
        {"a blow that was asked for before",
         [this] {
             me.m_attack.targetSid = kFoe;
             BeginBlow();
         }},
        {"the weapon", [this] { me.ToggleStance(); }},
    };
    me.AddInvenItem(ItemAt(20, kReturnScroll));
    for (const auto& [what, end] : ends)
    {
        SCOPED_TRACE(what);
        me.Teleport(world.Near(0, 0));
        ASSERT_TRUE(me.MoveToPoint(world.Near(3, 30)));
        world.RunFor(1);
        // Drops the report of the walk's start, which would otherwise be counted with the one for
        // its end.
        world.TakeRequests("22");
        end();
        world.Frames(2);
        const std::vector<std::string> reports = world.TakeRequests("22");
        ASSERT_THAT(reports, SizeIs(1));
        // Digits 4 to 27 hold the start and 28 to 51 the goal, 12 bytes each. Equal halves mean a
        // stop.
        EXPECT_EQ(reports[0].substr(4, 24), reports[0].substr(28, 24))
            << "from where it stands to the same place";
        world.RunFor(1);
        // The mover keeps its own course, so a walk ended only in one of the two would show as a
        // gap here.
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        // Without this the blow could repeat and disturb the next round.
        me.m_attack.repeats = false;
        world.RunFor(2);
    }
}

TEST_F(MyPlayerWalk, AStepThatIsOverWithinAFrameIsReportedToo)
{
    // Distance per frame is speed times frame time, which makes four tiles. The step of one tile
    // below is thus over in a quarter of a frame.
    constexpr float kFourTilesAFrame = 4 * kTileSize / TestWorld::kFrameSeconds;
    me.Teleport(GridCellCentre(world.Near(-20, -8)));
    me.SetSpeeds(kFourTilesAFrame, kFourTilesAFrame);
    ASSERT_TRUE(me.MoveToPoint(GridCellCentre(world.Near(10, -8))));
    world.Frames(2);
    const Vector3 goal = GridCellCentre(me.GetPosition() + Vector3{kTileSize, 0, 0});
    ASSERT_TRUE(me.MoveToPoint(goal));
    world.Frames(3);
    ASSERT_LT(me.GetPosition().FlatDistance(goal), 0.1f);
    // The report must name the goal although no frame ever showed the walk; its first eight bytes
    // are compared.
    EXPECT_EQ(world.TakeRequests("22").back().substr(28, 16), HexOf(goal).substr(0, 16));
}

TEST_F(MyPlayerWalk, NoWalkGoesOnWithoutTheBody)
{
    constexpr int kElder = 20005;
    me.AddInvenItem({.itemId = 6002, .slot = item_slot::kPet, .options = {100}});
    // The order counts, as the second entry undoes the shape that the first one gives.
    const std::pair<const char*, std::function<void()>> events[] = {
        {"another shape", [this] { world.Receive("37 D1070000"); }},
        {"its own again", [this] { world.Receive("38"); }},
        {"a place where nobody can be put", [this] { world.Receive("24 000048C2 00002041"); }},
        {"a skill on itself", [this] { BeginVigour(); }},
        {"a mount", [this] { world.Receive("51 01 0A00 00"); }},
    };
    for (const auto& [what, happen] : events)
    {
        SCOPED_TRACE(what);
        // Measured from where the last event left the player, so that each round has a walk of 20
        // ahead of it.
        const Vector3 place = me.GetPosition() + Vector3{0, 0, 20};
        world.AddNpc(kElder, 1001, place, kNoCamp);
        me.SetInteractTarget(InteractKind::Npc, kElder, place, 0);
        me.Interact();
        world.RunFor(0.5);
        ASSERT_TRUE(me.IsBusy());
        happen();
        world.RunFor(3);
        EXPECT_LT(me.GetPosition().FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
        world.RunFor(4);  // after a skill it goes on
        EXPECT_TRUE(me.IsReadyForCommand());
        EXPECT_FALSE(me.HasPendingAction());
    }
}

TEST_F(MyPlayerWalk, WhoStopsInAPortalGoesThroughItToo)
{
    TileAt(me.GetPosition()).area = 1001;
    world.RunFor(1);
    // Area 1001 is 0x03E9, sent as E9030000. Many frames pass on the tile, yet it is asked for
    // once.
    EXPECT_THAT(world.TakeRequests(), Contains("28E9030000").Times(1));

    // One that refuses says so once a visit.
    world.Receive("28 05000000");
    // A further report from the same tile must not ask again; leaving it and coming back, as
    // below, counts as a new visit.
    me.ReportMove();
    world.RunFor(1);
    EXPECT_THAT(world.TakeRequests("28"), IsEmpty());
    me.SetOff(world.Near(6, 0));
    world.RunFor(3);
    me.SetOff(world.Near(0, 0));
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("28"), ElementsAre("28E9030000"));

    // The way back may begin where it leads to.
    TileAt(world.Near(6, 0)).area = 1002;
    world.Receive("24" + HexFloat(world.Near(6, 0).x) + HexFloat(world.Near(6, 0).z));
    world.Receive("28 FE000000");
    world.RunFor(2);
    // The packet put the player on the tile of area 1002 without a walk, so neither standing there
    // nor walking off it may ask for the portal.
    me.SetOff(world.Near(12, 0));
    world.RunFor(2);
    EXPECT_THAT(world.TakeRequests("28"), IsEmpty());
}
