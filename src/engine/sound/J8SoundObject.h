#pragma once

#include "base/Bytes.h"
#include "engine/sound/SoundLevels.h"
#include "platform/AudioDevice.h"
#include "platform/Voice.h"

#include <memory>
#include <string_view>

// One live sound of the sound manager. Nothing but Open may be called until Open has succeeded.
class CJ8SoundObject
{
public:
    CJ8SoundObject(int handle, const SoundLevels& levels) : m_levels(levels), m_handle(handle) {}
    virtual ~CJ8SoundObject() = default;

    // False, with a log line, for a file that is missing or cannot be played.
    bool Open(std::string_view fileName, platform::AudioDevice& driver);

    int GetHandle() const { return m_handle; }

    void Start() { m_voice->Play(); }
    virtual void Halt() = 0;
    bool IsFinished() const { return m_voice->State() == platform::VoiceState::Stopped; }

    float GetVolume() const { return m_volume; }
    // It is heard multiplied by the setting for its kind of sound, as that is now.
    void SetVolume(float volume);

    bool IsLooping() const { return m_voice->IsLooping(); }
    void SetLooping(bool loop) { m_voice->SetLooping(loop); }

    virtual void Set3DPosition(const Vector3& position) = 0;
    virtual bool IsOutOfEarshot(const Vector3& /*listener*/) const { return false; }

protected:
    virtual std::unique_ptr<platform::Voice> OpenVoice(Bytes file, platform::AudioDevice& driver) const = 0;
    virtual float VolumeFactor() const = 0;

    const SoundLevels& m_levels;
    std::unique_ptr<platform::Voice> m_voice;

private:
    int m_handle;
    float m_volume = 1;
};
