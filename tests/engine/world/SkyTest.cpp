/*
 * Runs the sky through its day: reading key files, fading colours, changing the weather, and
 * drawing sun, moon and clouds. Most tests write a few keys to a file in memory, set the time and
 * step a driven clock, ticking the sky before the weather manager. The sky starts and stops the
 * weather through that manager, which the tests hold as a separate object. A recurring rule is
 * that jumping to a time must show what someone who lived through it would see.
 */
#include "engine/world/J8Sky.h"

#include "engine/world/J8GERain.h"
#include "engine/world/J8GESnow.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/SkyParts.h"
#include "tests/engine/core/Records.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

using Kind = SkyKeyKind;
using Weather = CJ8Sky::Weather;

namespace
{
constexpr uint32_t kHour = 3600;
// Ten empty names, each just a length of zero in four bytes.
const std::string kNoTextures(10 * 8, '0');

// Writes the newer layout, with an intensity byte after each key. Keys get an empty name and only
// their first colour; the last byte says that no fixed light direction follows.
Bytes SkyFile(const std::vector<SkyKey>& keys)
{
    ByteWriter file;
    file.U32(0x20000).Append(Hex(kNoTextures)).I32(static_cast<int32_t>(keys.size()));
    for (const SkyKey& key : keys)
    {
        file.I32(0).Write(key.kind).U32(key.time).U32(key.color).Zeros(8);
        file.I32(key.parameter1).I32(key.parameter2).F32(key.duration).U8(key.intensity);
    }
    return file.U8(0).Data();
}

SkyKey Fog(uint32_t time, Color color, float duration = 0)
{
    return {.kind = Kind::FogColor, .time = time, .color = color, .duration = duration};
}

class Sky : public testing::Test
{
protected:
    void Load(const std::vector<SkyKey>& keys) { ASSERT_TRUE(ground::Load(sky, SkyFile(keys))); }

    // Steps of one second make the ticks pass through the keys in between, which a single long
    // step would not show.
    void Run(int seconds)
    {
        for (int i = 0; i < seconds; ++i)
        {
            clock.AdvanceFrame(1);
            sky.Tick();
            weather.Tick();
        }
    }

    TempInstallation installation;
    TestEngine engine;
    DrivenClock clock;
    CJ8GlobalEffectMgr weather;
    CJ8Sky sky;
};
}  // namespace

TEST_F(Sky, ReadsBothVersionsOfItsFile)
{
    ground::SaveTexture("m.dxt", {1, 1}, {kWhite});
    // The ninth name has length -1, which has to be read like an empty one.
    const std::string textures = std::string(8 * 8, '0') + "FFFFFFFF  05000000 'm.dxt'";
    // Colours are stored lowest byte first: 33 22 11 FF is 0xFF112233. The time bytes 10 0E 00 00
    // give 3600, one in the morning.
    const std::string lamp =
        "04000000 'lamp' 0C000000 100E0000 332211FF 665544FF 998877FF 07000000 08000000 00000040";
    const std::string fog =
        "00000000 01000000 0A000000 C08040FF 00000000 00000000 00000000 00000000 00000000";

    // The older layout lacks the intensity byte, 32 for the lamp and 00 for the fog. Both end with
    // a flag of 1 and the direction (0, -1, 0).
    for (const std::string& file :
         {"00000200" + textures + "02000000" + lamp + "32" + fog + "00 01 00000000 000080BF 00000000",
          "00000100" + textures + "02000000" + lamp + fog + "01 00000000 000080BF 00000000"})
    {
        ASSERT_TRUE(ground::Load(sky, Hex(file)));
        // The lamp stands first in the file but at second 3600, after the fog's 10, so sorting by
        // time makes it key 1.
        EXPECT_EQ(sky.GetKeys()[1].name, "lamp");
        EXPECT_EQ(sky.GetKeys()[1].parameter2, 8);
        EXPECT_EQ(sky.GetBackColor(), 0xFF4080C0);
        EXPECT_EQ(sky.GetLightDiffuse(3), 0u);

        sky.Tick();
        const SkyLighting lighting = sky.GetLighting();
        EXPECT_EQ(lighting.lights[2].diffuse, 0xFF112233);
        EXPECT_EQ(lighting.lights[2].ambient, 0xFF445566);
        EXPECT_EQ(lighting.lights[2].specular, 0xFF778899);
        EXPECT_EQ(lighting.thirdLightRange, 7);
        EXPECT_EQ(lighting.fixedDirection, (Vector3{0, -1, 0}));
        // The angle grows by 15 degrees an hour from six o'clock, and four hours make 60. No time
        // was set, so ten is where a new sky starts.
        EXPECT_NEAR(WrapAngle(lighting.sunAngle), ToRadians(60), 0.001f) << "ten in the morning";
    }
}

TEST_F(Sky, IsBlackAndEmptyAfterADamagedFile)
{
    const DrawRecorder recorder(engine.Device());
    // One key of zeros up to its duration, which the third file then sets to a value that is not a
    // number.
    const std::string key = "01000000  00000000 01000000" + std::string(6 * 8, '0');
    // In turn: an unknown version, a key count far beyond the file's length, the bad duration, and
    // a direction that is announced but cut off.
    for (const std::string& file :
         {"00000300" + kNoTextures + "00000000 00", "00000200" + kNoTextures + "FFFFFF7F 00",
          "00000200" + kNoTextures + key + "0000C07F 00 00",
          "00000200" + kNoTextures + "00000000 01 00000000"})
    {
        // The built-in keys give each damaged file something to clear; otherwise an empty sky
        // would prove nothing.
        sky.SetDefaultKeys();
        EXPECT_FALSE(ground::Load(sky, Hex(file))) << file;
        sky.SetDateTime(2002, 8, 28, 13, 30, 0);
        Run(1);
        sky.Render();
        EXPECT_EQ(sky.GetBackColor(), 0u);
    }
    EXPECT_TRUE(recorder.draws.empty());
}

TEST_F(Sky, HasABuiltInDay)
{
    sky.SetDefaultKeys();
    sky.SetDateTime(2002, 8, 28, 13, 30, 0);
    const SkyParts& parts = *sky.GetParts();
    EXPECT_EQ(sky.GetKeys().size(), 47u);
    EXPECT_EQ(sky.GetBackColor(), 0xFFA9CBD7);
    // The phase is (28 + 8 * 30) % 24 = 4, from the day and the month.
    EXPECT_EQ(parts.moon.GetPhase(), 4);
    EXPECT_EQ(parts.sun.GetLayer(CJ8SkySun::kGlow).size.Get(), 0.12f);
    EXPECT_EQ(parts.sun.GetLayer(CJ8SkySun::kFlare).size.Get(), 0);

    sky.SetTime(21 * kHour);
    // The stars take about 300 seconds to come out, so 151 seconds show about half of the 200, and
    // the disk's colour lies between its two keys.
    Run(151);
    EXPECT_NEAR(parts.stars.GetCount(), 100, 2);
    EXPECT_GT(parts.sun.GetLayer(CJ8SkySun::kDisk).color.Get(), 0xFF1E2455u);
    EXPECT_LT(parts.sun.GetLayer(CJ8SkySun::kDisk).color.Get(), 0xFFCB8455u);
    Run(150);
    EXPECT_EQ(parts.stars.GetCount(), 200);
    sky.SetTime(21 * kHour + 151);
    EXPECT_NEAR(parts.stars.GetCount(), 100, 2) << "for who arrives then";
}

TEST_F(Sky, ShowsAtAnyTimeWhatItsKeysGive)
{
    // The keys are given out of order. At 1050 the fade that began at 1000 is half done, and red
    // 0xC8 (200) has reached 0x64 (100). Before the first key the last one of the previous day
    // still holds, and times beyond a day wrap, so a day plus 500 is 500.
    const struct
    {
        const char* name;
        uint32_t time;
        Color fog;
    } cases[] = {
        {"before the first key", 50, 0xFF0000FF},       {"just after the first key", 101, 0xFF000000},
        {"halfway through a fade", 1050, 0xFF640000},   {"after the fade", 1100, 0xFFC80000},
        {"after the last key", 23 * kHour, 0xFF0000FF}, {"on another day", kSecondsPerDay + 500, 0xFF000000},
    };
    Load({Fog(1000, 0xFFC80000, 100), Fog(100, 0xFF000000), Fog(5000, 0xFF0000FF, 10)});
    for (const auto& c : cases)
    {
        sky.SetTime(c.time);
        // A frame of no length lets the sky tick without moving away from the time under test.
        clock.AdvanceFrame(0);
        sky.Tick();
        EXPECT_EQ(sky.GetBackColor(), c.fog) << c.name;
    }
}

TEST_F(Sky, StartsANewDayAtMidnight)
{
    Load({Fog(1, 0xFF000001), Fog(kHour, 0xFF000002)});
    sky.SetDateTime(2003, 12, 30, 23, 59, 58);
    // Two seconds lead exactly to 24:00:00, which still belongs to the old day. The date changes
    // with the next second.
    Run(2);
    EXPECT_EQ(sky.GetDate(), (CJ8Sky::Date{2003, 12, 30}));
    Run(2);
    // Days and months count from zero, so day 30 of month 12 is the last of the year.
    EXPECT_EQ(sky.GetDate(), (CJ8Sky::Date{2004, 0, 0}));
    // The phase goes on from the old date, (30 + 360) % 24 = 6, to 7; it does not start again with
    // the new year.
    EXPECT_EQ(sky.GetParts()->moon.GetPhase(), (31 + 12 * 30) % 24);
    EXPECT_EQ(sky.GetBackColor(), 0xFF000001);

    Load({Fog(kHour, 0xFF000002), Fog(24 * kHour, 0xFF000003)});
    sky.SetDateTime(2003, 12, 30, 23, 59, 58);
    Run(4);
    EXPECT_EQ(sky.GetBackColor(), 0xFF000003) << "the day's very last key";
}

TEST_F(Sky, KeepsItsColoursWhileItRains)
{
    // While it rains the fog key at 20 is passed over, but the light key at the same second
    // applies. The Clear key with intensity 0 does not end the rain; the one at 30 does. The
    // unknown kind at 35 must be ignored.
    Load({
        Fog(0, 0xFF000001),
        {.kind = Kind::Rain, .time = 10, .intensity = 250},
        Fog(20, 0xFF000002),
        {.kind = Kind::Light0, .time = 20, .color = 0xFF000003},
        {.kind = Kind::Clear, .time = 20, .intensity = 0},
        {.kind = Kind::Clear, .time = 30, .intensity = 100},
        {.kind = static_cast<Kind>(99), .time = 35},
    });
    sky.SetTime(5);
    Run(20);
    EXPECT_EQ(sky.GetWeather(), Weather::Rain);
    // Intensity 250 shows no more drops than 100 does, 800.
    EXPECT_EQ(weather.GetRain()->GetVisibleCount(), 800u);
    EXPECT_EQ(sky.GetBackColor(), 0xFF000001);
    EXPECT_EQ(sky.GetLightDiffuse(0), 0xFF000003);
    Run(15);
    EXPECT_EQ(weather.GetRain(), nullptr);

    sky.SetTime(25);
    EXPECT_EQ(sky.GetWeather(), Weather::Rain) << "as for those who have been here since it began";
}

TEST_F(Sky, WhoeverArrivesLaterSeesTheSameWeather)
{
    const auto key = [](Kind kind, uint32_t hour) {
        return SkyKey{.kind = kind, .time = hour * kHour, .duration = 1800, .intensity = 100};
    };
    Load({key(Kind::Clear, 5), key(Kind::Snow, 9), key(Kind::Clear, 19), key(Kind::Rain, 21)});
    // The times also jump backwards, and 02:00 has no weather key before it, so the rain of the
    // previous evening still falls. Ten minutes after a key its change of 30 minutes is under way,
    // yet the new weather is already reported.
    for (const auto& [minute, expected] : {std::pair{9 * 60 + 10, Weather::Snow},
                                           {12 * 60, Weather::Snow},
                                           {19 * 60 + 10, Weather::Clear},
                                           {21 * 60 + 10, Weather::Rain},
                                           {19 * 60 + 10, Weather::Clear},
                                           {2 * 60, Weather::Rain}})
    {
        sky.SetTime(minute * 60);
        Run(1);
        EXPECT_EQ(sky.GetWeather(), expected) << minute;
    }
}

TEST_F(Sky, DrawsTheSunOnlyWhereTheCameraLooks)
{
    const struct
    {
        Vector3 direction;
        // Three sprites belong to the sun and one to the moon; looking across both, there is none.
        size_t sprites;
    } cases[] = {{{1, 0, 0}, 3}, {{-1, 0, 0}, 1}, {{0.2f, 0, 1}, 0}};

    Load({});
    // At six the sun stands level along +x and the moon opposite it.
    sky.SetTime(6 * kHour);
    const gfx::RenderState before = engine.Device().State();
    for (const auto& c : cases)
    {
        const Vector3 eye{500, 40, 500};
        ground::LookAt(eye, eye + c.direction);
        DrawRecorder recorder(engine.Device());
        sky.Render();
        std::erase_if(recorder.draws, [](const RecordedDraw& draw) { return !draw.format.screenSpace; });
        ASSERT_EQ(recorder.draws.size(), c.sprites);
        if (c.sprites == 0)
            continue;

        // The sun's disk, or opposite it the moon in phase 10.
        const bool sun = c.sprites == 3;
        const auto corners = recorder.draws[0].Vertices<gfx::ScreenUvVertex>();
        // The screen's centre is (512, 384). The sun's disk reaches 51 pixels to each side, and
        // the moon 102.
        EXPECT_NEAR(corners[0].x, sun ? 461 : 410, 1);
        EXPECT_NEAR(corners[2].y, sun ? 435 : 486, 1);
        // The 24 phases lie in a sheet of 6 columns and 4 rows. Phase 10 is column 4, row 1, so u
        // starts at 4/6 and v ends at 2/4.
        EXPECT_FLOAT_EQ(corners[0].uv.x, sun ? 0 : 4 / 6.0f);
        EXPECT_FLOAT_EQ(corners[2].uv.y, sun ? 1 : 0.5f);
        EXPECT_EQ(recorder.draws[0].state.destBlend, sun ? gfx::Blend::One : gfx::Blend::InvSrcAlpha);
    }
    // The sky has to put back the texture stages and the depth test, or whatever is drawn after it
    // would inherit its settings.
    EXPECT_EQ(engine.Device().State().stages, before.stages);
    EXPECT_TRUE(engine.Device().State().depthTest);
}

TEST_F(Sky, CloudsChangeOneLayerAtATime)
{
    using Types = std::pair<int, int>;
    // The layers start as 0 and 1. Wanting the same two in either order changes nothing, and a
    // single new type fades in as a third draw. For 2 and 3 in 9 seconds, each layer gets half: by
    // second 6 the 2 has replaced the 1, and the 3 is still fading in over the 0. Type 6 is
    // refused together with its partner.
    const struct
    {
        Types wanted;
        float seconds;
        Types afterSix;
        size_t drawsThen;
        Types atLast;
    } cases[] = {
        {{1, 0}, 10, {0, 1}, 2, {0, 1}}, {{4, 0}, 10, {0, 1}, 3, {0, 4}}, {{1, 4}, 10, {1, 0}, 3, {1, 4}},
        {{2, 3}, 9, {2, 0}, 3, {2, 3}},  {{2, 3}, 0, {2, 3}, 2, {2, 3}},  {{2, 6}, 0, {0, 1}, 2, {0, 1}},
    };
    // The clouds are ticked directly here, without the driven clock, so the global frame time is
    // set by hand.
    g_fFrameTime = 1;
    for (const auto& c : cases)
    {
        CJ8SkyCloud clouds;
        clouds.ChangeTypes(c.wanted.first, c.wanted.second, c.seconds);
        for (int second = 1; second <= 12; ++second)
        {
            clouds.Tick();
            if (second != 6)
                continue;
            const DrawRecorder recorder(engine.Device());
            clouds.Render(engine.Device());
            EXPECT_EQ(clouds.GetTypes(), c.afterSix);
            EXPECT_EQ(recorder.draws.size(), c.drawsThen);
        }
        EXPECT_EQ(clouds.GetTypes(), c.atLast);
    }
}

TEST_F(Sky, SnowTakesOverFromRain)
{
    const LogCapture log;
    weather.StartRain(50);
    Run(5);
    // Intensity 50 means 400 drops, reached in ten seconds, so five seconds give 200. Starting the
    // same rain again must not begin the growth anew.
    weather.StartRain(50);
    EXPECT_EQ(weather.GetRain()->GetVisibleCount(), 200u) << "it goes on when the server tells the time";
    Run(5);
    weather.StartSnow(100);
    Run(2);
    // The rain fades over three seconds: after two of them a third of its 400 drops is left, 133.
    // Meanwhile the snow has grown to two tenths of 800.
    EXPECT_EQ(weather.GetRain()->GetVisibleCount(), 133u);
    EXPECT_EQ(weather.GetSnow()->GetVisibleCount(), 160u);
    Run(1);
    EXPECT_EQ(weather.GetRain(), nullptr);
    EXPECT_TRUE(log.Contains("Texture pointer is NULL!"));

    weather.StopAll(3);
    // The snow stood at 240 after three seconds, and the fade starts from there rather than from
    // the full 800.
    EXPECT_NEAR(weather.GetSnow()->GetVisibleCount(), 240, 1) << "it does not grow denser first";

    // Creating and destroying this temporary sky is enough to end the weather of the shared
    // manager at its next tick.
    CJ8Sky{};
    weather.Tick();
    EXPECT_EQ(weather.GetSnow(), nullptr) << "the weather ends with a sky";
}

TEST_F(Sky, RainStaysAroundTheCamera)
{
    weather.StartRain(100);
    // The rain is laid out in blocks 20 wide. Crossing x = 120 moves the middle block's centre
    // from 110 to 130, with neighbours 20 to either side, so each drawn block must lie within 20
    // of that centre.
    for (const Vector3 eye : {Vector3{119, 50, 30}, Vector3{121, -300, 30}})
    {
        ground::LookAt(eye, eye + Vector3{0, 0, 1});
        Run(10);
        const DrawRecorder recorder(engine.Device());
        weather.Render();

        ASSERT_THAT(recorder.draws.size(), testing::AllOf(testing::Ge(3u), testing::Lt(9u)));
        for (const RecordedDraw& draw : recorder.draws)
            EXPECT_NEAR(draw.state.world.GetPos().x, eye.x < 120 ? 110 : 130, 20);
        const auto ends = recorder.draws[0].Vertices<gfx::ColorVertex>();
        ASSERT_EQ(ends.size(), 1600u);
        // Vertices come in pairs, the two ends of a drop. Their heights already include the
        // camera's, so they follow it from 50 down to -300.
        for (size_t i = 0; i < ends.size(); i += 2)
        {
            ASSERT_TRUE(ends[i].position.IsNear({0, eye.y, 0}, 10.01f));
            ASSERT_NEAR(ends[i].position.Distance(ends[i + 1].position), 1, 0.001f);
        }
    }
}

TEST(SampleSky, HasItsWeatherAndPicturesAllDay)
{
    const struct
    {
        const char* shot;
        uint32_t minute;
        Vector3 view;
        Weather weather;
    } cases[] = {
        {"sky/snow", 7 * 60 + 30, {0, 0.2f, 1}, Weather::Snow},
        {"sky/noon", 12 * 60 + 5, {0, 0.3f, 1}, Weather::Clear},
        {"sky/rain", 15 * 60 + 30, {0, 0.2f, 1}, Weather::Rain},
        {"sky/dusk", 17 * 60 + 35, {-1, 0.3f, 0.2f}, Weather::Clear},
        {"sky/night", 20 * 60, {1, 0.4f, 0.2f}, Weather::Clear},
        {"sky/dawn", 6 * 60 + 20, {1, 0.3f, 0.2f}, Weather::Clear},
    };
    const TempInstallation installation(TempInstallation::Contents::Sample);
    const TestEngine engine(platform::WindowKind::Offscreen);
    const LogCapture log;
    DrivenClock clock;
    CJ8GlobalEffectMgr weather;
    CJ8Sky sky;
    ASSERT_TRUE(sky.LoadFromFile("World\\Env\\nuran_zone.j8sky"));

    for (const auto& c : cases)
    {
        const Vector3 eye{110, 5, 110};
        ground::LookAt(eye, eye + c.view);
        sky.SetTime(c.minute * 60);
        // The 24 half-second frames add 12 seconds, more than the ten that rain or snow needs to
        // reach its full strength.
        for (int frame = 0; frame < 24; ++frame)
        {
            clock.AdvanceFrame(0.5f);
            sky.Tick();
            weather.Tick();
        }
        engine.Device().Clear(sky.GetBackColor());
        sky.Render();
        weather.Render();
        SaveShot(engine.Device(), c.shot);
        EXPECT_EQ(sky.GetWeather(), c.weather) << c.shot;
    }
    // The log spans all the pictures, so a single missing texture or bad key in the sample would
    // show here.
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}
