/*
 * Checks where a house may stand and how the mouse takes it from preview to build request. The
 * first test asks FindSite about single cells around the player. The second uses a deed from the
 * inventory, then points, presses and turns the wheel, following the manager from Placing to
 * Turning to inactive. Both work on the global site manager inside a fresh TestWorld.
 */
#include "world/player/HouseSiteMgr.h"

#include "base/ByteWriter.h"
#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "windows/items/ItemUse.h"
#include "windows/shell/UIHandler.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using Mode = CHouseSiteMgr::Mode;

// Three cells by three, on the meadow's sites: cells 111 to 120 by 142 to 149.
constexpr int kCottage = 1;
constexpr int32_t kDeed = 14044;
constexpr int32_t kFreeId = 1999;

class HouseSites : public testing::Test
{
protected:
    HouseSites()
    {
        g_pMyPlayer->SetPosition(OnGround({233, 0, 289}));
        world.Frames(2);
    }

    void PointAt(float x, float z)
    {
        world.MoveMouse(ProjectToScreen(OnGround({x, 0, z})).value().point);
        world.Frames();
    }

    TestWorld world;
    // Declared after world, so the global is read only once the TestWorld has been constructed.
    CHouseSiteMgr& sites = *g_pHouseSiteMgr;
};

TEST_F(HouseSites, AreTheFreeCellsOfTheRightKindWithinTheDiamond)
{
    auto neighbour = std::make_unique<CHouseEntity>();
    neighbour->Create({.sid = 65000, .tid = kCottage, .position = {225, 11, 287}});
    g_pLifeEntityMgr->Add(std::move(neighbour));
    CJ8TileMap& tiles = *g_pTerrain->GetTileMap();
    tiles.GetTile(117, 144)->area = 102;
    tiles.GetTile(126, 150)->area = tiles.GetTile(126, 151)->area = 101;

    sites.StartPreview(kCottage, g_pMyPlayer->GetPosition(), 11);
    // Cells are 2 units wide, so the player at 233, 289 stands on 116, 144. Cell 126, 150 is 10 +
    // 6 = 16 steps away and allowed, while 126, 151 is 17 away and refused despite the same area.
    // Cell 113, 144 lies under the neighbour, whose three by three cells centre on 112, 143.
    // INT32_MIN must be refused although a plain subtraction would overflow.
    const std::pair<Point, bool> cases[] = {
        {{116, 144}, true}, {{117, 144}, false}, {{110, 147}, false}, {{113, 144}, false},
        {{114, 144}, true}, {{126, 150}, true},  {{126, 151}, false}, {{INT32_MIN, 0}, false},
    };
    for (const auto& [cell, allowed] : cases)
        EXPECT_EQ(sites.FindSite(cell) != nullptr, allowed) << cell.x << ", " << cell.y;
}

TEST_F(HouseSites, OnePressPlacesAndAnotherBuilds)
{
    ItemTableRow& shed = g_pTableMgr->items.Add(kFreeId);
    shed.kind = item_kind::kHouse;
    shed.houseId = 90;
    g_OwnHouse = {.id = 1, .taxWeek = 1, .clickedId = 5};
    Messages messages;
    UseItem(ItemAt(11, kFreeId));
    EXPECT_THAT(messages.Take(), testing::ElementsAre("Furniture can only stand at your own house."));
    g_OwnHouse.clickedId = 1;
    UseItem(ItemAt(11, kFreeId));
    EXPECT_THAT(messages.Take(), testing::ElementsAre("This house cannot be built here."));

    g_pMyPlayer->AddInvenItem(ItemAt(11, kDeed));
    UseItem(ItemAt(11, kDeed));
    // This is cell 116, 149, in the last row of sites, so a house three cells deep would reach
    // into row 150.
    PointAt(232.5f, 299.5f);
    world.MouseDown();
    world.MouseUp();
    EXPECT_EQ(sites.GetMode(), Mode::Placing) << "its back would overhang the sites";

    PointAt(234.3f, 293.7f);
    const Point spot = ProjectToScreen(OnGround({234.3f, 0, 293.7f})).value().point;
    world.MouseDown();
    world.Frames(3);
    world.MouseUp();
    // The second press of a double click must not count as the press that builds, or the player
    // would never get to turn the house.
    world.Post(platform::MouseButtonEvent{.down = true, .position = spot, .doubleClick = true});
    world.MouseUp();
    ASSERT_EQ(sites.GetMode(), Mode::Turning) << "after a double click too";

    world.Wheel(2);
    world.Frames();
    const float angle = sites.GetPreview()->GetYaw();
    const float height = sites.GetPreview()->GetPosition().y;
    // That is 5 degrees in radians.
    EXPECT_NEAR(angle, 0.0872665, 1e-6);
    EXPECT_NEAR(sites.GetPreview()->Model().GetMatrix().Row(2).x, std::sin(angle), 1e-6)
        << "turned on screen";
    EXPECT_NEAR(height, 11.02, 0.05);

    world.TakeRequests();
    world.MouseDown();
    world.MouseUp();
    // 0B is 11, the slot of the deed. The position sent is not the pointed spot but the centre of
    // its cell: 234.3 and 293.7 lie in cell 117, 146, whose centre is 235, 293.
    EXPECT_THAT(world.TakeRequests(),
                testing::Contains("AC020B000000" +
                                  ToHex(ByteWriter().F32(angle).F32(235).F32(height).F32(293).Data())));
    EXPECT_FALSE(sites.IsActive());
}
}  // namespace
