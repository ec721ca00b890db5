/*
 * Checks who counts as a party member and which harmony grade is shown for another player, both
 * worked out from g_Party and the characters in the world.
 */
#include "world/Party.h"

#include "tests/support/TestWorld.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

TEST(Party, HoldsItsMembersUntilThePlayerLeaves)
{
    {
        TestWorld world;
        world.AddPlayer(0x0123, world.Near(2, 0)).m_iTID = 77;
        world.AddPlayer(0x0124, world.Near(3, 0)).m_iTID = 78;
        g_Party.members[0].id = 77;

        // The player belongs to the party without being in the member list.
        EXPECT_TRUE(IsPartyMember(g_pMyPlayer->GetSID()));
        EXPECT_TRUE(IsPartyMember(0x0123));
        EXPECT_FALSE(IsPartyMember(0x0124));
        world.AddNpc(20001, 2101, world.Near(4, 0));
        g_Party.members[1].id = 2101;
        // Members are compared by m_iTID, which for an NPC holds its kind, so the entity must be
        // known as a player first.
        EXPECT_FALSE(IsPartyMember(20001)) << "a wolf, whose kind has the number of a member";
    }
    // The inner block has destroyed the world, and that must clear the global list.
    EXPECT_EQ(g_Party.members[0].id, PartyMember::kNobody);
}

TEST(Party, HarmonisesByLevelAndGroup)
{
    TestWorld world;
    CPlayer& other = world.AddPlayer(0x0123, world.Near(2, 0));
    CMyPlayer& me = *g_pMyPlayer;
    me.m_iLevel = other.m_iLevel = 50;
    me.m_iJob = other.m_iJob = 1;
    EXPECT_EQ(GetHarmonyGrade(other), 2);
    other.m_iJob = 2;
    EXPECT_EQ(GetHarmonyGrade(other), 1);
    other.m_iLevel = 19;
    EXPECT_EQ(GetHarmonyGrade(other), 0) << "a beginner";

    other.m_iLevel = 50;
    me.m_bInMasterGroup = true;
    EXPECT_EQ(GetHarmonyGrade(other), 0) << "a master's group has none";
    me.SetInParty(true);
    EXPECT_EQ(GetHarmonyGrade(other), 0) << "only the leader sees it";
    g_Party.role = PartyRole::Leader;
    for (const uint8_t group : {1, 24})  // those of a promotion lie higher
    {
        me.m_iJob = group;
        // The player and the first two members make three of one group; the third is left out at
        // level 15. The other player's job stays 2, so the 4 comes from the list, and
        // m_bInMasterGroup is still set but no longer matters to a leader.
        g_Party.members[0] = {.id = 5, .name = "a", .level = 50, .group = group};
        g_Party.members[1] = {.id = 6, .name = "b", .level = 50, .group = group};
        g_Party.members[2] = {.id = 7, .name = "c", .level = 15, .group = group};
        EXPECT_EQ(GetHarmonyGrade(other), 4) << "three of one group, and a beginner who does not count";
    }
}
