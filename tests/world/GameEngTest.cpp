/*
 * Drives the camera engine on a headless window and reads the eye and look-at point that it leaves
 * in g_CameraState. A test changes an input such as zoom, tilt, mode or obstacles, and the effect
 * shows after Frame, which advances the clock and then calls UpdateCamera. Ground and walls are
 * lambdas that move a proposed eye, so a case can have its own terrain without loading a zone. The
 * last two tests write camera paths into a temporary installation and start them by zone number.
 */
#include "world/GameEng.h"

#include "base/Clock.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gtest/gtest.h>

namespace
{

constexpr Vector3 kPlayer{100, 5, 200};
// This is kPlayer raised by the height of 2 that Frame passes on. Distances and pitches are
// measured from here.
constexpr Vector3 kHead{100, 7, 200};

class GameEng : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(engine.CreateDevice(*window)); }

    void Frame(float seconds = 0.1f, const SkyLighting* sky = nullptr)
    {
        clock.AdvanceFrame(seconds);
        engine.UpdateCamera(sky, kPlayer, facing, 2);
    }

    static const Vector3& Eye() { return g_CameraState.eye; }

    // Members are built in this order and destroyed in reverse, so the installation, clock,
    // options and window exist before the engine and outlive it.
    TempInstallation installation;
    DrivenClock clock;
    COptionMgr options;
    std::unique_ptr<platform::Window> window =
        platform::Window::Create({.title = "", .kind = platform::WindowKind::Headless});
    CGameEng engine;
    Quaternion facing;
};

TEST_F(GameEng, ZoomAndTiltStayWithinTheirLimits)
{
    options.uiScaleX = 2;
    engine.Zoom(1e6f);
    engine.Tilt(1e6f);
    Frame();
    EXPECT_NEAR(Eye().Distance(kHead), 37, 0.01);
    // 1.2217305 radians are 70 degrees, the steepest pitch that Tilt reaches.
    EXPECT_NEAR(std::asin((Eye().y - kHead.y) / 37), 1.2217305, 0.001);

    for (const int frameRate : {30, 60, 240})
    {
        // No Frame runs between the SmoothZoom calls, so the frame time is set by hand. One second
        // of gliding must end at the same distance, within 0.06, at each frame rate.
        g_fFrameTime = 1.0f / static_cast<float>(frameRate);
        engine.Zoom(-1e6f);
        engine.SmoothZoom(120);
        for (int frame = 0; frame < frameRate; ++frame)
            engine.SmoothZoom(0);
        Frame();
        EXPECT_NEAR(Eye().Distance(kHead), 2.65, 0.06) << frameRate;
    }
}

TEST_F(GameEng, FollowingBringsTheEyeBehindThePlayerAndTheGroundLiftsIt)
{
    facing = Quaternion::RotationAxis({0, 1, 0}, -kPi / 2);
    for (int frame = 0; frame < 50; ++frame)
    {
        Frame();
        engine.FollowPlayer();
    }
    EXPECT_LT(Eye().x, kPlayer.x - 5);
    EXPECT_NEAR(Eye().z, kPlayer.z, 0.01);

    engine.SetObstacles({.keepAboveGround = [](Vector3& eye, float clearance) { eye.y = 50 + clearance; }});
    Frame();
    // The lambda puts the ground at 50, so 51 means that the engine asked for a clearance of 1.
    EXPECT_EQ(Eye().y, 51);
}

TEST_F(GameEng, AWallAsideOfThePlayerBringsTheEyeInAndDoesNotTurnIt)
{
    constexpr float kWall = kPlayer.x + 1;
    const auto keepBeforeWall = [](Vector3& eye, const Vector3& target) {
        // With the target at x 100 and the eye at 110, the share is 0.1, which gives the wall's
        // 101, and the shift of 1 gives 100. That shift goes along x alone and would turn the view
        // if the engine took the point as it is.
        if (eye.x > kWall)
            eye = Lerp(target, eye, (kWall - target.x) / (eye.x - target.x)) - Vector3{1, 0, 0};
    };
    for (float turned = 0; turned < kTwoPi; turned += 0.1f)
    {
        engine.SetObstacles({});
        // Ten seconds without obstacles let the eye get back to its full distance, so the
        // direction stored next is the unhindered one.
        Frame(10);
        const Vector3 direction = (Eye() - kHead).Normalized();
        engine.SetObstacles({.keepBeforeWalls = keepBeforeWall});
        Frame();
        EXPECT_TRUE((Eye() - kHead).Normalized().IsNear(direction, 0.001f)) << turned;
        EXPECT_GT(Eye().Distance(kHead), 1.2f) << turned;
        EXPECT_LT(Eye().x, kWall + 0.5f) << turned;
        engine.Turn(0.1f);
    }
}

TEST_F(GameEng, TheEyeLooksOverABankThatWouldHideThePlayer)
{
    Frame();
    const float distance = Eye().Distance(kHead);
    // The bank is a ring between 2 and 4 units around the player with its top at 12. From the head
    // at 7 the view must climb 5 units within the first 2, about 68 degrees, which still fits
    // under the limit of 70.
    const auto isOnBank = [](const Vector3& point) {
        const float away = point.Flat().Distance(kHead.Flat());
        return away > 2 && away < 4;
    };
    engine.SetObstacles({.keepAboveGround = [&](Vector3& eye, float clearance) {
        eye.y = std::max(eye.y, (isOnBank(eye) ? 12 : 5) + clearance);
    }});
    Frame();
    EXPECT_NEAR(Eye().Distance(kHead), distance, 0.01);
    for (float share = 0; share < 1; share += 0.01f)
    {
        const Vector3 seen = kHead + (Eye() - kHead) * share;
        EXPECT_TRUE(!isOnBank(seen) || seen.y > 12) << share;
    }
}

TEST_F(GameEng, TheGroundDoesNotPushTheEyeIntoThePlayer)
{
    engine.SetObstacles(
        {.keepAboveGround = [](Vector3& eye, float clearance) { eye.y = std::max(eye.y, 5 + clearance); }});
    engine.ZoomBy(-100);
    engine.TiltBy(-10);
    Frame();
    EXPECT_NEAR(Eye().Distance(kHead), 2, 0.01);
    // The ground at 5 plus the clearance of 1 holds the eye at 6, one below the head, and the
    // shortest distance of 2 must survive that.
    EXPECT_NEAR(Eye().y, 6, 0.01);
}

TEST_F(GameEng, WhatHoldsTheEyeDoesNotHoldItsWayBack)
{
    const auto pitch = [] { return std::asin((Eye().y - kHead.y) / Eye().Distance(kHead)); };
    const auto distance = [] { return Eye().Distance(kHead); };
    const CameraObstacles ground{
        .keepAboveGround = [](Vector3& eye, float clearance) { eye.y = std::max(eye.y, 6 + clearance); }};
    engine.SetObstacles(ground);
    engine.TiltBy(-1);
    Frame();
    // Ground at 6 plus the clearance is 7, the height of the head, so the eye is held about level
    // although a whole radian downwards was asked for.
    const float lowest = pitch();
    engine.TiltBy(0.1f);
    Frame();
    // Tilting up counts from the pitch that is seen. Counted from the requested one, the first
    // movements would show nothing.
    EXPECT_NEAR(pitch(), lowest + 0.1f, 0.001);
    engine.TiltBy(-0.5f);
    engine.SetObstacles({});
    Frame();
    EXPECT_NEAR(pitch(), lowest - 0.4f, 0.001) << "off the hill";

    engine.SetObstacles({.keepBeforeWalls = [](Vector3& eye, const Vector3& target) {
        eye = target + (eye - target).Normalized() * 4;
    }});
    Frame();
    EXPECT_NEAR(distance(), 4, 0.001);
    engine.SetObstacles({});
    Frame(1.0f / 60);
    // With the wall gone the eye glides outwards from 4 and does not jump back within one short
    // frame.
    EXPECT_TRUE(distance() > 4.1f && distance() < 4.7f) << distance();
    const float onTheWay = distance();
    engine.ZoomBy(-0.5f);
    Frame();
    // A zoom on the way back starts from the distance reached and ends the glide. From 4.4, for
    // instance, it gives 3.9, and the next one 5.9.
    EXPECT_NEAR(distance(), onTheWay - 0.5f, 0.001);
    engine.ZoomBy(2);
    Frame();
    EXPECT_NEAR(distance(), onTheWay + 1.5f, 0.001);
}

TEST_F(GameEng, TheEyeFollowsWhoSitsDown)
{
    const auto look = [&](float height) {
        clock.AdvanceFrame(0.1f);
        engine.UpdateCamera(nullptr, kPlayer, facing, height);
        return g_CameraState.lookAt.y - kPlayer.y;
    };
    EXPECT_EQ(look(2), 2);
    const float onTheWay = look(1);
    EXPECT_TRUE(onTheWay < 2 && onTheWay > 1.5f) << onTheWay;
    for (int frame = 0; frame < 20; ++frame)
        look(1);
    EXPECT_NEAR(look(1), 1, 0.01);
    engine.ResetCameras();
    // A reset drops the easing, so the new height applies in the very next frame.
    EXPECT_EQ(look(2), 2);
}

TEST_F(GameEng, ACloseUpFacesItsFocusAndTheReturnLastsOneFrame)
{
    engine.SetFocus({10, 1, 10}, {1, 0, 0});
    engine.SetCameraMode(CameraMode::CloseUp);
    Frame();
    EXPECT_GT(Eye().x, 12);
    EXPECT_NEAR(Eye().z, 10, 0.01);

    engine.SetCameraMode(CameraMode::Returning);
    Frame();
    // The mode must still be Returning after its own frame, so that others can see it; the frame
    // after that switches to Follow.
    EXPECT_EQ(engine.GetCameraMode(), CameraMode::Returning);
    EXPECT_TRUE(g_CameraState.lookAt.IsNear(kHead));
    Frame();
    EXPECT_EQ(engine.GetCameraMode(), CameraMode::Follow);
}

TEST_F(GameEng, AShakeIsNotProlongedByAnother)
{
    engine.StartShake();
    Frame(0.15f);
    EXPECT_NE(g_CameraState.lookAt, kHead);

    engine.StartShake();
    Frame(0.07f);
    // 0.22 seconds have passed since the first start but 0.07 since the second, so the end counts
    // from the first.
    EXPECT_EQ(g_CameraState.lookAt, kHead);
}

TEST_F(GameEng, TheSkyColoursTheLightsAndTheNoonSunShinesDown)
{
    SkyLighting sky;
    sky.sunAngle = kPi / 2;
    sky.lights[0].diffuse = 0xFFFF0000;
    sky.thirdLightRange = 12;
    engine.CreateDefaultLights();
    Frame(0.1f, &sky);

    const gfx::LightSet& lights = g_pD3DDevice->Lights();
    EXPECT_EQ(lights[0].diffuse, (ColorF{1, 0, 0, 1}));
    EXPECT_TRUE(lights[0].direction.IsNear({0, -1, 0}));
    EXPECT_EQ(lights[2].range, 12);
    EXPECT_NEAR(lights[2].position.x, kPlayer.x, 0.001);
}

TEST_F(GameEng, ARecordedPathIsSavedAndFlownToItsEnd)
{
    engine.RecordPathFrame({0, 0, 0}, {0, 0, 1}, TimePoint{50});
    engine.RecordPathFrame({8, 0, 0}, {0, 0, 1}, TimePoint{52});
    ASSERT_TRUE(engine.SavePath());
    // A count of 2 is followed by seven floats a frame: eye, second vector and time. Times are
    // stored relative to the first frame, so 50 and 52 become 0 and 2.
    EXPECT_EQ(platform::ReadFile("Record\\RecordList.dat"),
              Hex("02000000 00000000 00000000 00000000 00000000 00000000 0000803F 00000000"
                  "         00000041 00000000 00000000 00000000 00000000 0000803F 00000040"));

    engine.ClearPath();
    platform::RenameFile("Record\\RecordList.dat", "Record\\Zone_3.dat");
    engine.StartZonePath(3, 1, 0);
    Frame(0.5f);
    EXPECT_TRUE(engine.IsCameraLocked());
    // The path covers 8 units in 2 seconds, so x 6 lies 1.5 seconds into it. Only 0.5 have passed,
    // which fits a start one second in.
    EXPECT_TRUE(Eye().IsNear({6, 0, 0}, 0.001f));

    Frame(0.6f);
    EXPECT_FALSE(engine.IsPlayingPath());
    EXPECT_EQ(g_CameraState.lookAt, kHead);
}

TEST_F(GameEng, AMissingOrDamagedPathIsNotFlown)
{
    const LogCapture log;
    // The count claims 2147483647 frames and two bytes follow, so it must be checked against the
    // file's size before it is used.
    platform::SaveFile("Record\\Zone_4.dat", Hex("FFFFFF7F 0000"));
    for (const int zone : {4, 5})
    {
        engine.StartZonePath(zone, 0, 0);
        EXPECT_FALSE(engine.IsPlayingPath());
    }
    EXPECT_TRUE(log.Contains("Zone_4.dat is damaged"));
    EXPECT_TRUE(log.Contains("Zone_5.dat - Can't open file(read) "));
}

}  // namespace
