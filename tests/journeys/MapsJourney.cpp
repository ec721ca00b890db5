/*
 * Drives the map windows by key and mouse, as a player would. The zone map's list leads from a
 * drop to the monster's lair, and a click there makes the player walk by himself. Further presses
 * of M switch to the world map and close it, and clicks on one picture there are tried with too
 * little and then enough money for a journey.
 */
#include "tests/support/PlayingClient.h"
#include "ui/J8UITree.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/shell/UIHandler.h"
#include "world/Party.h"
#include "world/WorldChannel.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
using Key = TestClient::Key;

// Selects monsters of the list until one leaves that item, and gives the middle of where it lives.
std::optional<Point> FindMonsterThatDrops(PlayingClient& client, const CUIMapMax& map, std::string_view item)
{
    // Row 1 is clicked 18 + 9 = 27 pixels below the tree's position, which is the middle of that
    // row; row 0 is left out.
    constexpr int kRowHeight = 18;
    const CJ8UIBase& tree = *map.GetChildByID("tree_info_1");
    const CJ8UIBase& drops = *map.GetChildByID("item_search");
    for (int row = 1; row <= 3; ++row)
    {
        client.Click(tree.GetPos() + Point{40, row * kRowHeight + kRowHeight / 2});
        for (const CJ8UIBase* drop : drops.GetChildren())
        {
            const auto* name = drop->GetChildByID<CJ8UIString>("sz_item");
            if (drop->IsVisible() && name && name->GetString() == item)
                return map.GetChildByID("image_region_0")->GetRegion().Center();
        }
    }
    return std::nullopt;
}

TEST(Journey, Maps)
{
    PlayingClient client(TestClient::Screen::Real);
    // The members must already have a first entry, which is overwritten here.
    g_Party.members.front() = {
        .id = 1, .name = "Sora", .zone = 2, .channel = *g_WorldChannel.channel, .x = 300, .z = 260};
    client.Press(Key::M);
    const CUIMapMax& zoneMap = *g_pUIHandler->GetUIMapMax();
    ASSERT_TRUE(zoneMap.IsVisible());
    const std::optional<Point> lair = FindMonsterThatDrops(client, zoneMap, "Wolf Fang");
    ASSERT_TRUE(lair);
    client.Click(*lair);
    client.RunFor(4);
    EXPECT_TRUE(g_pMyPlayer->m_autoMove.IsAutoMoving());
    client.Shot("zone-map");
    EXPECT_TRUE(client.RunUntil([] { return !g_pMyPlayer->m_autoMove.IsAutoMoving(); }, 60));
    EXPECT_LT(g_pMyPlayer->GetPosition().FlatDistance({232, 0, 293}), 12);

    client.Press(Key::M);
    const CUIWorldMap& worldMap = *g_pUIHandler->GetUIWorldMap();
    ASSERT_TRUE(worldMap.IsVisible() && !zoneMap.IsVisible());
    client.Click(*worldMap.GetChildByID("Image2_3"));  // only looks
    client.Frames(3);
    client.Press(Key::M);
    ASSERT_FALSE(worldMap.IsVisible());

    client.OnServer().money = 100;
    // The amount is eight bytes, lowest first: 64 hex is 100, the same as the server's side was
    // just given, so both agree before the click.
    client.Receive("57 0B 6400000000000000");
    client.Receive("50 01");
    client.Click(*worldMap.GetChildByID("Image2_3"));
    EXPECT_EQ(client.MessageBoxText(), "");
    client.Shot("world-map");

    client.OnServer().money = 5000;
    // 88 13 read lowest byte first is 1388 hex, or 5000.
    client.Receive("57 0B 8813000000000000");
    client.Click(*worldMap.GetChildByID("Image2_3"));
    client.RunFor(0.6);
    client.Click("Button_OK");
    ASSERT_TRUE(client.AwaitArrival(3));
    // The fare itself is not fixed here: something must have been paid, and both sides must have
    // counted the same.
    EXPECT_LT(g_pMyPlayer->m_llMoney, 5000);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, client.OnServer().money);
    g_Party = {};
}
}  // namespace
