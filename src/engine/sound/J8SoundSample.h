#pragma once

#include "engine/sound/J8SoundObject.h"

#include <optional>

// A short sound, decoded whole, that can be placed in the world.
class CJ8SoundSample final : public CJ8SoundObject
{
public:
    using CJ8SoundObject::CJ8SoundObject;

    void Halt() override { m_voice->Stop(); }
    void Set3DPosition(const Vector3& position) override
    {
        m_voice->SetPosition(position);
        m_position = position;
    }
    bool IsOutOfEarshot(const Vector3& listener) const override
    {
        return m_position && m_position->Distance(listener) > m_levels.silentDistance;
    }

private:
    std::unique_ptr<platform::Voice> OpenVoice(Bytes file, platform::AudioDevice& driver) const override
    {
        std::unique_ptr<platform::Voice> voice = driver.OpenSample(file);
        if (voice)
            voice->SetDistances(0, m_levels.silentDistance);
        return voice;
    }

    float VolumeFactor() const override { return m_levels.effectVolume; }

    std::optional<Vector3> m_position;  // a sound without one is heard everywhere
};
