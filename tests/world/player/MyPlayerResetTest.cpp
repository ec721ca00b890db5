/*
 * Checks what is left of the player's current activity after a death, a teleport or a change of
 * zone. The first test lets the player die and expects one request about the pet. The second pairs
 * every activity in one table with every ending in another, brings the player home before each
 * pair, and then expects an idle state from which a new walk really moves. Server messages are fed
 * in as hex text and time passes only when the world is told to run.
 */
#include "base/Clock.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnPet.h"
#include "world/movement/MoveController.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_skill;

using MyPlayerReset = MyPlayerFixture;

TEST_F(MyPlayerReset, DeathPutsThePetAway)
{
    g_OwnPet.isOut = true;
    g_pLifeEntityMgr->SetActionOf(me.GetSID(), {ActionType::Die});
    world.RunFor(4);
    EXPECT_THAT(world.TakeRequests("51"), ElementsAre("5102"));
}

// Whatever the player was at, it can walk, fight, use skills and trade after each of these.
TEST_F(MyPlayerReset, ADeathAMoveAndANewZoneLeaveACleanStand)
{
    // An ASSERT inside one of these lambdas returns from that lambda alone. After a failed
    // beginning the round still runs its ending and the checks below.
    const std::pair<const char*, std::function<void()>> beginnings[] = {
        {"a walk", [this] { ASSERT_TRUE(me.MoveToPoint(world.Near(-3, 20))); }},
        {"a run-up to a skill", [this] { ASSERT_EQ(me.UseSkill(kWhirlingLeaves), SkillResult::NotNow); }},
        {"aiming at the ground", [this] { ASSERT_EQ(me.UseSkill(kFallingStar), SkillResult::Waiting); }},
        {"meditation",
         [this] {
             me.SetCombatStance(false, true);
             g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
             ASSERT_TRUE(me.m_bMeditating);
         }},
        {"following", [this] { me.m_iFollowSid = 8; }},
        {"a skill that has hit", [this] { me.MarkId(kWhirlingLeaves); }},
        {"fighting", [this] { me.m_attack.repeats = true; }},
        {"a promotion", [this] { me.m_classChange.StartClassChange(63); }},
    };
    const std::string home = HexOf(me.GetPosition());
    // The first 16 hex digits of a point are two 32-bit floats, x and z. Message 24 takes just
    // these, while message 73 is given the whole point.
    const auto arriveAt = [&](const std::string& place) { world.Receive("24" + place.substr(0, 16)); };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"revived while it still falls",
         [this] {
             // No time passes between the two messages, so the second one meets a player whose
             // fall is still being played. The next ending waits 4 seconds in between for the
             // opposite case.
             world.Receive("12 01");
             world.Receive("1A 0A00");
         }},
        {"revived elsewhere",
         [&] {
             world.Receive("12 01");
             world.RunFor(4);
             ASSERT_TRUE(me.IsDyingOrDead());
             arriveAt(home);
         }},
        {"moved", [&] { arriveAt(home); }},
        {"in another zone",
         [&] {
             const std::string place = HexOf({100, 0, 120});
             world.Receive("73 03" + place);
             arriveAt(place);
         }},
    };

    for (const auto& [beginning, begin] : beginnings)
    {
        for (const auto& [ending, end] : ends)
        {
            SCOPED_TRACE(fmt::format("{}, {}", beginning, ending));
            world.Receive("73 02" + home);
            arriveAt(home);
            AddFoe(kFoe, 20, 0);
            g_pLifeEntityMgr->SelectTarget(kFoe);
            // Two of the endings kill the player, so health has to be filled up again before the
            // next round.
            me.SetHP(100);
            me.SetCombatStance(true, true);
            world.Frames(2);
            begin();
            world.Frames(3);
            end();
            world.RunFor(1);

            EXPECT_TRUE(me.IsLifeNormal() && me.IsReadyForCommand());
            EXPECT_FALSE(me.HasPendingAction() || me.IsAiming() || me.m_bMeditating ||
                         me.m_classChange.presenting);
            EXPECT_EQ(std::tuple(me.GetMarkedCount(), me.m_iFollowSid), std::tuple(0, kNoSid));
            const Vector3 start = me.GetPosition();
            // The drawn body and the movement record must agree. Otherwise the walk below would
            // start from a different place than the one that is seen.
            EXPECT_LT(start.FlatDistance(me.Mover().GetPos(GetElapsedTime())), 0.2f);
            me.SetOff(start + Vector3{0, 0, 6});
            world.RunFor(1);
            EXPECT_GT(me.GetPosition().Distance(start), 1);
        }
    }
}
