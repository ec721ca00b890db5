#pragma once

#include "platform/AudioDevice.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <condition_variable>
#include <mutex>
#include <thread>

namespace platform
{

class MixerVoice;

// OpenAL mixes, and SDL carries the mix to the speakers: to whichever the desktop names, now or later. A
// thread keeps the streams fed while the main thread is loading.
class Mixer
{
public:
    explicit Mixer(AudioOutput output);
    ~Mixer();

    AudioOutput Output() const { return m_output; }
    bool IsSilent() const { return m_output == AudioOutput::Silent; }

    // Held around everything that touches a voice.
    static std::unique_lock<std::mutex> Lock();

    // The caller holds the lock.
    void Add(MixerVoice& voice) { m_voices.push_back(&voice); }
    void Remove(MixerVoice& voice) { std::erase(m_voices, &voice); }

    std::vector<float> Render(int frames);

private:
    bool OpenContext();
    bool OpenSpeakers();
    void FeedVoices();
    void FeedUntilClosed();

    AudioOutput m_output;
    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    bool m_speakersStarted = false;
    uint32_t m_speakers = 0;
    std::vector<MixerVoice*> m_voices;
    bool m_closing = false;
    std::condition_variable m_wake;
    std::thread m_feeder;
};

// OpenAL's space is right-handed, and it must not be given anything but numbers.
Vector3 ToAudioSpace(const Vector3& world);

}  // namespace platform
