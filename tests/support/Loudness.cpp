/*
 * Makes a WAV file in memory and measures the peaks of what a device renders, so that tests can
 * judge sound by numbers.
 */
#include "tests/support/Loudness.h"

#include "base/ByteWriter.h"
#include "tests/support/Hex.h"

#include <algorithm>

Bytes Tone(float seconds)
{
    const auto frames = static_cast<uint32_t>(seconds * 22050);
    ByteWriter out;
    // The size leaves out the first 8 of the 44 bytes of the header, hence 36, and adds two bytes
    // a sample: one second gives 44,136.
    out.Append(Hex("'RIFF'")).U32(36 + frames * 2);
    out.Append(Hex("'WAVEfmt ' 10000000 0100 0100 22560000 44AC0000 0200 1000 'data'")).U32(frames * 2);
    // The step of 0.12538 is 2 pi times 440 / 22,050, the angle that the tone covers in one
    // sample.
    for (uint32_t frame = 0; frame < frames; ++frame)
        out.I16(static_cast<int16_t>(12000 * std::sin(frame * 0.12538)));
    return out.Data();
}

Levels Listen(platform::AudioDevice& device, float seconds)
{
    const int frames = static_cast<int>(seconds * platform::AudioDevice::kSampleRate);
    const std::vector<float> mix = device.Render(frames);
    Levels levels;
    // The mix holds left and right in turn, so frame 5 is found at 10 and 11.
    for (int frame = frames / 2; frame < frames; ++frame)
    {
        levels.left = std::max(levels.left, std::abs(mix[frame * 2]));
        levels.right = std::max(levels.right, std::abs(mix[frame * 2 + 1]));
    }
    return levels;
}
