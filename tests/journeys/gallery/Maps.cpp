/*
 * Photographs the zone map, the world map and the battle options at a small and a large screen
 * size, and checks that each window lies wholly on the screen. It plays through a PlayingClient
 * instead of a Gallery, so it has its own show step and looks for failed loads in the log itself.
 */
#include "tests/journeys/gallery/Gallery.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestWorld.h"
#include "windows/maps/UIBFOption.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/shell/UIHandler.h"
#include "world/Dungeon.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{
// Puts twenty players in a grid of five columns and four rows around the player and makes them
// dungeon members. For i = 7 the offsets are 2 * 12 - 24 = 0 and 1 * 10 + 15 = 25. The member
// takes its id from the record's tid, so that it matches the character added just before. A client
// has to be running.
void FillDungeon()
{
    constexpr int kMembers = 20;
    g_Dungeon.room.leader = DungeonRoom::Leader::Other;
    for (int i = 0; i < kMembers; ++i)
    {
        const int sid = 3000 + i;
        const PlayerAppearInfo player = TestWorld::PlayerRecord(
            sid, TestWorld::Near(static_cast<float>(i % 5 * 12 - 24), static_cast<float>(i / 5 * 10 + 15)));
        g_pLifeEntityMgr->AddOrUpdatePlayer(player);
        g_Dungeon.members.push_back({.id = player.tid, .name = player.name});
    }
}

void ShowMaps(Size screen)
{
    // A game master, for whom the maps have more to show.
    PlayingClient client(TestClient::Screen::Real, screen, stand_in::Veteran());
    const auto show = [&](std::string_view name, CJ8UIBase& window) {
        client.Frames(2);
        // A failure here leaves the lambda but not ShowMaps; the macro around the call in the test
        // notices it.
        ASSERT_TRUE(window.IsVisible()) << name;
        EXPECT_EQ(window.GetRegion().Intersection({0, 0, screen.width, screen.height}), window.GetRegion());
        // The width in the name keeps the second screen size from overwriting the pictures of the
        // first.
        PhotographArea(fmt::format("{}_{}", name, screen.width), window.GetRegion());
        window.SetVisible(false);
    };

    CUIMapMax& zoneMap = *g_pUIHandler->GetUIMapMax();
    zoneMap.SetVisible(true);
    client.Click(*zoneMap.GetChildByID("GMUI")->GetChildByID("Button_1"));
    client.Frames(2);
    client.Click(zoneMap.GetChildByID("tree_info_0")->GetPos() + Point{40, 27});
    show("zone_map_staff", zoneMap);

    // From here on the player is an ordinary one, so the staff picture has to come first.
    g_pMyPlayer->m_byGMMode = GMMode::None;
    FillDungeon();
    zoneMap.SetVisible(true);
    client.Click(zoneMap.GetChildByID("tree_info_1")->GetPos() + Point{40, 63});
    show("zone_map", zoneMap);
    // Without this the second screen size would add its twenty members to the first twenty.
    g_Dungeon = {};

    CUIWorldMap& worldMap = *g_pUIHandler->GetUIWorldMap();
    g_pUIHandler->ShowWorldMap();
    worldMap.SetGameMode(false);
    client.MoveMouse(worldMap.GetChildByID("Image2_3")->GetRegion().Center());
    show("world_map", worldMap);
    worldMap.SetWarpMode(false);
    worldMap.SetVisible(true);
    client.Click(*worldMap.GetChildByID("Image2_2"));
    show("world_map_zone", worldMap);

    CUIBFOption& options = *g_pUIHandler->GetUIBFOption();
    options.SetVisible(true);
    show("battle_options", options);
    EXPECT_THAT(client.Log().LinesWith("Load Fail"), testing::IsEmpty());
}

TEST(Journey, GalleryOfMaps)
{
    for (const Size screen : {Size{800, 600}, Size{1920, 1080}})
        ASSERT_NO_FATAL_FAILURE(ShowMaps(screen));
}
}  // namespace
