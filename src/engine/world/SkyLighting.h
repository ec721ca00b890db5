#pragma once

#include "base/Color.h"
#include "base/Math.h"

#include <array>
#include <optional>

// What the sky says about the three lights of the scene.
struct SkyLighting
{
    static constexpr size_t kLightCount = 3;

    struct Colors
    {
        Color diffuse = 0;
        Color ambient = 0;
        Color specular = 0;
    };

    std::array<Colors, kLightCount> lights;
    float sunAngle = 0;  // a quarter turn at noon
    std::optional<Vector3> fixedDirection;
    float thirdLightRange = 0;
};
