/*
 * Groups the parts of a sky with a set of colour faders for each scene light, and lists the
 * texture names for its sun, clouds and moon.
 */
#pragma once

#include "engine/world/J8SkyCloud.h"
#include "engine/world/J8SkyDome.h"
#include "engine/world/J8SkyMoon.h"
#include "engine/world/J8SkyStars.h"
#include "engine/world/J8SkySun.h"
#include "engine/world/SkyLighting.h"

struct SkyTextureNames
{
    std::array<std::string, CJ8SkySun::kLayerCount> sun;
    std::array<std::string, CJ8SkyCloud::kTypeCount> clouds;
    std::string moon;
};

// Everything that a sky's keys act on.
struct SkyParts
{
    // All three colours start white, each with its own fader.
    struct Light
    {
        CJ8SkyColorFader diffuse{kWhite};
        CJ8SkyColorFader ambient{kWhite};
        CJ8SkyColorFader specular{kWhite};
    };

    CJ8SkyDome dome;
    CJ8SkyStars stars;
    CJ8SkyMoon moon;
    CJ8SkySun sun;
    CJ8SkyCloud clouds;
    std::array<Light, SkyLighting::kLightCount> lights;
};
