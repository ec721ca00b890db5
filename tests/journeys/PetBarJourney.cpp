/*
 * Brings a pet out of the bag, gives it orders from its bar, then sends it away and calls it back.
 * Each click is checked twice, by the change in the game and by the request that went to the
 * server.
 */
#include "tests/support/PlayingClient.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnPet.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"

#include <gmock/gmock.h>

TEST(Journey, PetsTakeOrdersFromTheirBar)
{
    constexpr int kFoxSlot = 13;
    PlayingClient client(TestClient::Screen::Real);
    client.Press(platform::Key::I);
    client.Click(*OwnIconAt(kFoxSlot), platform::MouseButton::Right);
    client.Press(platform::Key::I);
    ASSERT_TRUE(client.RunUntil([] { return g_OwnPet.isOut && g_pPetMgr->FindBySlot(0); }));
    client.TakeRequests();

    // Good until the pet is sent away; after that it has to be looked up again, as the last wait
    // does.
    const CPet* fox = g_pPetMgr->FindBySlot(0);
    for (const auto& order : {std::pair{"btn_3", PetMode::Follow},
                              {"btn_1", PetMode::Assist},
                              {"btn_0", PetMode::Defend},
                              {"btn_2", PetMode::Hunt}})
    {
        client.Click(order.first);
        EXPECT_TRUE(client.RunUntil([&] { return fox->GetMode() == order.second; }, 1)) << order.first;
    }
    // Order and additional requests do not matter here, as long as the four orders were sent.
    EXPECT_THAT(client.TakeRequests(),
                testing::IsSupersetOf({"51050003", "51050001", "51050000", "51050002"}));
    client.MoveMouse(client.Find("Progress_0", g_pUIHandler->GetUIPetStateNew())->GetPos() + Point{20, 5});
    client.Shot("pet-bar");

    client.Click("btn_call");
    ASSERT_TRUE(client.RunUntil([] { return !g_OwnPet.isOut; }, 1));
    EXPECT_FALSE(client.Find("btn_0"));
    // The same button sends away and calls back, so the second click comes well after the first.
    client.RunFor(1.5);
    client.Click("btn_call");
    ASSERT_TRUE(client.RunUntil([] { return g_OwnPet.isOut && g_pPetMgr->FindBySlot(0); }, 1));
    EXPECT_THAT(client.TakeRequests(), testing::IsSupersetOf({"5102", "5101"}));
}
