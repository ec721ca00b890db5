/*
 * Feeds attacks, kills, money and items into CPlayStats and checks how they are spread over its
 * groups. One call can count in several groups: AllFights takes it in any of these cases, the
 * skill value picks a further set, and AutoHunting takes part only while recording is on. Elapsed
 * time comes from the client's clock and enters the records through Tick.
 */
#include "world/player/PlayStats.h"

#include "tests/support/TestClient.h"

#include <gtest/gtest.h>

namespace
{
using Group = CPlayStats::Group;
constexpr size_t kOwn = CPlayStats::kOwnSide;

TEST(PlayStats, KeepsNormalCriticalAndMissedAttacksApartForEachSide)
{
    CPlayStats stats;
    // The three hits of 50, 30 and 45 make 125, whose average is cut to 41. The 0 is a miss, and
    // the negative value is healing, which the attack record leaves out.
    for (const int damage : {50, 30, 0, 45, -20})
        stats.AddDamage(true, 7, damage, false);
    stats.AddDamage(true, 7, 200, true);
    stats.AddDamage(false, 7, 9, false);

    const CPlayStats::Attacks& own = stats.GetRecord(Group::AllFights).sides[kOwn];
    EXPECT_EQ(std::tuple(own.normal.minimum, own.normal.maximum, own.normal.Average()),
              std::tuple(30, 50, 41));
    EXPECT_EQ(std::tuple(own.Damage(), own.HitCount(), own.misses, own.Attempts()), std::tuple(325, 4, 1, 5));
    // Shares go by the number of hits and not by damage: three of four are normal, one is
    // critical.
    EXPECT_EQ(std::pair(own.Share(own.normal), own.Share(own.critical)), std::pair(75.0f, 25.0f));
    EXPECT_EQ(stats.GetRecord(Group::AllFights).sides[CPlayStats::kOtherSide].Damage(), 9);

    // Only the skill table counts the healing.
    const CPlayStats::SkillEntry skill = stats.GetSkillStatAt(kOwn, 0);
    // Here healing is a hit and lowers the sum: 125 + 200 - 20 = 305.
    EXPECT_EQ(std::tuple(skill.id, skill.damagingHits, skill.zeroHits, skill.damage),
              std::tuple(7, 5, 1, 305));
    // An index past the last skill gives an entry with id 0.
    EXPECT_EQ(stats.GetSkillStatAt(kOwn, 1).id, 0);
}

TEST(PlayStats, TheSkillValueChoosesTheSet)
{
    const struct
    {
        // The values are a skill and the count expected in each set: -1 is a basic attack, -2 and
        // 12 are skills, while 0 and -3 count in AllFights alone.
        int skill, basic, skills;
    } cases[] = {{-1, 1, 0}, {-2, 0, 1}, {12, 0, 1}, {0, 0, 0}, {-3, 0, 0}};
    for (const auto& test : cases)
    {
        CPlayStats stats;
        stats.AddDamage(true, test.skill, 5, false);
        stats.AddKill(false, test.skill);
        for (const auto& [group, expected] : {std::pair(Group::AllFights, 1),
                                              {Group::BasicAttacks, test.basic},
                                              {Group::Skills, test.skills},
                                              {Group::AutoHunting, 0}})
        {
            EXPECT_EQ(stats.GetRecord(group).sides[kOwn].HitCount(), expected) << test.skill;
            // A kill with false as its first argument is a death of the own side.
            EXPECT_EQ(stats.GetRecord(group).deaths, expected) << test.skill;
        }
    }
}

TEST(PlayStats, GroupsRunAndAreResetOnTheirOwn)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    CPlayStats stats;
    const CPlayStats::RecordSet& all = stats.GetRecord(Group::AllFights);
    const CPlayStats::RecordSet& run = stats.GetRecord(Group::AutoHunting);
    // The clock has to move before Tick, which then adds the time that has passed.
    const auto pass = [&](int seconds) {
        client.GetClock().Advance(seconds);
        stats.Tick();
    };

    stats.AddMoney(100);
    stats.AddMoney(-40);
    pass(3600);
    stats.SetRecording(true);
    stats.AddMoney(7);
    for (const int item : {9, 4, 9})
        stats.AddItem(item, 2);
    pass(60);
    stats.SetRecording(false);
    stats.AddMoney(1);
    pass(65);
    // The loss of 40 is ignored, so 100 + 7 + 1 remain. The time is 3600 + 60 + 65 = 3725 seconds.
    EXPECT_EQ(std::pair(all.money, all.elapsedText), std::pair(int64_t{108}, std::string("1h 2min 5s")));
    EXPECT_EQ(std::pair(run.money, run.elapsedText), std::pair(int64_t{7}, std::string("1min ")));

    stats.ResetDay(Group::Skills);
    // Resetting Skills empties AllFights as well, but neither the recorded run nor the money kept
    // with the items.
    EXPECT_EQ(std::tuple(all.money, run.money, stats.GetItemTotals().money), std::tuple(0, 7, 108));
    // Item 9 was added twice and is merged into one entry of 4; item 4 comes before it with 2.
    EXPECT_EQ(std::tuple(stats.GetItemAt(0).id, stats.GetItemAt(1).count, stats.GetItemTotals().count),
              std::tuple(4, 4, 6));
    stats.ResetDay(Group::Items);
    stats.SetRecording(true);
    EXPECT_EQ(std::tuple(stats.GetItemCount(), stats.GetItemTotals().money, run.money), std::tuple(0u, 0, 0));
}
}  // namespace
