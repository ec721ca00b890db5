/*
 * Checks which music and effects belong to a place. AreaFile writes two overlapping areas in a
 * chosen version, the fixture loads them, and WalkTo passes a place to the table and then ticks
 * it. The tests look at the music of each area, the default music and the sounds behind them to
 * see what plays, pauses or has ended.
 */
#include "engine/world/BgmMgr.h"

#include "engine/sound/J8SoundMgr.h"
#include "tests/engine/fx/BundleRecords.h"
#include "tests/engine/world/GroundFixture.h"
#include "tests/support/Loudness.h"
#include "tests/support/TempInstallation.h"

namespace
{
// Two areas along x that overlap: 0 to 20 with the keep flag, and 10 to 30 without.
Bytes AreaFile(uint16_t version)
{
    ByteWriter file;
    file.U16(2).U16(version);
    for (const bool keep : {true, false})
    {
        file.U32(1).Zeros(8).F32(keep ? 0 : 10).F32(-5).F32(keep ? 20 : 30).F32(5);
        // The version decides which fields exist: an area's effect from 1, its keep flag from 3,
        // and the default music and effect after the areas from 2. Names take 256 bytes in an area
        // but 255 at the end.
        file.FixedText("Theme.mp3", 256).I32(77);
        if (version >= 1)
            file.FixedText(keep ? "mist.fxb" : "birds.fxb", 256);
        if (version >= 3)
            file.I32(keep);
    }
    if (version >= 2)
        file.FixedText("Theme.mp3", 255).FixedText("dust.fxb", 255);
    return file.Data();
}

class AreaTable : public testing::Test
{
protected:
    AreaTable()
    {
        sounds.OpenDriver(platform::AudioOutput::Loopback);
        for (const char* name : {"fx\\mist.fxb", "fx\\birds.fxb", "fx\\dust.fxb"})
            platform::SaveFile(name, Hex(records::BundleOf({})));
        // Not ASSERT_TRUE, which needs a function that returns void and so cannot stand in a
        // constructor.
        EXPECT_TRUE(ground::Load(table, AreaFile(3)));
    }

    void WalkTo(float x)
    {
        // The height of 100 has no effect, as areas are bounded in x and z alone.
        table.Update({x, 100, 0});
        table.Tick();
    }

    bool IsAudible() { return Listen(*sounds.GetDriver(), 1).left > kQuiet; }
    const AreaMusic& MusicOf(size_t area) const { return table.GetAreas()[area].music; }

    TempInstallation installation{TempInstallation::Contents::Sample};
    CJ8SoundMgr sounds;
    CBgmMgr table;
};
}  // namespace

TEST_F(AreaTable, ReadsEveryVersionAndNothingOfACutFile)
{
    for (const uint16_t version : {0, 1, 2, 3, 4})
    {
        Bytes file = AreaFile(version);
        ASSERT_TRUE(ground::Load(table, file));
        EXPECT_EQ(table.GetAreas()[1].last, (Vector2{30, 5}));
        EXPECT_EQ(MusicOf(1).GetFileName(), "Snd\\Theme.mp3");
        EXPECT_EQ(table.GetAreas()[1].effectFile, version >= 1 ? "fx\\birds.fxb" : "");
        EXPECT_EQ(table.GetDefaultMusic().GetFileName().empty(), version < 2);
        EXPECT_EQ(table.GetAreas()[0].keep, version >= 3);

        // The table was filled just before, so this shows that a failed load empties it.
        file.pop_back();
        EXPECT_FALSE(ground::Load(table, file));
        EXPECT_TRUE(table.GetAreas().empty());
    }
}

TEST_F(AreaTable, PlaysWhatBelongsToThePlace)
{
    // Place 0 is on the first area's border and counts as outside, as does nan. At 5 and 15 the
    // first area's keep flag lets the default music play on; at 25 only the area without it
    // applies, and the default music stops.
    const struct
    {
        float x;
        bool first, second, byDefault;
        size_t effects;
    } cases[] = {
        {0, false, false, true, 1},  {5, true, false, true, 1},    {15, true, true, true, 2},
        {25, false, true, false, 2}, {NAN, false, false, true, 1},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.x);
        ASSERT_TRUE(ground::Load(table, AreaFile(3)));
        table.Update({c.x, 0, 0});
        EXPECT_EQ(MusicOf(0).IsPlaying(), c.first);
        EXPECT_EQ(MusicOf(1).IsPlaying(), c.second);
        EXPECT_EQ(table.GetDefaultMusic().IsPlaying(), c.byDefault);
        EXPECT_EQ(table.GetEffects().GetCount(), c.effects);
    }
}

TEST_F(AreaTable, ResumesAnAreasMusicButRestartsTheDefaultOne)
{
    WalkTo(40);
    const int firstDefault = table.GetDefaultMusic().GetSound().value();
    WalkTo(25);
    const int areaSound = MusicOf(1).GetSound().value();
    EXPECT_LE(sounds.GetSoundStatus(firstDefault), 0);

    table.SilenceAreas();
    EXPECT_FALSE(IsAudible());
    WalkTo(25);
    // The same handle shows that the sound was paused and resumed, not started anew.
    EXPECT_EQ(MusicOf(1).GetSound(), areaSound);
    EXPECT_TRUE(IsAudible());

    WalkTo(40);
    const int secondDefault = table.GetDefaultMusic().GetSound().value();
    table.PauseDefaultMusic();
    WalkTo(40);
    EXPECT_LE(sounds.GetSoundStatus(secondDefault), 0) << "a paused sound is not left behind";

    table.Release();
    // Release ends the area's sound too, although the last place was outside that area.
    EXPECT_LE(sounds.GetSoundStatus(areaSound), 0);
    EXPECT_FALSE(IsAudible());
}
