#pragma once

#include <array>
#include <cstdint>

namespace gfx
{

// What the screen shows for each value of one channel.
using GammaCurve = std::array<uint8_t, 256>;

// Bends by gamma, spreads around the middle grey by contrast, then adds brightness (in steps of 1/255).
// The defaults change nothing.
GammaCurve MakeGammaCurve(int brightness = 0, float contrast = 1, float gamma = 1);

struct GammaRamp
{
    GammaCurve red = MakeGammaCurve();
    GammaCurve green = MakeGammaCurve();
    GammaCurve blue = MakeGammaCurve();

    bool operator==(const GammaRamp&) const = default;
};

}  // namespace gfx
