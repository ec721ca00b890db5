/*
 * Mixes all voices with an OpenAL loopback device and passes the result to SDL's speakers or to
 * the caller of Render. With speakers, SDL's callback pulls the mix while a feeder thread services
 * the streams and looks for a new device when the old one has gone; with loopback, Render does the
 * feeding itself. If opening fails, the mixer turns silent. One lock guards the list of voices and
 * their state.
 */
#include "platform/audio/Mixer.h"

#include "base/Log.h"
#include "platform/audio/MixerVoice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace platform
{
namespace
{

constexpr std::chrono::milliseconds kFeedInterval{50};
// 20 feeds of 50 ms make about one look a second at whether the speakers are still there.
constexpr int kFeedsBetweenLooks = 20;
constexpr int kRenderSlice = 1024;
constexpr int kOutputChannels = 2;

// A loopback device has no format of its own, so this must agree with the one OpenSpeakers asks of
// SDL and with the frame size in FillFromMix.
constexpr ALCint kMixFormat[] = {ALC_FREQUENCY,
                                 AudioDevice::kSampleRate,
                                 ALC_FORMAT_CHANNELS_SOFT,
                                 ALC_STEREO_SOFT,
                                 ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,
                                 0};

void FillFromMix(void* device, Uint8* out, int size)
{
    // A frame is two floats, 8 bytes, so a request of 8192 bytes renders 1024 frames.
    alcRenderSamplesSOFT(static_cast<ALCdevice*>(device), out, size / int{kOutputChannels * sizeof(float)});
}

}  // namespace

Mixer::Mixer(AudioOutput output) : m_output(output)
{
    m_speakersStarted = output == AudioOutput::Speakers && SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    // The context comes first, because the speakers' callback renders from m_device as soon as
    // they run.
    if (!IsSilent() && !(OpenContext() && (output == AudioOutput::Loopback || OpenSpeakers())))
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
        // Detach takes the voice off the list, which ends the loop. Voices that outlive the mixer
        // keep working without a source.
        while (!m_voices.empty())
            m_voices.back()->Detach();
    }
    // The lock is free again by now; the feeder needs it to wake and leave. The speakers close
    // before the device, which their callback uses.
    m_wake.notify_one();
    if (m_feeder.joinable())
        m_feeder.join();

    if (m_speakers != 0)
        SDL_CloseAudioDevice(m_speakers);
    if (m_speakersStarted)
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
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
    m_device = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!m_device)
        return false;

    m_context = alcCreateContext(m_device, kMixFormat);
    if (!m_context || !alcMakeContextCurrent(m_context))
        return false;

    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    return true;
}

bool Mixer::OpenSpeakers()
{
    SDL_AudioSpec format{};
    format.freq = AudioDevice::kSampleRate;
    format.format = AUDIO_F32SYS;
    format.channels = kOutputChannels;
    format.samples = kRenderSlice;
    format.callback = FillFromMix;
    format.userdata = m_device;
    // One that has gone takes the mix until there is another, so that sounds come to their end.
    const SDL_AudioDeviceID found = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
    if (found == 0)
        return false;
    // The old device closes before the new one is unpaused, so two callbacks never draw on the mix
    // at once.
    if (m_speakers != 0)
        SDL_CloseAudioDevice(m_speakers);
    m_speakers = found;
    SDL_PauseAudioDevice(m_speakers, 0);
    return true;
}

std::vector<float> Mixer::Render(int frames)
{
    std::vector<float> mix(static_cast<size_t>(std::max(frames, 0)) * kOutputChannels);
    if (m_output != AudioOutput::Loopback)
        return mix;

    const auto lock = Lock();
    // Streams are fed after each slice, so a long request can't drain them: 3000 frames go as
    // 1024, 1024 and 952.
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
    for (int feeds = 1; !m_wake.wait_for(lock, kFeedInterval, [this] { return m_closing; }); ++feeds)
    {
        FeedVoices();
        if (feeds % kFeedsBetweenLooks != 0 || SDL_GetAudioDeviceStatus(m_speakers) != SDL_AUDIO_STOPPED)
            continue;
        // Which can take a while, and the game must not wait for it.
        lock.unlock();
        OpenSpeakers();
        lock.lock();
    }
}

Vector3 ToAudioSpace(const Vector3& world)
{
    constexpr float kLimit = 1e9f;
    // Clamping alone would let NaN through. (2, infinity, 5) becomes (2, 1e9, -5).
    const auto tame = [=](float value) {
        return std::isnan(value) ? 0.0f : std::clamp(value, -kLimit, kLimit);
    };
    return {tame(world.x), tame(world.y), -tame(world.z)};
}

}  // namespace platform
