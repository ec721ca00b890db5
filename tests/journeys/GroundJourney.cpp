/*
 * Lays three money piles of different grades on the ground, opens the preview of a house site
 * beside them, and takes one picture of both with Left Alt held down. At the end the site manager
 * must know a site at the place asked for.
 */
#include "tests/support/TestWorld.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
TEST(Journey, LootAndAHouseSiteOnTheMeadow)
{
    constexpr int kCottage = 1;
    TestWorld world(TestClient::Screen::Real);
    g_pMyPlayer->SetPosition(OnGround({232, 0, 283}));
    for (const uint8_t grade : {item_grade::kNoSockets, item_grade::kFine, item_grade::kSuperior})
    {
        // Piles lie 1.5 apart for each step of grade: kNoSockets is at x 230, and a grade two
        // higher would be at 233.
        const Vector3 at =
            OnGround({230.0f + 1.5f * static_cast<float>(grade - item_grade::kNoSockets), 0, 281});
        auto item = std::make_unique<CDropedItem>();
        item->Setup({.dropId = grade,
                     .itemId = ItemInstance::kMoneyPileId,
                     .grade = grade,
                     .posX = at.x,
                     .posZ = at.z,
                     .posY = at.y},
                    false, kNoSid);
        g_pDropedItemMgr->Add(std::move(item));
    }
    world.KeyDown(platform::Key::LeftAlt);
    g_pHouseSiteMgr->StartPreview(kCottage, OnGround({237, 0, 295}), 11);

    world.MoveMouse({720, 300});
    world.GetClock().AdvanceFrame(1);  // the items fade in
    g_pDropedItemMgr->TickAll();
    world.Frames(3);
    world.Shot("ground");
    EXPECT_NE(g_pHouseSiteMgr->FindSite({116, 144}), nullptr);
}
}  // namespace
