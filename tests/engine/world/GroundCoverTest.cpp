/*
 * Loads hand-written byte files into the river, the grass and the map's lamps, then checks the
 * recorded draws or the device's lights. The base fixture aims the camera, zeroes the global frame
 * time and records what reaches the device; the derived fixtures add the object and the ground it
 * needs. A test usually goes through ground::Load, sets g_fFrameTime or a focus, renders and reads
 * the result. The log collects lines for the whole test, so checks that a message is absent depend
 * on their place in the sequence.
 */
#include "base/Clock.h"
#include "base/Random.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/MapDynLightMgr.h"
#include "tests/engine/core/Records.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

namespace
{
class OnTheGround : public testing::Test
{
protected:
    OnTheGround()
    {
        ground::LookAt({2, 10, -20}, {2, 0, 2});
        // The frame time is a global that outlives the engine, so a value left by an earlier test
        // would move the animations here.
        g_fFrameTime = 0;
    }

    static void AddTexture(const std::string& name)
    {
        ground::SaveTexture("World\\Env\\" + name, {1, 1}, {kWhite});
    }

    static const gfx::Texture* TextureOf(const std::string& name)
    {
        return CJ8Mng<J8Texture>::Of(ResourceSet::Zone).Get("World\\Env\\" + name)->Get();
    }

    // The recorder takes the engine's device, so it has to be declared after the engine and is
    // destroyed before it.
    TempInstallation installation;
    TestEngine engine;
    DrawRecorder recorder{engine.Device()};
    LogCapture log;
};

class River : public OnTheGround
{
protected:
    // Two corners a side, so one tile; the tile map is larger and all water.
    static constexpr const char* kFile = "01000000 02000000  0000803F 11111180  00000040 22222280"
                                         "00004040 33333380  00008040 44444480";

    River()
    {
        tiles.Create(4);
        for (int n = 0; n < 16; ++n)
            tiles.GetTile(n / 4, n % 4)->value = tile_value::kWater;
        ground::Load(terrain, ground::Flat(33).I32(0).Data(), CJ8Terrain::Mode::Simple);
        terrain.SetTileMap(&tiles);
    }

    // The terrain is given the tile map's address and the river the terrain's; in this order each
    // is destroyed before the object it points to.
    CJ8TileMap tiles;
    CJ8Terrain terrain;
    CJ8River2 river;
};

TEST_F(River, CoversTheWaterTilesWithinSight)
{
    ASSERT_TRUE(ground::Load(river, Hex(kFile)));
    EXPECT_TRUE(log.Contains("CJ8River2::texture load failed"));
    river.SetTerrain(&terrain);
    river.Render();

    ASSERT_EQ(recorder.draws.size(), 1u);
    const auto vertices = recorder.draws[0].Vertices<gfx::NormalColorUvVertex>();
    ASSERT_EQ(vertices.size(), 4u);
    // The corner records run along z first: the second (height 2) lies at z = 2 and the third
    // (height 3) at x = 2. Its colour bytes 33 33 33 80 read as 0x80333333.
    EXPECT_THAT(vertices[1].position, IsAt(0, 2, 2));
    EXPECT_THAT(vertices[3].position, IsAt(2, 3, 0));
    EXPECT_EQ(vertices[3].color, 0x80333333);
    EXPECT_EQ(vertices[3].uv, (Vector2{0.2f, 0}));

    // The tile spans x from 0 to 2. With a sight of 20 a focus at x = 21 adds a second draw, while
    // at x = 22 the count stays at two.
    terrain.SetSightDistance(20);
    terrain.Tick({21, 0, 0});
    river.Render();
    EXPECT_EQ(recorder.draws.size(), 2u) << "just within sight";
    terrain.Tick({22, 0, 0});
    river.Render();
    terrain.Tick({});
    // Back at the origin the tile is near enough again, so only its new value can keep the draw
    // away; the terrain is set again after the change.
    tiles.GetTile(0, 0)->value = tile_value::kStillWater;
    river.SetTerrain(&terrain);
    river.Render();
    EXPECT_EQ(recorder.draws.size(), 2u);

    ByteWriter saved;
    river.Save(saved);
    EXPECT_EQ(saved.Data(), Hex(kFile));
}

TEST_F(River, AMissingFrameShowsTheFirstOne)
{
    AddTexture("caust00.dxt");
    AddTexture("caust03.dxt");
    ASSERT_TRUE(ground::Load(river, Hex(kFile)));
    river.SetTerrain(&terrain);

    // The times add up. At 15 frames a second 0.21 s gives frame 3, and 0.28 s gives frame 4,
    // which has no texture. Another 31 frames lead to 35, which fits frame 3 in a cycle of 32. A
    // negative step must still end on a frame that can be shown.
    const std::pair<float, const char*> steps[] = {
        {0.21f, "caust03.dxt"}, {0.07f, "caust00.dxt"}, {31 / 15.0f, "caust03.dxt"}, {-1, "caust00.dxt"}};
    for (const auto& [seconds, shown] : steps)
    {
        g_fFrameTime = seconds;
        river.Render();
        EXPECT_EQ(recorder.draws.back().state.stages[0].texture, TextureOf(shown)) << seconds;
    }
}

TEST_F(River, RefusesAnotherVersion)
{
    EXPECT_FALSE(ground::Load(river, Hex("0100")));
    // This has to come before the next load, which does log the message.
    EXPECT_FALSE(log.Contains("Old File Format")) << "a cut file is damaged, not old";
    EXPECT_FALSE(ground::Load(river, Hex("03000000 00000000")));
    EXPECT_TRUE(log.Contains("Old File Format,(Latest:1, This:3)"));
    EXPECT_FALSE(ground::Load(river, Hex("01000000 02000000 0000803F")));
    EXPECT_TRUE(ground::Load(river, Hex("01000000 00000000")));
}

class Grass : public OnTheGround
{
protected:
    Grass() { AddTexture("a.dxt"); }

    // A map of one tile with one tuft, 2 wide and 1 high, that swings by up to 0.99 in 2 seconds.
    static ByteWriter OneTuft(int version)
    {
        // A negative first number is the version; without one the file starts with the map's size.
        // The name fields and padding take 160, 176 or 180 bytes for versions 0, -1 and -2, and
        // the two sway values follow the tuft only in negative versions.
        ByteWriter file;
        if (version < 0)
            file.I32(version);
        file.I32(1).I32(0).I32(1).I32(7).FixedText("a.dxt", 80).Zeros(version < 0 ? 96 : 80);
        file.Zeros(version < -1 ? 4 : 0).I32(1).F32(1).F32(0).F32(1).F32(2).F32(1).I32(7);
        if (version < 0)
            file.F32(50).F32(2);
        return file;
    }

    // The span points into the recorder's first draw, so the next call, which clears the draws,
    // ends its validity. The alpha primitive manager renders last, so that what the grass hands it
    // is recorded before the result is read.
    std::span<const GrassTuft::Vertex> Frame(float seconds, Point center = {})
    {
        g_fFrameTime = seconds;
        recorder.draws.clear();
        grass.UpdateWindow(center);
        grass.Render();
        CJ8AlphaPrimitiveMgr::Render();
        return recorder.draws.empty() ? std::span<const GrassTuft::Vertex>()
                                      : recorder.draws[0].Vertices<GrassTuft::Vertex>();
    }

    CJ8GrassMng grass;
};

TEST_F(Grass, OnlyTheNewerFilesSway)
{
    for (const int version : {0, -1, -2})
    {
        // No turn; then the first top's target lies 0.8 along x, 0.1 up and 0.21 against z.
        Random::Script({90, 180, 20, 121});
        ASSERT_TRUE(ground::Load(grass, OneTuft(version).Data())) << version;
        // This frame takes no time, so the next one alone moves the tops. One second of two is
        // half the way: from (0, 1, 1) by half of (0.8, 0.1, -0.21) to (0.4, 1.05, 0.895). The
        // feet stay where they are.
        Frame(0);
        const auto vertices = Frame(1);

        ASSERT_EQ(vertices.size(), 8u) << version;
        const Vector3 top = version < 0 ? Vector3{0.4f, 1.05f, 0.895f} : Vector3{0, 1, 1};
        EXPECT_THAT(vertices[0].position, IsAt(top.x, top.y, top.z)) << version;
        EXPECT_THAT(vertices[3].position, IsAt(0, 0, 1)) << version;
        EXPECT_THAT(vertices[6].position, IsAt(1, 0, 2)) << version;
    }

    for (int n = 0; n < 20; ++n)
        EXPECT_LT(Frame(60)[0].position.Distance({0, 1, 1}), 5) << "long frames must not throw it about";
}

TEST_F(Grass, DrawsTheTuftsOfTheWindowFromBackToFront)
{
    ByteWriter file;
    file.I32(2).I32(0).I32(2).I32(7).FixedText("a.dxt", 160).I32(8).FixedText("missing.dxt", 160);
    const auto tuft = [&](float x, float z, int kind) { file.F32(x).F32(0).F32(z).F32(1).F32(1).I32(kind); };
    // Each of the map's four tiles has its own count: four tufts, none, none, and one.
    file.I32(4);
    tuft(1, 0, 8);  // no texture yet
    tuft(1, 0.1f, 7);
    tuft(1, 0.2f, 8);  // borrows the one before
    tuft(1, -40, 7);   // behind the camera
    file.I32(0).I32(0).I32(1);
    tuft(3, 3.9f, 7);
    ASSERT_TRUE(ground::Load(grass, file.Data()));

    // The first draw is the far tile's single tuft, with 8 vertices. The second holds the two
    // drawable tufts of the near tile, 12 indices each.
    EXPECT_EQ(Frame(0).size(), 8u);
    ASSERT_EQ(recorder.draws.size(), 2u);
    EXPECT_EQ(recorder.draws[1].indices.size(), 24u);
    EXPECT_EQ(recorder.draws[1].state.stages[0].texture, TextureOf("a.dxt"));

    // The smaller radius leaves out the far tile, so the first draw is now the near tile's pair
    // with 16 vertices.
    grass.SetRadius(1);
    EXPECT_EQ(Frame(0).size(), 16u);
    // One step of the radius beyond either of these centres no longer fits an int; the window must
    // still come out empty.
    EXPECT_TRUE(Frame(0, {INT_MAX, INT_MIN}).empty());
    grass.UpdatePatchWindow({-1, -1}, {0, 0, 2, 1});
    EXPECT_EQ(grass.GetWindow(), (Rect{0, 0, 2, 0}));
}

TEST_F(Grass, AMissingOrDamagedFileLeavesNone)
{
    Bytes cut = OneTuft(-2).Data();
    cut.pop_back();
    platform::SaveFile("cut.grs", cut);
    for (const char* name : {"none.grs", "cut.grs"})
    {
        // Each failed load empties the grass, so tufts are loaded anew to give the next failure
        // something to remove.
        ASSERT_TRUE(ground::Load(grass, OneTuft(-2).Data()));
        EXPECT_FALSE(grass.LoadFromFile(name));
        EXPECT_TRUE(log.Contains(name));
        EXPECT_TRUE(Frame(0).empty());
    }
    EXPECT_FALSE(log.Contains("File load failed"));

    // A map size of zero is logged but accepted, whereas -1, here after version -1, is refused.
    EXPECT_TRUE(ground::Load(grass, Hex("00000000 00000000 00000000")));
    EXPECT_TRUE(log.Contains("m_nMapSize isn't correct."));
    EXPECT_FALSE(ground::Load(grass, Hex("FFFFFFFF FFFFFFFF 00000000 00000000 00000000")));
}

TEST_F(OnTheGround, TheNearestLampsGetTheDevicesLights)
{
    ByteWriter file;
    file.I32(8);
    for (const float x : {270.0f, 200.0f, 240.0f, 210.0f, 250.0f, 220.0f, 100.0f, 230.0f})
        file.F32(x).F32(2).F32(9).F32(1).F32(0.5f).F32(0).F32(12);
    CMapDynLightMgr lights;
    ASSERT_TRUE(ground::Load(lights, file.Data()));

    const auto lampsAround = [&](float x) {
        lights.SetFocus({x, 0, 9}, 50);
        lights.Update({x, 0, 9});
        lights.Render();
        std::vector<float> places;
        // Counting stops at the first light that is off, so the lamps must fill the shared lights
        // without a gap.
        for (size_t index = CJ8LightRegistry::kFirstSharedLight; engine.Device().IsLightEnabled(index);
             ++index)
            places.push_back(engine.Device().Lights()[index].position.x);
        return places;
    };
    // From 254 the distances are 4, 14, 16, 24 and 34. The lamp at 210 is 44 away and within the
    // radius of 50, but comes sixth and gets no light.
    EXPECT_THAT(lampsAround(254), testing::ElementsAre(250, 240, 270, 230, 220));
    EXPECT_THAT(lampsAround(90), testing::ElementsAre(100));
    // With size 0 the lamp at 270 drops out although it is only 15 away; those at 250 and 240 are
    // 35 and 45 away.
    lights.SetLightMapSize(0);
    EXPECT_THAT(lampsAround(285), testing::ElementsAre(250, 240));
    EXPECT_FALSE(lights.Load("none.mlo"));
    EXPECT_THAT(lampsAround(254), testing::IsEmpty());
}
}  // namespace
