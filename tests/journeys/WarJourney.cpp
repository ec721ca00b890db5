/*
 * Sends one player through a series of war zones and checks which windows show there and where he
 * ends up. TravelTo and DefeatRaiders act on the server's side, and the client then runs on for
 * some seconds so that the consequences reach its windows. The zones are visited one after another
 * by the same client, so each part starts from what the one before has left.
 */
#include "net/PacketFields.h"
#include "net/commands/WarCommands.h"
#include "sandbox/server/Script.h"
#include "tests/support/PlayingClient.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{

// The server moves the player, without a request from the client, and the helper returns once the
// client has arrived.
void TravelTo(PlayingClient& client, uint8_t zone)
{
    stand_in::Visit visit(client.server, client.server.Current());
    stand_in::GoToZone(visit, zone);
    ASSERT_TRUE(client.AwaitArrival(zone));
}

void DefeatRaiders(PlayingClient& client)
{
    stand_in::Visit visit(client.server, client.server.Current());
    // The exchange stands first in the condition, so every figure loses its points, whatever its
    // kind. The old value then decides: a monster that had 40 counts as a kill, and one that was
    // already at 0 does not count again.
    for (auto& [sid, figure] : visit.scene.figures)
        if (std::exchange(figure.hp, 0) > 0 && figure.kind == stand_in::Figure::Kind::Monster)
            stand_in::CountWarKill(visit, figure.tableId);
}

// Drawing is slow, so these have a short visit of their own.
void TakePictures()
{
    PlayingClient client(TestClient::Screen::Real);
    ASSERT_NO_FATAL_FAILURE(TravelTo(client, stand_in::kTwoSidedWarZone));
    client.Click("Button_Ok");
    client.OpenByWord("score");
    client.RunFor(2.5);  // until the fight has been called out
    client.Shot("war");
}

// From the guard's offer to the way home.
TEST(Journey, War)
{
    ASSERT_NO_FATAL_FAILURE(TakePictures());

    PlayingClient client;
    ASSERT_NO_FATAL_FAILURE(TravelTo(client, stand_in::kOreWarZone));
    client.Click("area");
    EXPECT_FALSE(g_pUIHandler->GetUIZazaWarNotice()->IsVisible());
    client.RunFor(12);
    EXPECT_TRUE(g_pUIHandler->GetUIZazaHome()->HasMineralScore());

    ASSERT_NO_FATAL_FAILURE(TravelTo(client, stand_in::kTwoSidedWarZone));
    client.RunFor(12);
    EXPECT_TRUE(g_pUIHandler->GetUIWarMap()->IsVisible() && g_pUIHandler->GetUIZazaHome()->IsVisible());
    DefeatRaiders(client);
    client.RunFor(11);
    EXPECT_FALSE(g_pUIHandler->GetUIWarMap()->IsVisible());
    client.Click("Btn_Ok");
    ASSERT_TRUE(client.AwaitArrival(stand_in::Scene::kValley));

    // Its last lord stands where similar zones have their way out.
    ASSERT_NO_FATAL_FAILURE(TravelTo(client, stand_in::kEndlessWarZone));
    client.Click("Button_Ok");
    client.Warp({114, 128});
    client.WalkTo({103, 128});
    // Beyond 105 he has really walked the way from 114 towards 103, so the check of the zone below
    // means something.
    EXPECT_LT(g_pMyPlayer->GetPosition().x, 105);
    client.RunFor(1);
    EXPECT_EQ(g_pMyPlayer->GetZoneId(), stand_in::kEndlessWarZone);

    ASSERT_NO_FATAL_FAILURE(TravelTo(client, stand_in::kRealmZone));
    EXPECT_TRUE(g_pUIHandler->GetUITriWarScore()->IsVisible());
    // A scene made anew for this zone serves as the reference for where the lords have their
    // homes.
    const stand_in::Scene lords = stand_in::Scene::Of(stand_in::kRealmZone);
    for (uint8_t realm = 1; realm <= 5; ++realm)
    {
        // Unlike in TravelTo, the client itself asks to be moved here.
        Send(Request(Command::BattleRealm, BattleRealmSub::Travel).U8(stand_in::kRealmZone).U8(realm));
        client.RunFor(1);
        // Realms count from 1 and NPCs from kFirstNpc, so realm 1 has the first NPC as its lord
        // and realm 5 the one four further on.
        const auto lord = static_cast<uint16_t>(stand_in::Scene::kFirstNpc + realm - 1);
        const Vector3& me = g_pMyPlayer->GetPosition();
        EXPECT_LT(lords.figures.at(lord).home.DistanceTo({me.x, me.z}), 12) << "realm " << int{realm};
    }
}
}  // namespace
