/*
 * Launches missiles, chains, homing shots, skill projectiles and fireworks through their managers,
 * runs TestWorld for some frames or seconds, and checks what became of them. Two outcomes matter:
 * the hit result that a bandit holds for the local player, and the hit numbers sent to the server.
 * The Flight fixture supplies the world, the waiting bandits and the number of effects at rest, to
 * which AllEnds expects the count to return. TakeReports empties the request queue, so it covers
 * the time since it was last emptied.
 */
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "net/Command.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestWorld.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/flight/HomingShotList.h"
#include "world/flight/Missile.h"
#include "world/flight/MissileMgr.h"
#include "world/flight/SkillEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;

constexpr int kMe = TestWorld::kMySid;
constexpr int kFirst = 20001, kSecond = 20002, kThird = 20003;
constexpr int kPet = 2509;
constexpr int kBandit = 2001;
constexpr int kFox = 6001;
constexpr int kArrow = 1, kFireBolt = 2;
constexpr int kEndlessEffect = 520;
constexpr int kSkill = 7103;

// The local player, and three bandits who each await a blow from it.
struct Flight : testing::Test
{
    Flight()
    {
        // The bandits stand at -3, 0 and 3 sideways and 8 ahead. A hit result of 1 is a blow still
        // awaited; WasHit looks for the 0 that replaces it once the blow has landed.
        for (const int sid : {kFirst, kSecond, kThird})
            world.AddNpc(sid, kBandit, world.Near(3.0f * (sid - kSecond), 8)).SetHitResult(kMe, 1);
        world.Frames();
        // Discards what setting up the world has sent, so that TakeReports sees nothing from
        // before the test.
        world.TakeRequests();
        effectsAtRest = g_pFXManager->GetCount();
    }

    static bool WasHit(int sid) { return FindCombatant(sid)->GetHitResult(kMe) == 0; }

    // The sequence numbers of the hits reported to the server.
    std::vector<int> TakeReports()
    {
        std::vector<int> reports;
        for (const std::string& request : world.TakeRequests())
        {
            // The first two characters are the command in hexadecimal, and the rest is read as one
            // hexadecimal number: "05" after the command yields 5.
            if (std::stoi(request.substr(0, 2), nullptr, 16) == static_cast<int>(Command::HitSync))
                reports.push_back(std::stoi(request.substr(2), nullptr, 16));
        }
        return reports;
    }

    // Nothing flies any more, and no effect is left behind.
    bool AllEnds()
    {
        return world.RunUntil([&] {
            return g_pMissileMgr->All().empty() && g_pHomingShotList->GetCount() == 0 &&
                   g_pSkillEntityMgr->GetCount() == 0 && g_pBoomObjectMgr->GetCount() == 0 &&
                   g_pFXManager->GetCount() == effectsAtRest;
        });
    }

    TestWorld world;
    // Members are initialised in the order of declaration, so world has to come first: hand asks
    // the player for its position.
    Vector3 hand = g_pMyPlayer->GetMidPos();
    size_t effectsAtRest = 0;
};
}  // namespace

TEST_F(Flight, ArrowFollowsItsTargetSticksAndIsReportedOnce)
{
    g_pMissileMgr->AddTableMissile(kArrow,
                                   {.start = hand, .sourceSid = kMe, .targetSid = kFirst, .hitNumber = 5});
    world.Frames(4);
    CLifeEntity& target = *g_pLifeEntityMgr->Find(kFirst);
    // Four frames into the flight the target moves from (-3, 8) to (-8, 4), so a course fixed at
    // launch would miss it.
    target.SetPosition(world.Near(-8, 4));

    ASSERT_TRUE(world.RunUntil([] { return WasHit(kFirst); }, 1));
    EXPECT_LT(g_pMissileMgr->All().at(0)->GetPosition().Distance(target.GetMidPos()), 1.5f);
    world.RunFor(1.5);
    EXPECT_EQ(g_pMissileMgr->All().size(), 1u);
    EXPECT_TRUE(AllEnds());
    EXPECT_THAT(TakeReports(), ElementsAre(5));
}

TEST_F(Flight, MissilesThatHitNothingEndWithoutAReport)
{
    g_pMissileMgr->AddTableMissile(999, {hand, kMe, kFirst});
    g_pMissileMgr->AddTableMissile(kArrow, {hand, kMe, 20999});
    EXPECT_TRUE(g_pMissileMgr->All().empty());

    // The arrow, the bolt and the homing shot aimed at kFirst lose their target in mid-flight. The
    // other two aim at bandits who stay, and must still end without a blow.
    g_pMissileMgr->AddTableMissile(kArrow, {hand, kMe, kFirst});
    g_pMissileMgr->AddTableMissile(kFireBolt, {hand, kMe, kFirst});
    g_pMissileMgr->AddTableMissile(kArrow,
                                   {.start = hand, .sourceSid = kMe, .targetSid = kSecond, .homing = false});
    g_pMissileMgr->AddMissile(10, {hand, kMe, kThird}, {.flight = kEndlessEffect}, false);
    g_pHomingShotList->Add(kMe, hand, kFirst);
    world.Frames(3);
    g_pLifeEntityMgr->Delete(kFirst);

    EXPECT_TRUE(AllEnds());
    EXPECT_FALSE(WasHit(kSecond) || WasHit(kThird));
    EXPECT_THAT(TakeReports(), ElementsAre());
}

TEST_F(Flight, EffectsSettingHidesOnlyTheFlightsOfOthers)
{
    g_pOptionMgr->effects = false;
    g_pMissileMgr->AddTableMissile(kFireBolt, {hand, kSecond, kFirst});
    world.Frames(2);
    EXPECT_EQ(g_pFXManager->GetCount(), effectsAtRest);
    EXPECT_TRUE(world.RunUntil([&] { return g_pFXManager->GetCount() > effectsAtRest; }, 1))
        << "its hit shows";
    ASSERT_TRUE(AllEnds());
    EXPECT_THAT(TakeReports(), ElementsAre());

    // The option is still off, yet the player's own bolt adds exactly one effect after the same
    // two frames in which the bolt of kSecond added none.
    g_pMissileMgr->AddTableMissile(kFireBolt, {hand, kMe, kFirst});
    world.Frames(2);
    EXPECT_EQ(g_pFXManager->GetCount(), effectsAtRest + 1);
}

TEST_F(Flight, ChainSkipsATargetThatLeftReportsItsFirstHitAndLetsItsCasterWalk)
{
    ASSERT_TRUE(g_pMissileMgr->AddChainMissile({.targetSids = {kFirst, kSecond, kThird},
                                                .origin = hand,
                                                .sourceSid = kMe,
                                                .firstLegTime = 0.3f,
                                                .legTime = 1,
                                                .hitNumber = 9}));
    g_pLifeEntityMgr->Delete(kSecond);
    g_pMyPlayer->WalkTo(world.Near(0, -40));
    ASSERT_TRUE(world.RunUntil([] { return WasHit(kFirst); }, 0.5));

    world.RunFor(0.6);
    // kFirst stands 3 to one side of the player and kThird 3 to the other, so the middle of this
    // leg has the x that the hand had at launch.
    EXPECT_NEAR(g_pMissileMgr->All().at(0)->GetPosition().x, hand.x, 0.5f) << "half way to the third";
    EXPECT_EQ(g_pMissileMgr->GetChainAim(kMe), g_pLifeEntityMgr->Find(kThird)->GetMidPos());
    EXPECT_TRUE(world.RunUntil([] { return g_pMissileMgr->All().empty(); }));
    EXPECT_EQ(g_pMyPlayer->GetActionState(), ActionState::Moving);
    EXPECT_TRUE(AllEnds());
    EXPECT_TRUE(WasHit(kThird));
    EXPECT_THAT(TakeReports(), ElementsAre(9));
}

TEST_F(Flight, HomingShotsLandAtTheirSpeedAndOnlyMineIsReported)
{
    g_pHomingShotList->Add(kMe, hand, kSecond, 5);
    g_pHomingShotList->Add(kFirst, hand, kSecond, 6);
    // The target is about 8 units away. Being in flight after 0.3 seconds and gone after 0.5 means
    // a speed between roughly 16 and 27 units a second.
    world.RunFor(0.3);
    EXPECT_EQ(g_pHomingShotList->GetCount(), 2u);
    world.RunFor(0.2);
    EXPECT_EQ(g_pHomingShotList->GetCount(), 0u);
    EXPECT_THAT(TakeReports(), ElementsAre(5));
    EXPECT_TRUE(AllEnds());
}

TEST_F(Flight, OfASkillsProjectilesAllHitAndOneOfEachCastReports)
{
    SkillTableRow* skill = g_pTableMgr->skills.Find(kSkill);
    ASSERT_TRUE(skill);
    skill->projectileKind = 1;
    skill->flightSpeed = 2;
    skill->flightEffect = kEndlessEffect;
    world.AddPet(kPet, kFox, world.Near(6, 8)).SetHitResult(kMe, 1);
    g_pSkillEntityMgr->Add(*g_pLifeEntityMgr->Find(kThird), {kSkill, kEndlessEffect, kFirst, hand});
    // A projectile goes with its caster: deleting kThird empties the list without a frame being
    // run.
    g_pLifeEntityMgr->Delete(kThird);
    EXPECT_EQ(g_pSkillEntityMgr->GetCount(), 0u);

    // The second cast flies off before the first has arrived.
    g_SkillBook.SetRow(0, 7001);
    g_SkillBook.SetRowItem(0, 2, kSkill, 1);
    // Three targets and two casts make the six projectiles counted below, but each cast sends its
    // sequence number just once.
    g_pMyPlayer->m_hitTargets = {kFirst, kSecond, kPet};
    for (const uint8_t sequence : {3, 4})
    {
        g_pLifeEntityMgr->SetActionOf(kMe, {ActionType::Skill, kFirst, kSkill, {}, sequence});
        world.RunFor(1.5);
    }
    EXPECT_EQ(g_pSkillEntityMgr->GetCount(), 6u);
    EXPECT_FALSE(WasHit(kFirst)) << "while they are on their way";

    EXPECT_TRUE(AllEnds());
    EXPECT_TRUE(WasHit(kFirst) && WasHit(kSecond) && WasHit(kPet));
    EXPECT_THAT(TakeReports(), ElementsAre(3, 4));
}

TEST_F(Flight, FireworkWaitsAndThenClimbsOnItsArc)
{
    auto owned = std::make_unique<CBoomObject>();
    // Moving a unique_ptr leaves the object where it is, so this reference holds until the manager
    // drops the firework. It must not be read after AllEnds.
    const CBoomObject& firework = *owned;
    Random::Script({4, 0});
    owned->Launch({10, 0, 10}, {0.6f, 0, 0.8f});
    g_pBoomObjectMgr->Add(std::move(owned));

    // The launch point is 10 + 0.6 * 2 = 11.2 and 10 + 0.8 * 1.6 = 11.28. The wait ends between
    // 1.39 and 1.41 seconds: had it ended sooner, the second tick would already show some flight.
    const Vector3 launchPoint{11.2f, 0, 11.28f};
    for (const double seconds : {1.39, 0.02})
    {
        world.GetClock().Advance(seconds);
        g_pBoomObjectMgr->Tick();
        EXPECT_TRUE(firework.GetPos().IsNear(launchPoint, 0.001f));
    }
    // Flight is timed from the tick that ended the wait. In one second it covers 5.2 units along
    // the direction, 0.6 * 5.2 = 3.12 and 0.8 * 5.2 = 4.16, and climbs 14.04 less a fall of 4.95.
    world.GetClock().Advance(1);
    g_pBoomObjectMgr->Tick();
    EXPECT_TRUE(firework.GetPos().IsNear(launchPoint + Vector3{3.12f, 14.04f - 4.95f, 4.16f}, 0.01f));
    EXPECT_TRUE(AllEnds());
}
