#pragma once

#include "base/Math.h"

namespace platform
{

enum class VoiceState
{
    Ready,  // opened and never started
    Playing,
    Paused,
    Stopped,  // by Stop or by reaching its end
};

// One sound, opened by the AudioDevice. It falls silent when destroyed. Streams feed themselves.
class Voice
{
public:
    virtual ~Voice() = default;

    // Resumes a paused voice; starts any other from its beginning.
    virtual void Play() = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;
    virtual VoiceState State() const = 0;

    // 0 to 1.
    virtual void SetGain(float gain) = 0;
    virtual void SetLooping(bool looping) = 0;
    virtual bool IsLooping() const = 0;

    // Until it is given a position, a voice sounds the same wherever the listener goes.
    virtual void SetPosition(const Vector3& position) = 0;
    // Full gain up to the first distance, fading evenly to silence at the second.
    virtual void SetDistances(float fullGain, float silent) = 0;
};

}  // namespace platform
