#include "tests/journeys/gallery/Gallery.h"
#include "tests/support/TestWorld.h"
#include "windows/maps/UIBFOption.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/shell/UIHandler.h"
#include "world/Dungeon.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{
void JoinDungeon(TestWorld& world)
{
    constexpr int kMembers = 20;
    g_Dungeon.entered = true;
    for (int i = 0; i < kMembers; ++i)
    {
        const int sid = 100 + i;
        world.AddPlayer(sid,
                        TestWorld::Near(static_cast<float>(i % 5 * 12 - 24), static_cast<float>(i / 5 * 10)));
        g_Dungeon.members.push_back({.id = 1000 + sid, .name = fmt::format("Member {}", i)});
    }
}

TEST(Journey, GalleryOfMaps)
{
    TestWorld world(TestClient::Screen::Real);
    JoinDungeon(world);
    CUIMapMax& zoneMap = *g_pUIHandler->GetUIMapMax();
    CUIWorldMap& worldMap = *g_pUIHandler->GetUIWorldMap();
    for (const Size screen : {Size{800, 600}, Size{1920, 1080}})
    {
        world.SetScreenSize(screen);
        const auto show = [&](std::string_view name, CJ8UIBase& window) {
            world.Frames(2);
            EXPECT_EQ(window.GetRegion().Intersection({0, 0, screen.width, screen.height}),
                      window.GetRegion());
            PhotographArea(fmt::format("{}_{}", name, screen.width), window.GetRegion());
            window.SetVisible(false);
        };

        g_pMyPlayer->m_byGMMode = GMMode::None;
        zoneMap.SetVisible(true);
        world.Click(zoneMap.GetChildByID("tree_info_1")->GetPos() + Point{40, 63});
        show("zone_map", zoneMap);

        g_pMyPlayer->m_byGMMode = GMMode::Visible;
        zoneMap.SetVisible(true);
        world.Click(*zoneMap.GetChildByID("GMUI")->GetChildByID("Button_1"));
        for (const char* name : {"Sora", "Daon"})
            world.Receive(
                fmt::format("85 25 04 '{}' 01 0A000000 CDCCF742 00003643 65000000 35 02 1400 1E00 0A000000"
                            "0C000000 0E000000 28000000 3C000000 08000000",
                            name));
        world.Click(zoneMap.GetChildByID("tree_info_0")->GetPos() + Point{40, 27});
        show("zone_map_staff", zoneMap);

        g_pUIHandler->ShowWorldMap();
        worldMap.SetGameMode(false);
        world.MoveMouse(worldMap.GetChildByID("Image2_3")->GetRegion().Center());
        show("world_map", worldMap);
        worldMap.SetWarpMode(false);
        worldMap.SetVisible(true);
        world.Click(*worldMap.GetChildByID("Image2_2"));
        show("world_map_zone", worldMap);

        CUIBFOption& options = *g_pUIHandler->GetUIBFOption();
        options.SetVisible(true);
        show("battle_options", options);
    }
    g_Dungeon = {};
    EXPECT_THAT(world.Log().LinesWith("Load Fail"), testing::IsEmpty());
}
}  // namespace
