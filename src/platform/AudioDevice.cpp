/*
 * Opens sounds as voices on one mixer and passes the listener's place on to OpenAL. A sample is
 * decoded completely here and its decoder is then dropped, while a stream hands its decoder over
 * to the voice. Positions and directions go through ToAudioSpace first, and are ignored while the
 * mixer is silent.
 */
#include "platform/AudioDevice.h"

#include "platform/audio/Mixer.h"
#include "platform/audio/MixerVoice.h"

namespace platform
{
namespace
{

// Over six minutes at the usual rate; anything longer is meant to be streamed.
constexpr size_t kMaxSampleFrames = size_t{1} << 24;

// Nothing for a sound that is too long.
std::vector<float> DecodeToMono(SoundDecoder& decoder)
{
    constexpr int kChunkFrames = 16384;
    const size_t channels = decoder.Channels();
    std::vector<float> mono;
    // A sound of exactly kMaxSampleFrames still passes, since one more round finds the empty chunk
    // and returns. A single frame more ends the loop, and the whole sound is given up.
    while (mono.size() <= kMaxSampleFrames)
    {
        const std::vector<float> chunk = decoder.Read(kChunkFrames);
        if (chunk.empty())
            return mono;
        // Averages the first and last channel of each frame. In stereo 0.2 and 0.6 give 0.4; with
        // one channel both indexes are the same and the value stays as it is.
        for (size_t first = 0; first < chunk.size(); first += channels)
            mono.push_back((chunk[first] + chunk[first + channels - 1]) / 2);
    }
    return {};
}

}  // namespace

AudioDevice::AudioDevice(AudioOutput output) : m_mixer(std::make_unique<Mixer>(output)) {}

AudioDevice::~AudioDevice() = default;

AudioOutput AudioDevice::Output() const
{
    return m_mixer->Output();
}

std::unique_ptr<Voice> AudioDevice::OpenSample(ByteSpan file)
{
    const auto decoder = SoundDecoder::Open(Bytes(file.begin(), file.end()));
    if (!decoder)
        return nullptr;

    const std::vector<float> samples = DecodeToMono(*decoder);
    if (samples.empty())
        return nullptr;
    return std::make_unique<MixerVoice>(*m_mixer, samples, decoder->SampleRate());
}

std::unique_ptr<Voice> AudioDevice::OpenStream(Bytes file)
{
    auto decoder = SoundDecoder::Open(std::move(file));
    if (!decoder)
        return nullptr;
    return std::make_unique<MixerVoice>(*m_mixer, std::move(decoder));
}

void AudioDevice::SetListenerPosition(const Vector3& position)
{
    if (m_mixer->IsSilent())
        return;

    const Vector3 place = ToAudioSpace(position);
    alListener3f(AL_POSITION, place.x, place.y, place.z);
}

void AudioDevice::SetListenerOrientation(const Vector3& front, const Vector3& up)
{
    if (m_mixer->IsSilent())
        return;

    const Vector3 ahead = ToAudioSpace(front);
    const Vector3 above = ToAudioSpace(up);
    // OpenAL wants both vectors in one array, the front before the up.
    const ALfloat orientation[] = {ahead.x, ahead.y, ahead.z, above.x, above.y, above.z};
    alListenerfv(AL_ORIENTATION, orientation);
}

std::vector<float> AudioDevice::Render(int frames)
{
    return m_mixer->Render(frames);
}

}  // namespace platform
