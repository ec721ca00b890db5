/*
 * Checks the bytes that the local player's state turns into, and what starting a walk sends.
 */
#include "world/player/MyPlayerRequests.h"
#include "engine/world/J8TileMap.h"
#include "tests/world/player/MyPlayerFixture.h"

#include <gmock/gmock.h>

using namespace testing;
using MyPlayerRequests = MyPlayerFixture;

TEST_F(MyPlayerRequests, RequestsCarryItsState)
{
    FaceFoe(world.Near(2, 0));

    // Of these 25 targets the skill request carries 20, hex 14, and the sweep 21, hex 15.
    me.m_hitTargets.assign(25, 0x0102);
    me.m_attack.targetSid = me.m_skillInHand.targetSid = kFoe;
    me.m_skillInHand.id = 9;
    me.m_skillInHand.point = {1, 2, 4};
    me.m_skillInHand.needsOtherWeapon = true;
    SendSkill();
    SendSweep();
    me.UpdateGridCell();
    SendRegionCell();
    SendTalk(kFoe);
    EXPECT_THAT(world.TakeRequests(),
                ElementsAre(MatchesRegex("420301090000000000803F0000804000000040214E14(0201){20}"),
                            MatchesRegex("44020000214E15(020100){21}"), "2707000700", "5701214E00000000"));

    // While this is set, a walk neither moves the player nor sends anything.
    me.m_bReturning = true;
    me.StartWalk(world.Near(9, 1), MovePurpose::Plain);
    world.RunFor(1);
    EXPECT_EQ(me.GetPosition().Flat(), world.Near(0, 0).Flat());
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    me.m_bReturning = false;
    // Area 1001 is 0x3E9, sent low byte first as E9030000.
    TileAt(me.GetPosition()).area = 1001;
    me.StartWalk(world.Near(9, 1), MovePurpose::Plain);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("28E9030000"));
}
