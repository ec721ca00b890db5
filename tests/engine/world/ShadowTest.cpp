/*
 * Casts a projected shadow from a simple triangle and from a whole character, and checks where its
 * points land, how dark it gets and what it includes. A shadow is built by ClearShadows, AddMesh
 * and Render in that order, while the character does this within its own Render.
 */
#include "engine/character/J8CPlug.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/ProjectShadow.h"
#include "tests/engine/character/CharacterFiles.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/TestDevice.h"

namespace
{
// Where the light carries a point for each unit of its height.
constexpr float kShiftX = 0.39841f;
// A tip three units high therefore lands about 1.195 further along x and 0.598 along z than the
// feet.
constexpr float kShiftZ = kShiftX / 2;

// An upright triangle, three units high, whose last corner is its tip.
const gfx::NormalUvVertex kFigure[] = {
    {.position = {-1, 0, 0}}, {.position = {1, 0, 0}}, {.position = {0, 3, 0}}};
constexpr uint16_t kFigureIndices[] = {0, 1, 2};

void AddFigure(CProjectShadow& shadow, const Vector3& feet)
{
    shadow.AddMesh(kFigure, kFigureIndices, Matrix44::Translation(feet), feet, kBlack);
}

using CharacterShadow = CharacterFixture;
}  // namespace

TEST(Shadow, FollowsTheGroundUnlessItLiesOnSomethingElse)
{
    // The slope rises by one for every two units of x, so the first tip, at x = 5.195, has ground
    // of 2.598 below it and lies 0.06 above that. Where the shadow does not follow the ground it
    // is level, 0.011 above the feet.
    const struct
    {
        const char* name;
        Vector3 feet;
        float tipHeight;
    } cases[] = {
        {"on the slope", {4, 2, 4}, (4 + 3 * kShiftX) / 2 + 0.06f},
        {"on a bridge", {4, 7, 4}, 7.011f},
        {"onto water", {11, 4, 10}, 4.011f},
        {"up a river's bank", {11, 5.5f, 18}, (11 + 3 * kShiftX) / 2 + 0.06f},
        {"over the zone's edge", {63.5f, 31.75f, 4}, 31.761f},
        {"outside the zone", {-50, 1, 4}, 1.011f},
    };
    const TempInstallation installation;
    const TestEngine engine;
    CJ8TileMap tiles;
    tiles.Create(32);
    // Both water tiles lie under the tip of a figure standing at x = 11. Rows 5 to 7 are level at
    // 4, so the first tip stays level; at row 9 the ground rises, and the second tip follows it in
    // spite of the water.
    tiles.GetTile(6, 5)->value = tiles.GetTile(6, 9)->value = tile_value::kWater;
    CJ8Terrain terrain;
    ByteWriter slope = ground::Heights(33, [](float i, float j) { return j >= 5 && j <= 7 ? 4 : i; });
    ASSERT_TRUE(ground::Load(terrain, slope.I32(0).Data(), CJ8Terrain::Mode::Simple));
    terrain.SetTileMap(&tiles);

    CProjectShadow shadow;
    for (const auto& c : cases)
    {
        const DrawRecorder recorder(engine.Device());
        shadow.ClearShadows();
        AddFigure(shadow, c.feet);
        shadow.Render();
        // The tip is the figure's third corner and keeps that place in the drawn vertices.
        const Vector3 tip = recorder.draws.at(0).Vertices<gfx::ColorVertex>()[2].position;
        EXPECT_TRUE(tip.IsNear({c.feet.x + 3 * kShiftX, c.tipHeight, c.feet.z + 3 * kShiftZ}, 0.001f))
            << c.name << ": " << testing::PrintToString(tip);
    }
}

TEST(Shadow, DarkensEachPixelOnce)
{
    const TestEngine engine(platform::WindowKind::Offscreen, {64, 64});
    ground::LookAt({0.4f, 3, 0.2f}, {0.4f, 0, 0.2f}, {0, 0, 1});
    engine.Device().Clear(kWhite);

    CProjectShadow shadow;
    for (const float x : {0.0f, 0.1f})
    {
        // The first figure is cleared before the second is added, so two separate draws overlap at
        // the centre pixel. One darkening takes 255 to 170 (0xAA); the same again would give about
        // 113.
        shadow.ClearShadows();
        AddFigure(shadow, {x, 0, 0});
        shadow.Render();
    }
    EXPECT_TRUE(ColorNear(PixelAt(engine.Device(), 32, 32), 0xAAAAAA));
    EXPECT_TRUE(ColorNear(PixelAt(engine.Device(), 32, 60), kWhite));
}

TEST_F(CharacterShadow, IsOneDrawOfTheSkinsAndOfThePlugsWhereTheyAre)
{
    CProjectShadow shadow;
    m_hero.PosSet(3, 0, 20);
    m_hero.ReCalcMatrix();
    m_hero.Tick(0);
    DrawRecorder recorder(m_engine.Device());
    const auto drawShadow = [&] {
        recorder.draws.clear();
        m_hero.Render();
        // Only draws with the stencil test are kept, which drops the character's ordinary ones.
        std::erase_if(recorder.draws, [](const RecordedDraw& draw) { return !draw.state.stencilTest; });
    };

    drawShadow();
    ASSERT_EQ(recorder.draws.size(), 1u);
    // The skin's triangle comes first; the plug's two follow with their indices moved up by 3, so
    // vertex 3 is the plug's first. At height 2 it is shifted by twice the unit shift.
    EXPECT_THAT(recorder.draws[0].indices, testing::ElementsAre(0, 1, 2, 3, 4, 6, 3, 6, 5));
    const Vector3 hilt = recorder.draws[0].Vertices<gfx::ColorVertex>()[3].position;
    EXPECT_TRUE(hilt.IsNear({3 + 2 * kShiftX, 0.011f, 20 + 2 * kShiftZ}, 0.001f))
        << testing::PrintToString(hilt);

    m_hero.GetPlug(0)->SetVisible(false);
    drawShadow();
    EXPECT_EQ(recorder.draws.at(0).indices.size(), 3u);

    // Disabling this local object also stops the shadow in the character's Render, so the switch
    // is shared between them.
    shadow.Disable();
    drawShadow();
    EXPECT_TRUE(recorder.draws.empty());
}
