#pragma once

#include "base/Bytes.h"

#include <sndfile.h>

#include <memory>

namespace platform
{

// Decodes a WAV or MP3 file of one or two channels that lies in memory.
class SoundDecoder
{
public:
    // Null for anything else.
    static std::unique_ptr<SoundDecoder> Open(Bytes file);

    SoundDecoder(const SoundDecoder&) = delete;
    SoundDecoder& operator=(const SoundDecoder&) = delete;
    ~SoundDecoder();

    int Channels() const { return m_info.channels; }
    int SampleRate() const { return m_info.samplerate; }

    // Up to that many frames, interleaved, from -1 to 1; none at the end.
    std::vector<float> Read(int frames);
    void Rewind();

private:
    explicit SoundDecoder(Bytes file);

    sf_count_t FileSize() const { return static_cast<sf_count_t>(m_file.size()); }
    sf_count_t SeekInFile(sf_count_t offset, int origin);
    sf_count_t ReadFromFile(void* out, sf_count_t wanted);

    Bytes m_file;
    sf_count_t m_position = 0;
    SF_INFO m_info{};
    SNDFILE* m_sound = nullptr;
};

}  // namespace platform
