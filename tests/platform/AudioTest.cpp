/*
 * Plays generated tones through a loopback device, so that loudness can be measured without a
 * sound card; only the last test asks for real speakers. Opening gives a voice that belongs to the
 * caller, Play starts it, and Listen lets the given seconds of sound pass and reports the left and
 * right levels. Voice states move on as sound is taken out, so the order and lengths of the Listen
 * calls decide what each test sees.
 */
#include "platform/AudioDevice.h"

#include "platform/Voice.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Loudness.h"
#include "tests/support/Paths.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace platform;

namespace
{

TEST(Audio, PlacesASampleInTheLeftHandedWorld)
{
    AudioDevice device(AudioOutput::Loopback);
    const auto voice = device.OpenSample(Tone(2));
    voice->SetDistances(0, 32);
    device.SetListenerPosition({100, 0, 100});
    voice->Play();
    EXPECT_GT(Listen(device, 0.1f).left, kAudible) << "without a position it follows the listener";

    const auto at = [&](Vector3 position) {
        voice->SetPosition(position);
        return Listen(device, 0.1f);
    };
    // Loudness falls in a straight line from distance 0 to 32: at 8 units it is 24/32, at 24 units
    // 8/32, hence a third, and at 33 units nothing is left.
    const Levels near = at({108, 0, 100});
    EXPECT_GT(near.right, 3 * near.left);
    EXPECT_NEAR(at({124, 0, 100}).right, near.right / 3, 0.01f);
    EXPECT_LT(at({133, 0, 100}).right, kQuiet);

    // Facing +x with y up, a left-handed listener has +z on the left, so a voice at z 108 moves to
    // the other ear.
    device.SetListenerOrientation({1, 0, 0}, {0, 1, 0});
    const Levels turned = at({100, 0, 108});
    EXPECT_GT(turned.left, 3 * turned.right);

    voice->SetGain(0.5f);
    EXPECT_NEAR(Listen(device, 0.1f).left, turned.left / 2, 0.01f);
}

TEST(Audio, SamplesAndStreamsPauseEndAndLoopAlike)
{
    AudioDevice device(AudioOutput::Loopback);
    for (const auto& voice : {device.OpenSample(Tone(2)), device.OpenStream(Tone(2))})
    {
        EXPECT_EQ(voice->State(), VoiceState::Ready);
        voice->Play();
        EXPECT_GT(Listen(device, 1).left, kAudible);

        voice->Pause();
        EXPECT_LT(Listen(device, 2).left, kQuiet);
        EXPECT_EQ(voice->State(), VoiceState::Paused);

        voice->Play();
        EXPECT_GT(Listen(device, 0.9f).left, kAudible);
        EXPECT_EQ(voice->State(), VoiceState::Playing);
        // 1 + 0.9 + 0.2 seconds exceed the two-second tone; the paused time does not count.
        Listen(device, 0.2f);
        EXPECT_EQ(voice->State(), VoiceState::Stopped) << "it resumed where it was";

        voice->Play();
        // Looping may be switched on while the voice already plays, and five seconds outlast the
        // tone.
        voice->SetLooping(true);
        EXPECT_GT(Listen(device, 5).left, kAudible);
        voice->Stop();
        EXPECT_LT(Listen(device, 0.1f).left, kQuiet);
    }
}

TEST(Audio, StreamsAnMp3)
{
    std::ifstream file(SourceFolder() / "fuzz/seeds/sound/tone.mp3", std::ios::binary);
    AudioDevice device(AudioOutput::Loopback);
    const auto voice = device.OpenStream(Bytes(std::istreambuf_iterator<char>(file), {}));
    ASSERT_TRUE(voice);
    voice->Play();
    voice->SetLooping(true);
    EXPECT_GT(Listen(device, 3).left, kAudible);
}

TEST(Audio, RefusesWhatHoldsNoSound)
{
    AudioDevice device(AudioOutput::Loopback);
    for (const Bytes& file : {Bytes(), Hex("'RIFF' 04000000 'WAVE'"), Hex("'not a sound'"), Tone(0)})
    {
        EXPECT_FALSE(device.OpenSample(file));
        EXPECT_FALSE(device.OpenStream(file));
    }
}

TEST(Audio, AVoiceMayOutliveTheDevice)
{
    std::unique_ptr<Voice> voice;
    {
        AudioDevice device(AudioOutput::Loopback);
        voice = device.OpenStream(Tone(1));
        voice->Play();
    }
    voice->SetGain(1);
    EXPECT_EQ(voice->State(), VoiceState::Stopped);
}

TEST(Audio, WithoutASoundCardOnlyLoopsGoOn)
{
    const LogCapture log;
    AudioDevice device(AudioOutput::Speakers);
    EXPECT_EQ(device.Output(), AudioOutput::Silent);
    EXPECT_EQ(log.Lines().size(), 1u);

    const auto click = device.OpenSample(Tone(1));
    const auto music = device.OpenStream(Tone(1));
    click->Play();
    music->Play();
    // Set after Play, this must still keep the music going, whereas the click counts as finished
    // at once.
    music->SetLooping(true);
    EXPECT_EQ(click->State(), VoiceState::Stopped);
    EXPECT_EQ(music->State(), VoiceState::Playing);
}

}  // namespace
