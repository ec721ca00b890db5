#include "platform/audio/Mixer.h"

#include "base/Log.h"
#include "platform/audio/MixerVoice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

namespace platform
{
namespace
{

constexpr std::chrono::milliseconds kFeedInterval{50};
constexpr int kRenderSlice = 1024;
constexpr int kOutputChannels = 2;

constexpr ALCint kSpeakerFormat[] = {ALC_FREQUENCY, AudioDevice::kSampleRate, 0};
constexpr ALCint kLoopbackFormat[] = {ALC_FREQUENCY,
                                      AudioDevice::kSampleRate,
                                      ALC_FORMAT_CHANNELS_SOFT,
                                      ALC_STEREO_SOFT,
                                      ALC_FORMAT_TYPE_SOFT,
                                      ALC_FLOAT_SOFT,
                                      0};

}  // namespace

Mixer::Mixer(AudioOutput output) : m_output(output)
{
    if (!IsSilent() && !OpenContext())
    {
        WriteLog("No sound device: the game runs silent");
        m_output = AudioOutput::Silent;
    }
    if (m_output == AudioOutput::Speakers)
        m_feeder = std::thread([this] { FeedUntilClosed(); });
}

Mixer::~Mixer()
{
    {
        const auto lock = Lock();
        m_closing = true;
        while (!m_voices.empty())
            m_voices.back()->Detach();
    }
    m_wake.notify_one();
    if (m_feeder.joinable())
        m_feeder.join();

    if (m_context)
    {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(m_context);
    }
    if (m_device)
        alcCloseDevice(m_device);
}

std::unique_lock<std::mutex> Mixer::Lock()
{
    static std::mutex mutex;
    return std::unique_lock(mutex);
}

bool Mixer::OpenContext()
{
    const bool loopback = m_output == AudioOutput::Loopback;
    m_device = loopback ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
    if (!m_device)
        return false;

    m_context = alcCreateContext(m_device, loopback ? kLoopbackFormat : kSpeakerFormat);
    if (!m_context || !alcMakeContextCurrent(m_context))
        return false;

    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    return true;
}

std::vector<float> Mixer::Render(int frames)
{
    std::vector<float> mix(static_cast<size_t>(std::max(frames, 0)) * kOutputChannels);
    if (m_output != AudioOutput::Loopback)
        return mix;

    const auto lock = Lock();
    for (int done = 0; done < frames; done += kRenderSlice)
    {
        alcRenderSamplesSOFT(m_device, &mix[static_cast<size_t>(done) * kOutputChannels],
                             std::min(kRenderSlice, frames - done));
        FeedVoices();
    }
    return mix;
}

void Mixer::FeedVoices()
{
    for (MixerVoice* voice : m_voices)
        voice->Service();
}

void Mixer::FeedUntilClosed()
{
    auto lock = Lock();
    while (!m_wake.wait_for(lock, kFeedInterval, [this] { return m_closing; }))
        FeedVoices();
}

Vector3 ToAudioSpace(const Vector3& world)
{
    constexpr float kLimit = 1e9f;
    const auto tame = [=](float value) {
        return std::isnan(value) ? 0.0f : std::clamp(value, -kLimit, kLimit);
    };
    return {tame(world.x), tame(world.y), -tame(world.z)};
}

}  // namespace platform
