/*
 * Computes a 256-entry curve in floating point, replacing unusable contrast or gamma values with
 * 1.
 */
#include "platform/gfx/GammaRamp.h"

#include <cmath>

namespace gfx
{

GammaCurve MakeGammaCurve(int brightness, float contrast, float gamma)
{
    if (!std::isfinite(contrast))
        contrast = 1;
    if (!std::isfinite(gamma) || gamma <= 0)
        gamma = 1;

    GammaCurve curve{};
    for (size_t value = 0; value < curve.size(); ++value)
    {
        const double bent = std::pow(static_cast<double>(value) / 255, 1.0 / gamma);
        // Contrast 2 takes value 0 to -127.5, which the clamp below brings back to 0.
        const double shown = ((bent - 0.5) * contrast + 0.5) * 255 + brightness;
        curve[value] = static_cast<uint8_t>(std::lround(std::fmin(std::fmax(shown, 0), 255)));
    }
    return curve;
}

}  // namespace gfx
