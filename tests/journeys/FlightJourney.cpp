/*
 * Sends up a firework, two table missiles and a homing shot in a test world and takes a picture,
 * then shows damage over four characters, the player among them, and takes a second one.
 * Everything goes through the global managers, so the world has to be made first. The one explicit
 * check is that no message box has come up.
 */
#include "tests/support/TestWorld.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/flight/HomingShotList.h"
#include "world/flight/MissileMgr.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

TEST(Journey, ThingsInFlight)
{
    constexpr int kMe = TestWorld::kMySid;
    TestWorld world(TestClient::Screen::Real);
    CHumanEntity& left = world.AddNpc(20001, 2001, world.Near(-6, 3));
    CHumanEntity& right = world.AddNpc(20002, 2001, world.Near(6, 3));
    CHumanEntity& ahead = world.AddNpc(20003, 2101, world.Near(2, 7));

    auto firework = std::make_unique<CBoomObject>();
    firework->Launch(world.Near(-1, 2), {-0.6f, 0, 0.8f});
    g_pBoomObjectMgr->Add(std::move(firework));
    // The firework gets a head start, so that it is well under way when the missiles leave the
    // hand.
    world.RunFor(1.3);

    const Vector3 hand = g_pMyPlayer->GetMidPos();
    g_pMissileMgr->AddTableMissile(1, {hand, kMe, right.GetSID()});
    g_pMissileMgr->AddTableMissile(2, {hand, kMe, left.GetSID()});
    g_pHomingShotList->Add(kMe, hand, ahead.GetSID());
    world.Frames(6);
    world.Shot("flight");

    const auto hurt = [](CLifeEntity& character, int damage, bool critical, DamageCode code) {
        // Only the shown HP is raised: for 1005 it starts 1005 above GetHP(), which stays as it
        // is.
        character.SetShownHP(character.GetHP() + damage);
        character.SetHitStyle(critical);
        character.ShowDamage(kMe, static_cast<int>(code));
    };
    world.Frames(3);
    hurt(right, 1005, false, DamageCode::None);
    hurt(right, 48, false, DamageCode::OverTime);
    hurt(left, 2376, true, DamageCode::PlayerSkill);
    hurt(*g_pMyPlayer, 19, false, DamageCode::NpcAttack);
    ahead.m_iDamageWord = 0;
    hurt(ahead, 0, false, DamageCode::None);
    world.Frames(9);
    world.Shot("flight_hits");
    EXPECT_EQ(world.MessageBoxText(), "");
}
