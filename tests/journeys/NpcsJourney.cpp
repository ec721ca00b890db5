/*
 * Sets up a crowd of figures with quest marks, a chat board and buffs, lets one strike another and
 * takes a picture. Figures are placed relative to the player, and the log is read last so that it
 * covers whatever was loaded on the way.
 */
#include "tests/support/TestWorld.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"

#include <gtest/gtest.h>

TEST(Journey, Npcs)
{
    TestWorld world(TestClient::Screen::Real);
    int sid = kFirstNpcSid;
    // The number is raised before use, so the first figure gets kFirstNpcSid + 1 and no two share
    // one. Returning the figure lets each call hang its mark or buff on it.
    const auto add = [&](int tid, float east, float north, int camp) -> CHumanEntity& {
        CHumanEntity& npc = world.AddNpc(++sid, tid, TestWorld::Near(east, north), camp);
        npc.SetYaw(0, true);
        return npc;
    };
    add(1001, -5.5f, 2, kNoCamp).SetQuestMark(4);
    add(1002, -3, 2, kNoCamp).ShowChatBoard("Fresh plums, sweet as spring!", 0);
    add(1003, -5, -1, kNoCamp).SetQuestMark(1);
    add(1004, -2.5f, -1.5f, kNoCamp);
    add(2002, 0.5f, 5, TestWorld::kEnemyCamp).AddBuff(TestWorld::Buff(BuffKind::Shield));
    add(2003, 3, 5, TestWorld::kEnemyCamp).AddBuff(TestWorld::Buff(BuffKind::WeaponGlow));
    add(2102, 6, 3, TestWorld::kEnemyCamp).AddBuff(TestWorld::Buff(BuffKind::Frozen));
    add(2101, 3, -2.5f, TestWorld::kEnemyCamp).AddBuff(TestWorld::Buff(BuffKind::Confused));
    const CHumanEntity& guard = add(1101, 2, 0, TestWorld::kEnemyCamp);
    CHumanEntity& bandit = add(2001, 4.5f, 0, TestWorld::kEnemyCamp);
    world.RunFor(1);

    g_pLifeEntityMgr->SetActionOf(guard.GetSID(), {ActionType::MeleeAttack, bandit.GetSID()});
    // Waits for the blow to land, so that the picture shows the bandit being hit.
    ASSERT_TRUE(world.RunUntil([&] { return bandit.GetClip() == npc_clip::kHit; }));
    bandit.ShowEffectTexts(1);
    world.Frames(2);
    world.Shot("npcs");
    EXPECT_FALSE(world.Log().Contains("Load Fail"));
}
