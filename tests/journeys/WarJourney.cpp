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

void Open(PlayingClient& client, std::string_view what)
{
    stand_in::Visit visit(client.server, client.server.Current());
    ASSERT_TRUE(stand_in::OpenByWord(visit, what));
    client.Frames(3);
}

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
    Open(client, "notice");
    client.Click("area");
    EXPECT_FALSE(g_pUIHandler->GetUIZazaWarNotice()->IsVisible());

    ASSERT_NO_FATAL_FAILURE(TravelTo(client, kWarZone));
    Open(client, "start");
    client.Click("Button_Ok");
    Open(client, "war-map");
    client.RunFor(2.5);  // until the fight has been called out
    EXPECT_TRUE(g_pUIHandler->GetUIWarMap()->IsVisible() && g_pUIHandler->GetUIZazaHome()->IsVisible());
    client.Shot("war-map");
    Open(client, "ranking");
    EXPECT_FALSE(g_pUIHandler->GetUIWarMap()->IsVisible());
    client.Shot("war-result");
    client.Click("Btn_Ok");

    Open(client, "three");
    EXPECT_TRUE(g_pUIHandler->GetUITriWarScore()->IsVisible());
}
}  // namespace
