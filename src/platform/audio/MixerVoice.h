#pragma once

#include "platform/Voice.h"
#include "platform/audio/SoundDecoder.h"

#include <AL/al.h>

namespace platform
{

class Mixer;

// A voice on an OpenAL source. Without one (a silent or closed mixer) it only keeps its state.
class MixerVoice final : public Voice
{
public:
    // A sample: all of it, in one channel.
    MixerVoice(Mixer& mixer, std::span<const float> samples, int sampleRate);
    // A stream.
    MixerVoice(Mixer& mixer, std::unique_ptr<SoundDecoder> decoder);
    ~MixerVoice() override;

    void Play() override;
    void Pause() override;
    void Stop() override;
    VoiceState State() const override;

    void SetGain(float gain) override;
    void SetLooping(bool looping) override;
    bool IsLooping() const override { return m_looping; }

    void SetPosition(const Vector3& position) override;
    void SetDistances(float fullGain, float silent) override;

    // For the mixer, which holds the lock: keep a stream fed; let go of the device.
    void Service();
    void Detach();

private:
    bool Attach(Mixer& mixer, int bufferCount);
    ALint SourceValue(ALenum name) const;
    VoiceState CurrentState() const;
    void RewindStream();
    void FillQueue();

    Mixer* m_mixer = nullptr;
    ALuint m_source = 0;
    std::vector<ALuint> m_buffers;
    std::vector<ALuint> m_idleBuffers;
    std::unique_ptr<SoundDecoder> m_stream;
    VoiceState m_state = VoiceState::Ready;
    bool m_looping = false;
};

}  // namespace platform
