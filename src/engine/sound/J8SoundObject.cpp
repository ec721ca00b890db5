/*
 * Opens a sound file through the subclass's OpenVoice and sets the gain to the sound's own volume
 * times the factor for its kind.
 */
#include "engine/sound/J8SoundObject.h"

#include "base/Log.h"
#include "platform/Files.h"

bool CJ8SoundObject::Open(std::string_view fileName, platform::AudioDevice& driver)
{
    std::optional<Bytes> file = platform::ReadFile(fileName);
    m_voice = file ? OpenVoice(std::move(*file), driver) : nullptr;
    // The optional still holds a value after the move, so it tells an unplayable file from a
    // missing one.
    if (!m_voice)
        WriteLog("{} - Can't {} sound", fileName, file ? "play" : "open");
    return m_voice != nullptr;
}

void CJ8SoundObject::SetVolume(float volume)
{
    m_volume = volume;
    m_voice->SetGain(volume * VolumeFactor());
}
