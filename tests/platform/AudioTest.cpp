#include "platform/AudioDevice.h"

#include "base/ByteWriter.h"
#include "platform/Voice.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Paths.h"

#include <gmock/gmock.h>

#include <cmath>
#include <fstream>

using namespace platform;

namespace
{

// A 440 Hz tone of one channel at 22,050 Hz.
Bytes Tone(float seconds)
{
    const auto frames = static_cast<uint32_t>(seconds * 22050);
    ByteWriter out;
    out.Append(Hex("'RIFF'")).U32(36 + frames * 2);
    out.Append(Hex("'WAVEfmt ' 10000000 0100 0100 22560000 44AC0000 0200 1000 'data'")).U32(frames * 2);
    for (uint32_t frame = 0; frame < frames; ++frame)
        out.I16(static_cast<int16_t>(12000 * std::sin(frame * 0.12538)));
    return out.Data();
}

struct Levels
{
    float left = 0;
    float right = 0;
};

// The peaks of the second half of that time, when changes of gain have settled.
Levels Listen(AudioDevice& device, float seconds)
{
    const int frames = static_cast<int>(seconds * AudioDevice::kSampleRate);
    const std::vector<float> mix = device.Render(frames);
    Levels levels;
    for (int frame = frames / 2; frame < frames; ++frame)
    {
        levels.left = std::max(levels.left, std::abs(mix[frame * 2]));
        levels.right = std::max(levels.right, std::abs(mix[frame * 2 + 1]));
    }
    return levels;
}

constexpr float kAudible = 0.05f;
constexpr float kQuiet = 0.001f;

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
    const Levels near = at({108, 0, 100});
    EXPECT_GT(near.right, 3 * near.left);
    EXPECT_NEAR(at({124, 0, 100}).right, near.right / 3, 0.01f);
    EXPECT_LT(at({133, 0, 100}).right, kQuiet);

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
        Listen(device, 0.2f);
        EXPECT_EQ(voice->State(), VoiceState::Stopped) << "it resumed where it was";

        voice->Play();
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
    music->SetLooping(true);
    EXPECT_EQ(click->State(), VoiceState::Stopped);
    EXPECT_EQ(music->State(), VoiceState::Playing);
}

}  // namespace
