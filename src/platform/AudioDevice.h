#pragma once

#include "base/Bytes.h"
#include "base/Math.h"

#include <memory>
#include <vector>

namespace platform
{

class Mixer;
class Voice;

enum class AudioOutput
{
    Speakers,
    Loopback,  // nothing is heard and time stands still until Render is called
    Silent,    // what is left when there is no sound card
};

// The sound card: 44,100 Hz stereo. One exists at a time; its voices may outlive it and are then stopped.
// When silent, voices still open, and one that does not loop is over as soon as it starts.
class AudioDevice
{
public:
    static constexpr int kSampleRate = 44100;

    // Logs one line and turns silent when the output cannot be opened.
    explicit AudioDevice(AudioOutput output = AudioOutput::Speakers);
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;
    ~AudioDevice();

    AudioOutput Output() const;

    // Both take a whole WAV or MP3 file and give null when it cannot be played. A sample is decoded at
    // once and mixed down to one channel so that it can be placed; a stream is decoded while it plays.
    std::unique_ptr<Voice> OpenSample(ByteSpan file);
    std::unique_ptr<Voice> OpenStream(Bytes file);

    // World coordinates, left-handed. At first the listener is at the origin and looks along +z.
    void SetListenerPosition(const Vector3& position);
    void SetListenerOrientation(const Vector3& front, const Vector3& up);

    // Loopback only: mixes the next frames and returns them as left, right, left, right...
    std::vector<float> Render(int frames);

private:
    std::unique_ptr<Mixer> m_mixer;
};

}  // namespace platform
