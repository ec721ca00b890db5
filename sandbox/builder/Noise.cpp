/*
 * Makes repeatable noise by hashing the corners of a grid, blending between them and adding up
 * layers that double in fineness and halve in strength.
 */
#include "sandbox/builder/Noise.h"

#include "base/Math.h"

namespace
{
// The slope is 0 at both ends, so neighbouring cells meet without a crease.
float Smooth(float t)
{
    return t * t * (3 - 2 * t);
}

float Octave(uint32_t seed, float x, float y, int periodX, int periodY)
{
    const int column = ToInt(std::floor(x));
    const int row = ToInt(std::floor(y));
    const auto corner = [&](int dx, int dy) {
        // The second remainder handles negative cells: with a period of 4, column -1 gives -1,
        // then 3.
        return Hash(seed, ((column + dx) % periodX + periodX) % periodX,
                    ((row + dy) % periodY + periodY) % periodY);
    };
    const float u = Smooth(x - column);
    return Lerp(Lerp(corner(0, 0), corner(1, 0), u), Lerp(corner(0, 1), corner(1, 1), u), Smooth(y - row));
}
}  // namespace

float Hash(uint32_t seed, int a, int b)
{
    uint32_t h =
        seed * 0x9E3779B9u + static_cast<uint32_t>(a) * 0x85EBCA6Bu + static_cast<uint32_t>(b) * 0xC2B2AE35u;
    h = (h ^ h >> 16) * 0x7FEB352Du;
    h = (h ^ h >> 15) * 0x846CA68Bu;
    // The top 24 bits fit a float exactly, so the result stays below 1.
    return static_cast<float>((h ^ h >> 16) >> 8) / (1 << 24);
}

float Noise(uint32_t seed, float x, float y, int octaves, int periodX, int periodY)
{
    float sum = 0;
    float weights = 0;
    for (int octave = 0; octave < octaves; ++octave)
    {
        const int scale = 1 << octave;
        // The periods grow with the scale, so all octaves repeat at the same place.
        sum += Octave(seed + octave, x * scale, y * scale, periodX * scale, periodY * scale) / scale;
        weights += 1.0f / scale;
    }
    // Dividing by the weights keeps the sum within 0..1; four octaves weigh 1.875.
    return sum / weights;
}
