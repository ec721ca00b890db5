/*
 * Brings the client into the valley while it is constructed, then offers actions there. GiveItem,
 * OpenByWord and Warp act on the server's side and run frames so that the client takes in the
 * result, while ClickInWorld, WalkTo and ChooseInSystemMenu go through the mouse as a player
 * would.
 */
#include "tests/support/PlayingClient.h"

#include "net/EntryWait.h"
#include "procedures/GameProcMain.h"
#include "sandbox/server/Handlers.h"
#include "sandbox/server/Script.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

PlayingClient::PlayingClient(Screen screen, std::optional<Size> screenSize,
                             std::optional<stand_in::Character> character)
    : OnlineClient(screen)
{
    if (character)
    {
        server.account = {};
        server.account.Add(std::move(*character));
    }
    // Has to come before Start, since SetScreenSize fails the test once the application exists.
    if (screenSize)
        SetScreenSize(*screenSize);
    // The road into the world is noted by the journeys about it.
    const auto onRequest = std::exchange(server.onRequest, {});
    // The chain stops at the first step that fails, so none runs on a screen that was not reached.
    if (!Start() || !LogIn() || !ChooseServer() || !EnterWorld() || !AwaitArrival(stand_in::Scene::kValley))
        throw std::runtime_error("the client did not get into the world");
    server.onRequest = onRequest;
}

void PlayingClient::GiveItem(uint16_t slot, const stand_in::Item& item)
{
    stand_in::Visit(server, server.Current()).Do([&](stand_in::Visit& visit) {
        visit.character.items[slot] = item;
        stand_in::ShowSlot(visit, slot);
    });
    Frames(2);
}

void PlayingClient::OpenByWord(std::string_view word)
{
    stand_in::Visit visit(server, server.Current());
    EXPECT_TRUE(stand_in::OpenByWord(visit, word)) << word;
    Frames(3);
}

bool PlayingClient::AwaitArrival(int zone)
{
    // g_bInMainGame is asked first, before the player and the entity manager are used.
    const bool arrived = RunUntil([zone] {
        return g_bInMainGame && g_pMyPlayer->GetZoneId() == zone && g_EntryWait.IsWorldShown() &&
               g_pLifeEntityMgr->Find(stand_in::Scene::kFirstNpc);
    });
    RunFor(1);
    return arrived;
}

void PlayingClient::Warp(stand_in::Place place)
{
    // The server's own record is moved along with the client, so that both agree on the place.
    OnServer().place = place;
    server.Send(stand_in::Body(stand_in::kPlaced).F32(place.x).F32(place.z));
    RunFor(0.5);
}

void PlayingClient::ClickInWorld(const Vector3& point)
{
    CGameEng& engine = *CGameProc::s_pEng;
    const auto headingOf = [](const Vector3& way) { return std::atan2(way.x, way.z); };
    const Vector3 view = engine.GetCamera().GetDirection();
    // Headings are angles from the z axis, so a way of (1, 0, 0) is a quarter turn. The camera is
    // turned by the difference between the heading wanted and the present one.
    engine.Turn(headingOf(point - g_pMyPlayer->GetPosition()) - headingOf(view));
    // The point is projected only after these frames, with the camera already turned.
    Frames(2);

    const std::optional<ScreenSpot> spot = ProjectToScreen(point);
    ASSERT_TRUE(spot);
    Click(spot->point);
}

void PlayingClient::WalkTo(stand_in::Place place)
{
    ClickInWorld(OnGround({place.x, 0, place.z}));
    // RunUntil asks before it runs a frame, so this relies on the frames of the click having set
    // the character going.
    EXPECT_TRUE(RunUntil([] { return !g_pMyPlayer->IsBusy(); }, 20));
}

void PlayingClient::ChooseInSystemMenu(int entry)
{
    Click(fmt::format("Button_{}", entry));
}
