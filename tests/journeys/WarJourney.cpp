#include "sandbox/server/Script.h"
#include "tests/support/PlayingClient.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/shell/UIHandler.h"

#include <gtest/gtest.h>

namespace
{
constexpr uint8_t kOreZone = 235;
constexpr uint8_t kWarZone = 249;

void TravelTo(PlayingClient& client, uint8_t zone)
{
    stand_in::Visit visit(client.server, client.server.Current());
    stand_in::GoToZone(visit, zone);
    ASSERT_TRUE(client.AwaitArrival(zone));
}

TEST(Journey, War)
{
    PlayingClient client(TestClient::Screen::Real);
    ASSERT_NO_FATAL_FAILURE(TravelTo(client, kOreZone));
    client.OpenByWord("notice");
    client.Click("area");
    EXPECT_FALSE(g_pUIHandler->GetUIZazaWarNotice()->IsVisible());

    ASSERT_NO_FATAL_FAILURE(TravelTo(client, kWarZone));
    client.OpenByWord("start");
    client.Click("Button_Ok");
    client.OpenByWord("war-map");
    client.RunFor(2.5);  // until the fight has been called out
    EXPECT_TRUE(g_pUIHandler->GetUIWarMap()->IsVisible() && g_pUIHandler->GetUIZazaHome()->IsVisible());
    client.Shot("war-map");
    client.OpenByWord("ranking");
    EXPECT_FALSE(g_pUIHandler->GetUIWarMap()->IsVisible());
    client.Shot("war-result");
    client.Click("Btn_Ok");

    client.OpenByWord("three");
    EXPECT_TRUE(g_pUIHandler->GetUITriWarScore()->IsVisible());
}
}  // namespace
