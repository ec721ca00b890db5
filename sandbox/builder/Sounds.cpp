// Synthesises sandbox/content/sounds/*.sound into .wav and .mp3 files.

#include "sandbox/builder/Noise.h"
#include "sandbox/builder/Outline.h"

#include <sndfile.h>

#include <algorithm>
#include <cstdio>
#include <memory>

namespace
{
constexpr int kRate = 22050;

// One channel, -1..1.
using Track = std::vector<float>;

size_t ToSamples(float seconds)
{
    return ToInt<size_t>(seconds * kRate);
}

// Adds wave(sample number, progress 0..1), rising over the attack and then dying away. What runs past
// the end comes in at the start, so that a loop has no seam.
template <class Wave>
void Mix(Track& track, const Node& node, float delay, Wave wave)
{
    // A layer's own start and the delay of a note within it add up.
    const size_t start = ToSamples(node.Number("at", 0) + delay);
    const size_t length = ToSamples(node.Number("length", 0.2f));
    // At least one sample, so that the division below can't be by zero.
    const float attack = std::max(node.Number("attack", 0.004f) * kRate, 1.0f);
    const float volume = node.Number("volume", 0.4f);
    for (size_t i = 0; i < length; ++i)
    {
        const float progress = static_cast<float>(i) / static_cast<float>(length);
        // Once the attack is over, the volume falls with the square of what is left: halfway
        // through it is a quarter.
        const float envelope =
            std::min(static_cast<float>(i) / attack, 1.0f) * (1 - progress) * (1 - progress);
        // The track must not be empty, which Synthesise checks before it mixes. A layer longer
        // than the track overlaps itself.
        track[(start + i) % track.size()] += volume * envelope * wave(i, progress);
    }
}

// Hertz as a number, or a note such as "A4" or "F#3".
float Pitch(const Node& node, const std::string& text)
{
    // A letter's position is its distance from C in semitones; the blanks are the sharps. "F#3" is
    // 3 * 12 + 5 + 1 = 42, 15 below A4's 57, so 440 * 2^(-15 / 12) gives about 185 Hz.
    constexpr std::string_view kScale = "C D EF G A B";
    constexpr int kA4 = 4 * 12 + 9;

    const size_t letter = text.size() < 2 ? kScale.npos : kScale.find(text[0]);
    if (letter == kScale.npos)
        return node.ParseNumber(text);
    const int sharp = text[1] == '#';
    const float octave = node.ParseNumber(text.substr(1 + sharp));
    return 440 * std::exp2((octave * 12 + static_cast<float>(letter + sharp) - kA4) / 12);
}

// Each argument is a pitch, or "-" for a rest.
void MixTones(Track& track, const Node& node)
{
    // Notes start this many seconds apart, and a rest uses up its step too. With the default of 0
    // they sound together as a chord.
    const float step = node.Number("step", 0);
    const float glide = node.Number("glide", 1);
    const float bright = node.Number("bright", 0);
    const float overtone = node.Number("overtone", 2);
    for (size_t note = 0; note < node.arguments.size(); ++note)
    {
        if (node.arguments[note] == "-")
            continue;

        const float pitch = Pitch(node, node.arguments[note]);
        // The phase is summed sample by sample because the pitch glides; this relies on Mix
        // calling the wave once per sample, in order. A glide of 0.5 ends an octave lower.
        double phase = 0;
        Mix(track, node, step * static_cast<float>(note), [&](size_t, float progress) {
            phase += kTwoPi * pitch * Lerp(1.0f, glide, progress) / kRate;
            return static_cast<float>(std::sin(phase) + bright * (1 - progress) * std::sin(phase * overtone));
        });
    }
}

// The argument is the pitch above which the hiss is damped.
void MixNoise(Track& track, const Node& node)
{
    // The share of the way to each new random value that the level moves, about 0.28 for 1000 Hz.
    // At 1 nothing is damped.
    const float follow = std::min(kTwoPi * node.Number(0) / kRate, 1.0f);
    float level = 0;
    Mix(track, node, 0, [&](size_t sample, float) {
        level = Lerp(level, Hash(1, static_cast<int>(sample)) * 2 - 1, follow);
        // Stronger damping makes the hiss quieter; the division makes up for that.
        return level / std::sqrt(follow);
    });
}

Track Synthesise(const Node& sound)
{
    Track track(ToSamples(sound.Number(1)));
    if (track.empty())
        sound.Fail("a sound needs a length");

    for (const Node& layer : sound.children)
    {
        if (layer.keyword == "tone")
            MixTones(track, layer);
        else if (layer.keyword == "noise")
            MixNoise(track, layer);
        else
            layer.Fail("a sound is made of tones and noise");
    }
    // Clamped only after all layers are in, since layers of opposite sign may cancel out.
    for (float& sample : track)
        sample = std::clamp(sample, -1.0f, 1.0f);
    return track;
}

// The encoder goes back to finish its header, so it needs a real file.
Bytes Encode(const Node& sound, const Track& track, int format)
{
    // Closes, and thereby deletes, the scratch file however the function is left.
    const std::unique_ptr<FILE, int (*)(FILE*)> scratch(std::tmpfile(), std::fclose);
    SF_INFO info{};
    info.samplerate = kRate;
    info.channels = 1;
    info.format = format;
    // The false leaves the descriptor open after sf_close, because the file is still read below
    // and closed by scratch.
    SNDFILE* encoder = scratch ? sf_open_fd(fileno(scratch.get()), SFM_WRITE, &info, false) : nullptr;
    if (!encoder)
        sound.Fail(sf_strerror(nullptr));
    const bool written = sf_write_float(encoder, track.data(), std::ssize(track)) == std::ssize(track);
    // sf_close stands first so that it runs even after a failed write; it also completes the file.
    if (sf_close(encoder) != 0 || !written)
        sound.Fail("it could not be encoded");

    Bytes bytes;
    std::rewind(scratch.get());
    // An int, because a char could not tell the byte 0xFF from the end of the file.
    for (int byte; (byte = std::fgetc(scratch.get())) != EOF;)
        bytes.push_back(static_cast<uint8_t>(byte));
    return bytes;
}
}  // namespace

void BuildSounds(const Build& build)
{
    constexpr int kWav = int{SF_FORMAT_WAV} | SF_FORMAT_PCM_16;
    constexpr int kMp3 = int{SF_FORMAT_MPEG} | SF_FORMAT_MPEG_LAYER_III;

    for (const Node& sound : ReadOutlines(build, ".sound"))
    {
        if (sound.keyword != "sound")
            sound.Fail("a file holds only sounds");

        const std::string& name = sound.Argument(0);
        const Track track = Synthesise(sound);
        sound.RejectUnusedOptions();
        // The name's ending picks the format: MP3 for ".mp3", 16-bit WAV for the rest.
        build.Write(name, Encode(sound, track, name.ends_with(".mp3") ? kMp3 : kWav));
    }
}
