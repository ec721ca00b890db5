/*
 * Renders five views of two zones, with a swordsman standing in each, and saves them as pictures,
 * then checks by coordinates where the valley can be walked. Both tests start a TestClient before
 * they use CGameProc::s_pEng, because ZoneScene works on that engine. The picture test also
 * demands that no draw was refused and that the views left the log empty.
 */
#include "base/Random.h"
#include "engine/character/J8Chr.h"
#include "engine/core/Device.h"
#include "procedures/GameProc.h"
#include "tests/support/TestClient.h"
#include "tests/support/TestDevice.h"
#include "tests/support/ZoneScene.h"
#include "world/GameEng.h"

#include <gmock/gmock.h>

namespace
{
// They are single points, which count only in a tiny picture.
void PhotographStars(CJ8Sky& sky)
{
    constexpr Size kTiny{64, 48};
    const gfx::StateScope scope(*g_pD3DDevice);
    g_pD3DDevice->Clear({.color = kBlack});
    g_pD3DDevice->SetViewport({0, 0, kTiny.width, kTiny.height});
    sky.Render();
    // The back buffer is read whole, so it is cut down to the corner that the small viewport
    // covers.
    SaveShot(Cropped(g_pD3DDevice->ReadBackBuffer(), Rect::At({}, kTiny)), "zone-stars");
}
}  // namespace

TEST(Journey, Zone)
{
    TestClient client(TestClient::Screen::Real);
    ASSERT_TRUE(client.Start());
    // Drops what the start has logged, so the check at the end judges only the lines written
    // since.
    client.Log().Clear();
    CGameEng& engine = *CGameProc::s_pEng;

    CJ8Chr person;
    ASSERT_TRUE(person.LoadFromFile("Character\\Chr\\swordsman.j8chr"));
    person.SetAnimation(21);

    struct View
    {
        const char* picture;
        const char* zone;
        int16_t hour;
        int16_t minute;
        Vector2 place;
        // In degrees; it goes through ToRadians before SetYaw.
        float eyeDirection;
    };
    const View views[] = {
        {"zone-noon", "valley", 12, 0, {254, 188}, 170},   {"zone-dusk", "valley", 17, 45, {318, 229}, 100},
        {"zone-night", "valley", 23, 0, {249, 222}, 190},  {"zone-rain", "valley", 15, 30, {265, 150}, 0},
        {"zone-hollow", "hollow", 10, 0, {126, 127}, 265},
    };
    engine.Tilt(-6);  // towards the horizon
    for (const View& view : views)
    {
        // Seeding anew for each view keeps its random numbers independent of the views rendered
        // before it.
        Random::Seed(1);
        ZoneScene scene(engine, view.zone);
        scene.sky.SetDateTime(2003, 6, 17, view.hour, view.minute, 0);
        engine.SetYaw(ToRadians(view.eyeDirection));

        // Long frames let the weather and the trees fade in; short ones then spread the rain.
        for (int frame = 0; frame < 20; ++frame)
        {
            // Twelve steps of 1.0 and eight of 0.1 move the clock on by 12.8 for each view.
            client.GetClock().AdvanceFrame(frame < 12 ? 1.0f : 0.1f);
            scene.Tick(view.place.x, view.place.y, &person);
        }
        scene.Render(&person);
        SaveShot(*g_pD3DDevice, view.picture);
        EXPECT_EQ(g_pD3DDevice->Stats().refusedDraws, 0u) << view.picture;
        // The string_view compares characters; two plain char pointers would compare only
        // addresses.
        if (view.picture == std::string_view("zone-night"))
            PhotographStars(scene.sky);
    }
    EXPECT_THAT(client.Log().Lines(), testing::IsEmpty());
}

TEST(Journey, TheValleyIsWalkableWhereItLooksSo)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    ZoneScene scene(*CGameProc::s_pEng, "valley");

    Vector3 reached;
    EXPECT_TRUE(scene.terrain.TraceWalkable({250, 0, 230}, {336, 0, 230}, reached)) << "over the bridge";
    EXPECT_FALSE(scene.terrain.TraceWalkable({290, 0, 238}, {312, 0, 238}, reached)) << "through the river";
    EXPECT_FALSE(scene.terrain.TraceWalkable({234, 0, 240}, {234, 0, 258}, reached)) << "through a house";
    EXPECT_NEAR(scene.shapes.GetHeight({300, 0, 230}, 100), 11.4f, 0.1f);
    Vector3 eye{300, 13, 235};
    // The bridge is about 11.4 high at x 300, z 230, as checked above, so a line from height 13
    // down to 9 has to pass through it.
    EXPECT_TRUE(scene.shapes.CheckCollision(eye, {300, 9, 227})) << "the eye stays under the bridge";
    EXPECT_TRUE(scene.tiles.GetTileAtWorldPos(250, 230)->Has(tile_flag::kSafeZone));
    EXPECT_FALSE(scene.tiles.GetTileAtWorldPos(232, 292)->Has(tile_flag::kSafeZone));
    EXPECT_NE(scene.shapes.GetPart(1800), nullptr);
}
