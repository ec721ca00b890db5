/*
 * Decodes sound files held in memory through libsndfile, whose file access is redirected to
 * callbacks over m_file and m_position. Open screens the first bytes, constructs the decoder and
 * rejects unsuitable formats; Read and Rewind then work on the open sound. The callbacks hold the
 * object's address, so it must stay where it is while the sound is open.
 */
#include "platform/audio/SoundDecoder.h"

#include <algorithm>
#include <cmath>

namespace platform
{
namespace
{

constexpr int kMinSampleRate = 1000;
constexpr int kMaxSampleRate = 192000;

// The library knows dozens of formats; the others' parsers need never see outside bytes.
bool LooksLikeWavOrMp3(std::string_view file)
{
    return file.starts_with("RIFF") || file.starts_with("ID3") || file.starts_with('\xFF');
}

SoundDecoder& Self(void* user)
{
    return *static_cast<SoundDecoder*>(user);
}

}  // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::Open(Bytes file)
{
    if (!LooksLikeWavOrMp3(AsText(file)))
        return nullptr;

    std::unique_ptr<SoundDecoder> decoder(new SoundDecoder(std::move(file)));
    const SF_INFO& info = decoder->m_info;
    // The order matters: without a sound, m_info describes nothing. The limit of two channels
    // matches the mono and stereo formats that voices play.
    if (!decoder->m_sound || info.frames <= 0 || info.channels < 1 || info.channels > 2 ||
        info.samplerate < kMinSampleRate || info.samplerate > kMaxSampleRate)
    {
        return nullptr;
    }
    return decoder;
}

SoundDecoder::SoundDecoder(Bytes file) : m_file(std::move(file))
{
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* user) { return Self(user).FileSize(); };
    io.seek = [](sf_count_t offset, int origin, void* user) { return Self(user).SeekInFile(offset, origin); };
    io.read = [](void* out, sf_count_t wanted, void* user) { return Self(user).ReadFromFile(out, wanted); };
    io.tell = [](void* user) { return Self(user).m_position; };
    // The library already calls back from within this call, so m_file and m_position must be ready
    // before it.
    m_sound = sf_open_virtual(&io, SFM_READ, &m_info, this);
}

SoundDecoder::~SoundDecoder()
{
    if (m_sound)
        sf_close(m_sound);
}

std::vector<float> SoundDecoder::Read(int frames)
{
    std::vector<float> samples(static_cast<size_t>(frames) * Channels());
    // A failed read counts as the end, and the result shrinks to what was really decoded.
    const sf_count_t decoded = std::max<sf_count_t>(sf_readf_float(m_sound, samples.data(), frames), 0);
    samples.resize(decoded * Channels());

    // A floating-point file can hold anything, and one NaN would silence the whole mix.
    for (float& sample : samples)
        sample = std::isnan(sample) ? 0.0f : std::clamp(sample, -1.0f, 1.0f);
    return samples;
}

void SoundDecoder::Rewind()
{
    sf_seek(m_sound, 0, SEEK_SET);
}

sf_count_t SoundDecoder::SeekInFile(sf_count_t offset, int origin)
{
    const sf_count_t base = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? m_position : FileSize();
    // Keeps the position from 0 to the file's size, which ReadFromFile relies on. In a file of 100
    // bytes, 50 onward from 90 is cut to 10 and lands on 100.
    m_position = base + std::clamp(offset, -base, FileSize() - base);
    return m_position;
}

sf_count_t SoundDecoder::ReadFromFile(void* out, sf_count_t wanted)
{
    // At the end of the file this is 0, which tells the library that there is no more.
    const sf_count_t count = std::clamp<sf_count_t>(wanted, 0, FileSize() - m_position);
    std::copy_n(m_file.begin() + m_position, count, static_cast<uint8_t*>(out));
    m_position += count;
    return count;
}

}  // namespace platform
