/*
 * Checks thrown weapons, the trail behind them and camera-facing billboards against positions
 * worked out by hand. The ThrowWeapon fixture ticks its own weapon on a driven clock in fixed
 * steps, so positions follow from frame counts. Those counts add up within a test: changing one
 * Fly shifts what the later lines expect. The afterimage test instead takes a weapon from the hero
 * and moves it through Step.
 */
#include "engine/character/J8Billboard.h"
#include "engine/character/J8IllusionTrail.h"
#include "engine/character/J8ThrowWeapon.h"
#include "tests/engine/character/CharacterFiles.h"
#include "tests/support/TestDevice.h"

namespace
{
using Flight = CJ8ThrowWeapon::Flight;
using State = CJ8ThrowWeapon::State;

class ThrowWeapon : public CharacterFixture
{
protected:
    void Fly(int frames)
    {
        for (int frame = 0; frame < frames; ++frame)
        {
            // The clock moves before the tick. 1/64 second is exact in binary, so 32 frames make
            // half a second without rounding drift.
            m_clock.AdvanceFrame(1.0f / 64);
            m_weapon.Tick(&m_thrower, nullptr);
        }
    }

    Vector3 Place() const { return m_weapon.GetFlightMatrix().GetPos(); }

    DrivenClock m_clock;
    Matrix44 m_thrower;
    CJ8ThrowWeapon m_weapon;
};

TEST_F(ThrowWeapon, ArcBulgesSpinsLandsAndLosesItsTrail)
{
    m_weapon.Throw({{{0, 0, 16}}}, 12, 0, Flight::Arc, 0);
    Fly(4);
    EXPECT_THAT(m_weapon.GetFlightMatrix().Row(2), IsAt(-1, 0, 0));
    Fly(12);
    // After 16 frames the weapon is half way along its 16 units and 2 units out to the side. The
    // trail has two vertices for each of 17 points, one more than the frames flown.
    EXPECT_THAT(Place(), IsAt(2, 0, 8));
    EXPECT_EQ(m_weapon.GetTrail()->Vertices().size(), 34u);

    Fly(16);
    EXPECT_EQ(m_weapon.GetState(), State::Idle);
    EXPECT_THAT(Place(), IsAt(0, 0, 0));
    Fly(30);
    EXPECT_EQ(m_weapon.GetTrail(), nullptr);
}

TEST_F(ThrowWeapon, PathVisitsEachPointOnTimeAndReturns)
{
    m_weapon.Throw({{{0, 0, 4}, {3, 0, 4}}}, 1, 0.5f, Flight::Path, 1);
    Fly(32);
    EXPECT_THAT(Place(), IsAt(0, 0, 2));
    Fly(32);
    EXPECT_EQ(m_weapon.GetState(), State::Arrived);
    // One frame leaves the Arrived state; the next 16 are half of the half-second leg from x = 0
    // to x = 3.
    Fly(1 + 16);
    EXPECT_THAT(Place(), IsAt(1.5, 0, 4));

    // Back at 8 units a second, and a little higher.
    Fly(16 + 1 + 20);
    // Of these 37 frames 16 finish the leg, one turns the weapon round and 20 fly back: 20 / 64 *
    // 8 = 2.5 units, half of the 5 to the origin.
    EXPECT_THAT(Place(), IsAt(1.5, 0.8, 2));
    Fly(10);
    EXPECT_EQ(m_weapon.GetState(), State::Idle);
}

TEST_F(ThrowWeapon, AThrowWithoutDistanceOrTimeEnds)
{
    for (const Flight flight : {Flight::Arc, Flight::Path})
    {
        m_weapon.Throw({}, 1, 1, flight, 0);
        // Replaces the empty throw before any tick. Dividing by its zero distance or zero time
        // would give a position that is not finite.
        m_weapon.Throw({{Vector3{}, Vector3{}}}, 0, 0, flight, 4);
        for (int frame = 0; frame < 6; ++frame)
        {
            Fly(1);
            EXPECT_TRUE(Place().IsFinite());
        }
        EXPECT_EQ(m_weapon.GetState(), State::Idle);
    }
}

TEST_F(ThrowWeapon, FliesNoFasterUnderAnAfterimage)
{
    const Vector3 target[] = {{20, 2, 0}};
    m_hero.SetAnimation(0);
    Step(0);
    CJ8ThrowWeapon& weapon = *m_hero.GetThrowWeapon(0);
    weapon.Throw(target, 0, 0, Flight::Arc, 0);

    Step(0.1f);
    m_hero.StartAfterimage();
    m_hero.RenderAfterimage();
    // 0.1 second covers 2 of the 20 units. Drawing the afterimage must not advance the flight
    // again, or x would be larger.
    EXPECT_THAT(weapon.GetFlightPosition(), IsAt(2, 2, 0));
}

TEST_F(ThrowWeapon, TrailSpreadsItsTextureAndStopsGrowing)
{
    CJ8IllusionTrail trail;
    trail.SetWidth({1, 0, 0});
    for (int point = 0; point < 501; ++point)
        trail.AddPoint({0, 0, static_cast<float>(point)});
    EXPECT_EQ(m_log.LinesWith("Too Long Illusion").size(), 1u);

    trail.RemoveFront();
    // The 501st point was refused and the first is now removed, which leaves 499 points with two
    // vertices each. The last pair starts at vertex 996, hence 996 / 997.
    EXPECT_EQ(trail.Render(), 998u);
    EXPECT_THAT(trail.Vertices().front().position, IsAt(-1, 0, 1));
    EXPECT_EQ(trail.Vertices().front().uv, (Vector2{0, 0}));
    EXPECT_EQ(trail.Vertices().back().uv, (Vector2{1, 996.0f / 997}));
}

using Billboard = CharacterFixture;

TEST_F(Billboard, FacesTheCameraWhileItHasATexture)
{
    CJ8Billboard mark;
    ASSERT_TRUE(mark.Create("skin.dxt"));
    mark.SetPosition({0, 2, 0});
    const Matrix44 view = Matrix44::LookAt({-10, 0, 0}, {}, {0, 1, 0});
    DrawRecorder recorder(m_engine.Device());
    mark.Render(view);
    EXPECT_FALSE(mark.Create("missing.dxt"));
    // The failed Create leaves the billboard without a texture, so this call adds no draw to the
    // recorder.
    mark.Render(view);

    ASSERT_EQ(recorder.draws.size(), 1u);
    const Vector3 topLeft = recorder.draws[0].Vertices<gfx::UvVertex>()[0].position;
    // The camera looks along +x, so its left is +z: the corner is half a unit above the position
    // and a quarter to the left.
    EXPECT_THAT(topLeft * recorder.draws[0].state.world, IsAt(0, 2.5, 0.25));
}
}  // namespace
