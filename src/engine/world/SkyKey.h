#pragma once

#include "base/Color.h"

#include <string>
#include <vector>

constexpr uint32_t kSecondsPerDay = 86400;

// What a key changes. A number without a name here changes nothing.
enum class SkyKeyKind : int32_t
{
    SkyColor,
    FogColor,
    StarCount,
    MoonPhase,
    SunColor,  // these three also set a size
    GlowColor,
    FlareColor,
    Cloud1Color,
    Cloud2Color,
    CloudTypes,
    Light0,
    Light1,
    Light2,
    Clear,
    Snow,
    Rain,
};

// At one second of the day, one property of the sky starts to fade to a new value.
struct SkyKey
{
    std::string name{};  // only a label
    SkyKeyKind kind = SkyKeyKind::SkyColor;
    uint32_t time = 0;
    // A number of stars, thousandths of the screen's width, a cloud type or the range of light 2.
    int32_t parameter1 = 0;
    int32_t parameter2 = 0;  // the other cloud type
    Color color = 0;         // of a light: its diffuse colour
    Color ambient = 0;
    Color specular = 0;
    float duration = 0;     // seconds
    uint8_t intensity = 0;  // of the weather, in percent
};

// The day of a zone that has no sky file.
std::vector<SkyKey> DefaultSkyKeys();
