#pragma once

#include "engine/sound/J8SoundObject.h"

// Music or another long sound, decoded while it plays.
class CJ8SoundStream final : public CJ8SoundObject
{
public:
    using CJ8SoundObject::CJ8SoundObject;

    void Halt() override { m_voice->Pause(); }
    // A stream sounds the same everywhere.
    void Set3DPosition(const Vector3&) override {}

private:
    std::unique_ptr<platform::Voice> OpenVoice(Bytes file, platform::AudioDevice& driver) const override
    {
        return driver.OpenStream(std::move(file));
    }

    float VolumeFactor() const override { return m_levels.streamVolume; }
};
