/*
 * Plays one sound on an OpenAL source, either a sample held whole in one buffer or a stream that
 * cycles decoded chunks through several. Play rewinds and queues a stream, and Service, called
 * regularly by the mixer, takes back played buffers and refills them. Public calls take the
 * mixer's lock, while Service, Detach and the private helpers expect it to be held. When there is
 * no source, m_source is 0 and only the state is tracked.
 */
#include "platform/audio/MixerVoice.h"

#include "platform/audio/Mixer.h"

#include <AL/alext.h>

#include <algorithm>

namespace platform
{
namespace
{

// Three quarters of a second are decoded ahead at the usual rate.
constexpr int kStreamBuffers = 4;
// At 44100 Hz a chunk lasts about 186 ms, well over the mixer's 50 ms between feeds.
constexpr int kChunkFrames = 8192;

void Fill(ALuint buffer, std::span<const float> samples, int channels, int sampleRate)
{
    const ALenum format = channels == 1 ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32;
    alBufferData(buffer, format, samples.data(), static_cast<ALsizei>(samples.size_bytes()), sampleRate);
}

}  // namespace

MixerVoice::MixerVoice(Mixer& mixer, std::span<const float> samples, int sampleRate)
{
    const auto lock = Mixer::Lock();
    if (!Attach(mixer, 1))
        return;

    Fill(m_buffers.front(), samples, 1, sampleRate);
    alSourcei(m_source, AL_BUFFER, static_cast<ALint>(m_buffers.front()));
}

MixerVoice::MixerVoice(Mixer& mixer, std::unique_ptr<SoundDecoder> decoder) : m_stream(std::move(decoder))
{
    const auto lock = Mixer::Lock();
    Attach(mixer, kStreamBuffers);
}

MixerVoice::~MixerVoice()
{
    const auto lock = Mixer::Lock();
    Detach();
}

bool MixerVoice::Attach(Mixer& mixer, int bufferCount)
{
    if (!mixer.IsSilent())
        alGenSources(1, &m_source);
    // Still 0 when the mixer is silent or OpenAL has no source left. The voice then never joins
    // the mixer's list.
    if (!m_source)
        return false;

    m_buffers.resize(bufferCount);
    alGenBuffers(bufferCount, m_buffers.data());
    // The position starts at zero, so relative to the listener the sound stays at the ear until
    // SetPosition turns this off.
    alSourcei(m_source, AL_SOURCE_RELATIVE, AL_TRUE);
    m_mixer = &mixer;
    mixer.Add(*this);
    return true;
}

void MixerVoice::Detach()
{
    if (!m_source)
        return;

    // The source goes first, because OpenAL refuses to delete a buffer that a source still holds.
    alDeleteSources(1, &m_source);
    alDeleteBuffers(static_cast<ALsizei>(m_buffers.size()), m_buffers.data());
    m_source = 0;
    m_state = VoiceState::Stopped;
    m_mixer->Remove(*this);
    m_mixer = nullptr;
}

void MixerVoice::Play()
{
    const auto lock = Mixer::Lock();
    const bool resuming = m_state == VoiceState::Paused;
    m_state = VoiceState::Playing;
    if (!m_source)
        return;

    // A resumed stream keeps its queue and carries on. A sample needs no rewinding, as OpenAL
    // starts it over unless it is paused.
    if (m_stream && !resuming)
        RewindStream();
    alSourcePlay(m_source);
}

void MixerVoice::Pause()
{
    const auto lock = Mixer::Lock();
    // A stream that has just run dry is restarted or declared over first; OpenAL would ignore a
    // pause on a stopped source.
    Service();
    if (CurrentState() != VoiceState::Playing)
        return;

    m_state = VoiceState::Paused;
    if (m_source)
        alSourcePause(m_source);
}

void MixerVoice::Stop()
{
    const auto lock = Mixer::Lock();
    m_state = VoiceState::Stopped;
    if (m_source)
        alSourceStop(m_source);
}

VoiceState MixerVoice::State() const
{
    const auto lock = Mixer::Lock();
    return CurrentState();
}

// A stream's source also stops when it runs dry, so there it is Service that decides.
VoiceState MixerVoice::CurrentState() const
{
    // Without a source, a playing voice counts as over at once unless it loops, so nobody waits
    // for a sound that can't end.
    const bool over = m_source ? !m_stream && SourceValue(AL_SOURCE_STATE) == AL_STOPPED : !m_looping;
    return m_state == VoiceState::Playing && over ? VoiceState::Stopped : m_state;
}

void MixerVoice::SetGain(float gain)
{
    const auto lock = Mixer::Lock();
    // The comparison is false for NaN too, which therefore becomes silence.
    if (m_source)
        alSourcef(m_source, AL_GAIN, gain > 0.0f ? std::min(gain, 1.0f) : 0.0f);
}

void MixerVoice::SetLooping(bool looping)
{
    const auto lock = Mixer::Lock();
    m_looping = looping;
    // Streams loop in FillQueue instead: with AL_LOOPING the source would repeat its queue and
    // never release a buffer.
    if (m_source && !m_stream)
        alSourcei(m_source, AL_LOOPING, looping ? AL_TRUE : AL_FALSE);
    Service();
}

void MixerVoice::SetPosition(const Vector3& position)
{
    const auto lock = Mixer::Lock();
    if (!m_source)
        return;

    const Vector3 place = ToAudioSpace(position);
    alSourcei(m_source, AL_SOURCE_RELATIVE, AL_FALSE);
    alSource3f(m_source, AL_POSITION, place.x, place.y, place.z);
}

void MixerVoice::SetDistances(float fullGain, float silent)
{
    const auto lock = Mixer::Lock();
    if (!m_source)
        return;

    // With the mixer's linear model, distances of 10 and 50 give half gain at 30.
    alSourcef(m_source, AL_REFERENCE_DISTANCE, fullGain);
    alSourcef(m_source, AL_MAX_DISTANCE, silent);
}

ALint MixerVoice::SourceValue(ALenum name) const
{
    ALint value = 0;
    alGetSourcei(m_source, name, &value);
    return value;
}

void MixerVoice::Service()
{
    if (!m_source || !m_stream || m_state != VoiceState::Playing)
        return;

    // Asked first: were the source to run dry just after the queue is tidied, it would replay old chunks.
    const bool ranDry = SourceValue(AL_SOURCE_STATE) == AL_STOPPED;
    // OpenAL writes the name of each released buffer straight into the new entry of the idle list.
    for (ALint played = SourceValue(AL_BUFFERS_PROCESSED); played > 0; --played)
        alSourceUnqueueBuffers(m_source, 1, &m_idleBuffers.emplace_back());
    FillQueue();

    // An empty queue after refilling means the decoder has no more. Otherwise the source had
    // merely starved and must be started again, as queuing alone does not do it.
    if (SourceValue(AL_BUFFERS_QUEUED) == 0)
        m_state = VoiceState::Stopped;
    else if (ranDry)
        alSourcePlay(m_source);
}

void MixerVoice::RewindStream()
{
    alSourceRewind(m_source);
    // Releases the whole queue, which OpenAL allows only once the source has been rewound or
    // stopped. All buffers are then idle.
    alSourcei(m_source, AL_BUFFER, 0);
    m_idleBuffers = m_buffers;
    m_stream->Rewind();
    FillQueue();
}

void MixerVoice::FillQueue()
{
    for (; !m_idleBuffers.empty(); m_idleBuffers.pop_back())
    {
        std::vector<float> samples = m_stream->Read(kChunkFrames);
        // Rewinds once per buffer, so a file that yields nothing even from its start can't loop
        // here for ever. A looping file of 10000 frames gives chunks of 8192, 1808, then 8192
        // again.
        if (samples.empty() && m_looping)
        {
            m_stream->Rewind();
            samples = m_stream->Read(kChunkFrames);
        }
        // The buffer stays on the idle list for a later call.
        if (samples.empty())
            return;

        Fill(m_idleBuffers.back(), samples, m_stream->Channels(), m_stream->SampleRate());
        alSourceQueueBuffers(m_source, 1, &m_idleBuffers.back());
    }
}

}  // namespace platform
