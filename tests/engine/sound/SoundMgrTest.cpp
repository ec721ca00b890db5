/*
 * Checks the sound manager by listening to its output. The driver is opened for loopback, so a
 * test plays sounds through the manager and Hear measures how loud left and right are over a
 * stretch of time. The levels, handles and states are then compared with what distances, settings
 * and limits call for.
 */
#include "engine/sound/J8SoundMgr.h"

#include "platform/Files.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Loudness.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

namespace
{
constexpr int kClick = 9000;
constexpr const char* kMusic = "Snd\\Theme.mp3";

class Sound : public testing::Test
{
protected:
    Sound()
    {
        platform::SaveFile("tone.wav", Tone(0.5f));
        sounds.OpenDriver(platform::AudioOutput::Loopback);
    }

    Levels Hear(float seconds)
    {
        // Listening comes before the tick, so a pause or a new volume set just before has to act
        // without waiting for one.
        const Levels levels = Listen(*sounds.GetDriver(), seconds);
        sounds.Tick();
        return levels;
    }

    Levels HearToneAt(const Vector3& position)
    {
        int handle = sounds.PlaySound("tone.wav", &position);
        const Levels levels = Hear(0.1f);
        // StopSound overwrites the handle, so it cannot be const. The further 0.1 seconds keep the
        // rest of this tone out of the next measurement.
        sounds.StopSound(handle);
        Hear(0.1f);
        return levels;
    }

    // Declared before the manager, so it is built first and destroyed last.
    TempInstallation installation{TempInstallation::Contents::Sample};
    CJ8SoundMgr sounds;
};

TEST_F(Sound, IsLouderOnItsSideAndFadesWithDistance)
{
    sounds.SetListenerPosition({50, 0, 50});
    sounds.SetListenerOrientation({1, 0, 0}, {0, 1, 0});
    const Levels near = HearToneAt({50, 0, 42});
    EXPECT_GT(near.right, 3 * near.left);
    EXPECT_NEAR(HearToneAt({50, 0, 26}).right, near.right / 3, 0.01f);
    EXPECT_LT(HearToneAt({50, 0, 17}).right, kQuiet);

    sounds.SetSFXDistances(64);
    sounds.SetSFXVolume(0.5f);
    // This tone is 16 away. Halving the volume accounts for the whole difference, so with 64 set,
    // 16 is as loud as 8 was before.
    EXPECT_NEAR(HearToneAt({50, 0, 34}).right, near.right / 2, 0.01f);
}

TEST_F(Sound, EndsByItselfUnlessItLoops)
{
    int once = sounds.PlaySoundByID(kClick);
    const int loop = sounds.PlaySound("tone.wav");
    sounds.SetSoundLoopCount(loop, true);
    EXPECT_GT(Hear(2).left, kAudible);
    EXPECT_EQ(sounds.GetSoundStatus(once), 0);
    sounds.StopSound(once);
    EXPECT_EQ(once, kNoSound);

    sounds.HaltSound(loop);
    EXPECT_LT(Hear(0.2f).left, kQuiet);
    sounds.StartSound(loop);
    EXPECT_GT(Hear(0.2f).left, kAudible);

    // What never ends follows the setting, or it could not be muted.
    sounds.SetSFXVolume(0);
    EXPECT_LT(Hear(0.2f).left, kQuiet);
}

TEST_F(Sound, MusicPausesAndFollowsItsVolumeAtOnce)
{
    const Vector3 farAway{500, 0, 0};
    // At this distance an effect would be inaudible; music ignores its position.
    const int music = sounds.PlaySound(kMusic, &farAway);
    EXPECT_GT(Hear(0.4f).left, kAudible);

    sounds.HaltSound(music);
    EXPECT_LT(Hear(0.2f).left, kQuiet);
    sounds.StartSound(music);
    EXPECT_GT(Hear(0.2f).left, kQuiet);

    sounds.SetBGMVolume(0);
    EXPECT_LT(Hear(0.2f).left, kQuiet);
    // The setting leaves the sound's own volume as it was.
    EXPECT_EQ(sounds.GetVolume(music), 1);
}

TEST_F(Sound, TheThirtyThirdIsRefusedUntilOneEnds)
{
    for (int handle = 0; handle < 32; ++handle)
        ASSERT_EQ(sounds.PlaySoundByID(kClick), handle);
    EXPECT_EQ(sounds.PlaySoundByID(kClick), kNoSound);
    Hear(0.2f);
    // Handles count on: the refused call used up no number, and those of ended sounds are not
    // given out again.
    EXPECT_EQ(sounds.PlaySoundByID(kClick), 32);

    // Those that are out of earshot make room.
    const Vector3 farAway{500, 0, 0};
    while (sounds.GetCount() < 32)
        sounds.PlaySoundByID(kClick, &farAway);
    // The new sound replaces a distant one, so the count stays at 32 and the audible sound with
    // handle 32 plays on.
    EXPECT_NE(sounds.PlaySoundByID(kClick), kNoSound);
    EXPECT_EQ(sounds.GetSoundStatus(32), 1);
    EXPECT_EQ(sounds.GetCount(), 32u);
}

TEST_F(Sound, WhatCannotBePlayedHasNoHandle)
{
    platform::SaveFile("text.wav", "not a sound");
    const LogCapture log;
    EXPECT_EQ(sounds.PlaySoundByID(-5), kNoSound);
    EXPECT_EQ(sounds.PlaySound("absent.mp3"), kNoSound);
    EXPECT_EQ(sounds.PlaySound("text.wav"), kNoSound);
    EXPECT_TRUE(log.Contains("absent.mp3 - Can't open sound") && log.Contains("text.wav - Can't play sound"));

    sounds.Close();
    EXPECT_EQ(sounds.PlaySoundByID(kClick), kNoSound);
}

TEST_F(Sound, SettingsAreCompletedAndKeptInRange)
{
    // Values beyond 0 to 1 move to the nearer end, and nan becomes 1.
    for (const auto& [text, volume] : {std::pair{"1.7", 1.0f}, {"-2", 0.0f}, {"0.25", 0.25f}, {"nan", 1.0f}})
    {
        platform::SaveFile(kSharedSettingsFile, std::string("[SOUND]\nSFXVOLUME=") + text);
        sounds.LoadSettings();
        EXPECT_EQ(sounds.GetSFXVolume(), volume) << text;
    }

    // The file held a single key, so LoadSettings has added these.
    const CIniFile file(kSharedSettingsFile);
    EXPECT_EQ(file.FindInt("SOUND", "RATE"), 22050);
    EXPECT_EQ(file.FindString("SOUND", "BGMVOLUME"), "1.0");
}
}  // namespace
