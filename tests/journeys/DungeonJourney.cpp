/*
 * Takes a party of three through a dungeon: two invitations, a typed command to enter, three
 * wolves to kill, and the way back to the valley with the party still together.
 */
#include "tests/support/PlayingClient.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateNew.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

#include <gtest/gtest.h>

namespace
{
using Key = TestClient::Key;

void Invite(PlayingClient& client, std::string_view name)
{
    client.Click(g_pUIHandler->GetUIMyStateNew()->GetPos() + Point{30, 30}, TestClient::MouseButton::Right);
    client.Click("Btn_Main_0");
    client.Type(name);
    client.Press(Key::Enter);
    client.Frames(3);
}

// Works on the server's figures and the client's entities by the same ids, which run on from
// kFirstNpc. With its health set to 1, a wolf falls to the first blow that lands. The click is
// aimed 0.6 above its feet so that it meets the body.
void KillWolves(PlayingClient& client)
{
    for (const uint32_t wolf : {0, 1, 2})
    {
        const auto sid = static_cast<uint16_t>(stand_in::Scene::kFirstNpc + wolf);
        stand_in::Figure& figure = client.server.Current().scene.figures[sid];
        figure.hp = 1;
        client.Warp({figure.home.x - 1, figure.home.z + 6});
        client.ClickInWorld(FindEntity(sid)->GetPosition() + Vector3{0, 0.6f, 0});
        client.Press(Key::Space);
        ASSERT_TRUE(client.RunUntil([&] { return figure.hp == 0; }, 15)) << wolf;
        client.RunFor(1);
    }
}

TEST(Journey, Dungeon)
{
    constexpr int kDungeonZone = 200;
    PlayingClient client(TestClient::Screen::Real);
    Invite(client, "Sora");
    Invite(client, "Daon");
    EXPECT_EQ(g_Dungeon.members.size(), 3);
    ASSERT_TRUE(g_pUIHandler->GetUIDunGeon()->IsVisible());

    client.Press(Key::Enter);
    client.Type("/open dungeon");
    client.Press(Key::Enter);
    ASSERT_TRUE(client.AwaitArrival(kDungeonZone));
    ASSERT_TRUE(g_pUIHandler->GetUIDunGeonMission()->IsVisible());
    client.Shot("dungeon");

    // An ASSERT inside a helper leaves only that helper, so this wrapper is what stops the test
    // when a wolf survives.
    ASSERT_NO_FATAL_FAILURE(KillWolves(client));
    client.RunFor(20);  // there is time to gather what lies about
    ASSERT_TRUE(client.AwaitArrival(stand_in::Scene::kValley));
    EXPECT_FALSE(g_Dungeon.onMission || g_pUIHandler->GetUIDunGeonMission()->IsVisible());
    // Going back ends the mission but not the party.
    EXPECT_EQ(g_Dungeon.members.size(), 3);
}
}  // namespace
