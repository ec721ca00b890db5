/*
 * Tests transforms, cameras, lights and the engine's frame timing by comparing positions with
 * values worked out by hand. Records in hexadecimal are loaded, advanced by a given frame or by
 * the global frame time, and read back through their matrices. Cameras and lights are applied to a
 * test device whose state can be inspected. Row vectors are multiplied by matrices from the left.
 */
#include "base/Clock.h"
#include "engine/core/J8AnimKeySet.h"
#include "engine/core/J8Camera.h"
#include "engine/core/J8Light.h"
#include "engine/core/J8LightRegistry.h"
#include "platform/Files.h"
#include "tests/engine/core/Records.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

namespace
{
TEST(Transform, LoadsWithOrWithoutAVersionAndFollowsItsKeys)
{
    TempInstallation installation;
    platform::SaveFile("a.j8key", Hex(records::kKeySet));
    const std::string rest = "0000803F 00000000 00000000  00000000 00000000 00000000 0000803F"
                             "00000040 00000040 00000040  07000000 'a.j8key'";

    // The marker is optional and stands between the name and the position. Without it the same
    // fields are read as version 0.
    for (const auto& [marker, version] : {std::pair{"", 0}, {"'kestrel0' 03000000", 3}})
    {
        const Bytes bytes = Hex(std::string("01000000 't'") + marker + rest);
        LoadContext file(bytes);
        CJ8Transform transform;
        ASSERT_TRUE(transform.Load(file));
        EXPECT_EQ(transform.GetVersion(), version);
        // The file gives position (1, 0, 0), no rotation and scale 2, so the point (0, 0, 1) goes
        // to (0, 0, 2) and then to (1, 0, 2).
        const auto tip = [&] { return Vector3{0, 0, 1} * transform.GetMatrix(); };
        EXPECT_THAT(tip(), IsAt(1, 0, 2));

        transform.Tick(0.5f);
        EXPECT_THAT(tip(), IsAt(3, 2, 0));
        // Frames outside the keys, and one that is not a number, leave the last pose untouched.
        for (const float outside : {-1.0f, 2.0f, NAN})
            transform.Tick(outside);
        EXPECT_THAT(tip(), IsAt(3, 2, 0));
        transform.Tick(1.9f);
        EXPECT_THAT(tip(), IsAt(2, 4, -2));

        // Without an argument Tick advances by the global frame time. Ending at 0.5 after 1.9
        // shows that playback goes round at the end.
        g_fFrameTime = 0.02f;
        transform.Tick();
        EXPECT_NEAR(transform.GetFrame(), 0.5f, 0.001f);
    }
}

TEST(Transform, ASwayShrinksAndEndsWhereItBegan)
{
    CJ8Transform tree;
    tree.PosSet(5, 0, 0);
    const Vector3 direction{0, 0, 8};
    // The direction has length 8 but the first peak is 1, so its length does not count. The sway
    // goes out to 1 at 2 units a second, back to -0.5 at 1 a second, and then on at 0.5: both the
    // reach and the speed halve at each turn.
    tree.StartSway(1, 2, 0.5f, &direction);

    g_fFrameTime = 0.25f;
    std::vector<float> offsets;
    // The limit keeps the test from hanging if the sway does not end.
    while (tree.IsSwaying() && offsets.size() < 1000)
    {
        tree.Tick();
        offsets.push_back(tree.GetMatrix().GetPos().z);
    }
    EXPECT_THAT(std::span(offsets).first(9),
                testing::ElementsAre(0.5, 1, 0.75, 0.5, 0.25, 0, -0.25, -0.5, -0.375));
    EXPECT_FALSE(tree.IsSwaying());
    EXPECT_EQ(tree.GetMatrix().GetPos(), (Vector3{5, 0, 0}));
}

TEST(Camera, PublishesItsViewForCullingAndPicking)
{
    TestEngine engine(platform::WindowKind::Headless, {200, 100});
    CJ8Camera camera;
    camera.SetVectors({0, 5, 0}, {1, 5, 0}, {0, 1, 0});
    camera.SetFieldOfView(kPi / 2);
    camera.SetFarDistance(100);
    camera.EnableFog(true);
    camera.Apply();
    EXPECT_TRUE(engine.Device().State().fog);
    EXPECT_EQ(engine.Device().State().view, g_CameraState.view);
    // At distance 100 a field of view of 90 degrees reaches 100 up, and the 2:1 window makes that
    // 200 sideways. The camera looks along +x, so its left is +z and the first corner is the upper
    // left one.
    EXPECT_THAT(g_CameraState.farCorners[0], IsAt(100, 105, 200));

    // Each centre lies outside, by more than the small radius and less than the large one.
    for (const Vector3& center :
         {Vector3{-2, 5, 0}, {103, 5, 0}, {10, 18, 0}, {10, -8, 0}, {10, 5, 24}, {10, 5, -24}})
    {
        // At x = 10 the view reaches 10 up and 20 sideways. A centre 13 up is 3 / sqrt(2), about
        // 2.1, from the upper plane, and one 24 sideways is 4 / sqrt(5), about 1.8, from the side
        // plane. Both lie between the radii 0.5 and 4.
        EXPECT_TRUE(CJ8Camera::IsOutOfView(center, 0.5f)) << testing::PrintToString(center);
        EXPECT_FALSE(CJ8Camera::IsOutOfView(center, 4)) << testing::PrintToString(center);
    }

    Vector3 origin, direction;
    GetPickRay(0, 0, origin, direction);
    EXPECT_THAT(origin, IsAt(0, 5, 0));
    // The ray through the upper left pixel goes 1 up and 2 to the left for each unit forward; it
    // is not normalised.
    EXPECT_THAT(direction, IsAt(1, 1, 2));
}

TEST(Camera, ZoomsUpToALimitAndFlies)
{
    CJ8Camera camera;
    camera.SetVectors({0, 0, -4}, {0, 0, 0}, {0, 1, 0});
    EXPECT_FALSE(camera.Zoom(-1, 1));
    EXPECT_THAT(camera.GetEye(), IsAt(0, 0, -3));
    // The result tells whether the limit was reached. The first call stops at distance 3, clear of
    // its limit of 1, while this one ends exactly at its limit of 2.
    EXPECT_TRUE(camera.Zoom(0.1f, 2));
    EXPECT_THAT(camera.GetEye(), IsAt(0, 0, -2));

    // After this quarter turn forward is +x and right is -z, so the steps lead from (0, 0, -2) to
    // (3, 5, -3). The point looked at stays 2 ahead.
    camera.FreeLook(0, kPi / 2);
    camera.MoveForward(3);
    camera.MoveSide(1);
    camera.MoveUp(5);
    EXPECT_THAT(camera.GetEye(), IsAt(3, 5, -3));
    EXPECT_THAT(camera.GetLookAt(), IsAt(5, 5, -3));
    // The cosine of 10 is negative, so without a limit on the pitch the camera would tip over and
    // face -x.
    camera.FreeLook(10, 0);
    EXPECT_GT(camera.GetDirection().x, 0);
}

TEST(Light, MovesWithItsOwner)
{
    const Bytes bytes = Hex(records::kLight);
    LoadContext file(bytes);
    CJ8Light light;
    ASSERT_TRUE(light.Load(file));
    EXPECT_EQ(light.Info().type, gfx::LightType::Point);
    EXPECT_EQ(light.Info().range, 4);
    EXPECT_EQ(light.Info().phi, 2);

    CJ8Transform owner;
    owner.SetMatrix(Matrix44::Translation({10, 0, 0}));
    light.SetOwner(&owner);
    // The owner's shift of 10 is added to the light's own x of 1 when the matrix is calculated
    // again.
    light.ReCalcMatrix();
    EXPECT_THAT(light.Info().position, IsAt(11, 2, 4));
}

TEST(Light, TheNearestShareWhatTheSceneLeavesFree)
{
    TestEngine engine;
    CJ8Light sun;
    sun.Info().SetDirectional(0, {0, -1, 0}, {1, 1, 1, 1});
    sun.Apply();
    std::array<CJ8Light, 8> lamps;
    for (size_t i = 0; i < lamps.size(); ++i)
    {
        // The lamps stand at x = 8 down to 1, so the nearest were made last. The one at x = 2 is
        // switched off and must not take a place.
        lamps[i].PosSet(static_cast<float>(lamps.size() - i), 0, 0);
        lamps[i].Info().on = i != 6;
    }
    const auto shown = [&] {
        std::vector<float> places;
        for (size_t i = 0; i < gfx::kLightCount; ++i)
        {
            if (engine.Device().IsLightEnabled(i))
                places.push_back(engine.Device().Lights()[i].position.x);
        }
        return places;
    };

    CJ8LightRegistry::ApplyNear({}, 100);
    // The leading 0 is the sun, which keeps its place, and five lamps fill the rest in order of
    // distance.
    EXPECT_THAT(shown(), testing::ElementsAre(0, 1, 3, 4, 5, 6));
    // The shorter range must also switch off the lamps at 4, 5 and 6 that the previous call had
    // lit.
    CJ8LightRegistry::ApplyNear({}, 3.5f);
    EXPECT_THAT(shown(), testing::ElementsAre(0, 1, 3));
}

TEST(Engine, MeasuresFramesAndChangesItsMode)
{
    DrivenClock clock;
    TestEngine engine;
    engine.Engine().Present();
    // The first frame has no predecessor to measure from and counts as a thirtieth of a second.
    EXPECT_FLOAT_EQ(g_fFrameTime, 1.0f / 30);
    clock.Advance(0.25);
    engine.Engine().Present();
    EXPECT_FLOAT_EQ(g_fFrameTime, 0.25f);

    EXPECT_TRUE(engine.Engine().Reset(true, 800, 600));
    EXPECT_FALSE(engine.Engine().Reset(true, 0, 600));
    EXPECT_FALSE(engine.Engine().Reset(true, 1000000, 600));
    // The refused sizes leave the last accepted one in force.
    EXPECT_EQ(CJ8Eng::GetScreenSize(), (Size{800, 600}));
}
}  // namespace
