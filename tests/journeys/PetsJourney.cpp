/*
 * Shows two pets and an owned companion beside a bandit, has the wolf use a skill, and checks that
 * it can be picked with the mouse. The wait for the bandit's hit ties the picture to the moment of
 * the blow.
 */
#include "tests/support/TestWorld.h"
#include "world/characters/HumanEntity.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/overhead/OverheadLabel.h"

#include <gtest/gtest.h>

TEST(Journey, Pets)
{
    constexpr int kWolf = TestWorld::kMyPetSid;
    constexpr int kBandit = kFirstNpcSid + 1;
    TestWorld world(TestClient::Screen::Real);
    CPet& wolf = world.AddPet(kWolf, 6003, TestWorld::Near(2.5f, 1));
    world.AddPet(kWolf + kPlayerSidCount, 6001, TestWorld::Near(-2.5f, -1));
    const CHumanEntity& bandit = world.AddNpc(kBandit, 2001, TestWorld::Near(4.5f, 1));
    AppearInfo cub =
        TestWorld::NpcRecord(kFirstCompanionSid + TestWorld::kMySid, 6004, TestWorld::Near(-4, 2), kNoCamp);
    cub.ownerName = "Mira|Ember";
    g_pCompanionMgr->Create(cub);
    world.RunFor(3);

    // The targets are set before the action starts, so the skill knows whom to hit.
    wolf.m_hitTargets = {kBandit};
    g_pPetMgr->SetAction(kWolf, {ActionType::Skill, kBandit, 7901});
    ASSERT_TRUE(world.RunUntil([&] { return bandit.GetClip() == npc_clip::kHit; }));
    // The wolf must be in view, since the projected point is used without a check.
    const Point spot = ProjectToScreen(wolf.GetMidPos())->point;
    EXPECT_EQ(g_pPetMgr->PickAt(spot.x, spot.y), &wolf);
    world.Frames(2);
    world.Shot("pets");
    EXPECT_FALSE(world.Log().Contains("Load Fail"));
}
