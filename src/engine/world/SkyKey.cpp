/*
 * Builds the table of fades that make up a default day. Four groups of keys, at 5:00, 9:00, 19:00
 * and 21:00, give new colours to the sky, fog, sun, clouds and lights, and a single key at 12:00
 * concerns the moon. The rows run in order of time. Nothing is kept here: each call returns a new
 * vector, which the caller may change.
 */
#include "engine/world/SkyKey.h"

// Every fade ends before the next group starts: the longest, that of the stars from 9:00, takes
// 3600 seconds, while the closest groups, 19:00 and 21:00, lie 7200 seconds apart. The night's sky
// colour is reached after 2160 seconds, at 21:36, and has no successor until 5:00. Only the Clear
// rows give the last value; in the others intensity keeps its default of 0.
std::vector<SkyKey> DefaultSkyKeys()
{
    using enum SkyKeyKind;
    // Times and durations are both in seconds, and times count from midnight: 21 * 3600 is 75600,
    // below the 86400 of kSecondsPerDay.
    constexpr uint32_t kHour = 3600;
    // This group has no row for the stars, so the night's 200 remain the target until 9:00.
    constexpr uint32_t kSunrise = 5 * kHour;
    // The rows labelled Noon start here, except the moon's; their star count reaches 0 at 10:00.
    constexpr uint32_t kMorning = 9 * kHour;
    // Used by the moon's row alone, whose duration is 0, so there is no fade.
    constexpr uint32_t kNoon = 12 * kHour;
    // No star row here either, so the count stays at 0 until 21:00.
    constexpr uint32_t kSunset = 19 * kHour;
    // The stars return with this group, 200 of them after 300 seconds, at 21:05.
    constexpr uint32_t kNight = 21 * kHour;

    // Name, kind, time, two parameters, three colours, duration, intensity.
    return {
        {"SunRise - SkyColor", SkyColor, kSunrise, 0, 0, 0xFFA57355, 0, 0, 2160},
        {"SunRise - FogColor", FogColor, kSunrise, 0, 0, 0xFF506EA0, 0, 0, 2160},
        {"SunRise - SunColor", SunColor, kSunrise, 100, 0, 0xFFA57355, 0, 0, 1800},
        {"SunRise - GlowColor", GlowColor, kSunrise, 120, 0, 0xFFA57A6E, 0, 0, 1800},
        {"SunRise - FlareColor", FlareColor, kSunrise, 150, 0, 0xFF7A5032, 0, 0, 1800},
        {"SunRise - Cloud1Color", Cloud1Color, kSunrise, 0, 0, 0xFFA57355, 0, 0, 1800},
        {"SunRise - Cloud2Color", Cloud2Color, kSunrise, 0, 0, 0xFFA57355, 0, 0, 1800},
        {"SunRise - Light0", Light0, kSunrise, 0, 0, 0xFFA57355, 0xFF73503B, 0, 1800},
        {"SunRise - Light1", Light1, kSunrise, 0, 0, 0xFF000000, 0, 0, 1800},
        {"SunRise - Light2", Light2, kSunrise, 4, 0, 0xFFA57355, 0, 0, 1800},
        {"SunRise - CLEAR", Clear, kSunrise, 4, 0, 0xFFA57355, 0, 0, 1800, 100},

        {"Noon - SkyColor", SkyColor, kMorning, 0, 0, 0xFF2E61BD, 0, 0, 2160},
        {"Noon - FogColor", FogColor, kMorning, 0, 0, 0xFFA9CBD7, 0, 0, 2160},
        {"Noon - StarCount", StarCount, kMorning, 0, 0, 0, 0, 0, 3600},
        {"Noon - SunColor", SunColor, kMorning, 100, 0, 0xFFFFFFFF, 0, 0, 1800},
        {"Noon - GlowColor", GlowColor, kMorning, 120, 0, 0xFFE0E0C0, 0, 0, 1800},
        {"Noon - FlareColor", FlareColor, kMorning, 0, 150, 0xFF606060, 0, 0, 1800},
        {"Noon - Cloud1Color", Cloud1Color, kMorning, 0, 0, 0xFFFFFFFF, 0, 0, 1800},
        {"Noon - Cloud2Color", Cloud2Color, kMorning, 0, 0, 0xFFFFFFFF, 0, 0, 1800},
        {"Noon - Light0", Light0, kMorning, 0, 0, 0xFFFFFFFF, 0xFF808080, 0, 1800},
        {"Noon - Light1", Light1, kMorning, 0, 0, 0xFF000000, 0, 0, 1800},
        {"Noon - Light2", Light2, kMorning, 0, 0, 0xFF000000, 0, 0, 1800},
        {"Noon - CLEAR", Clear, kMorning, 4, 0, 0xFFA57355, 0, 0, 1800, 100},

        {"Noon - MoonPhase", MoonPhase, kNoon, 0, 0, 0, 0, 0, 0},

        {"SunSet - SkyColor", SkyColor, kSunset, 0, 0, 0xFF62737D, 0, 0, 2160},
        {"SunSet - FogColor", FogColor, kSunset, 0, 0, 0xFF87A29F, 0, 0, 2160},
        {"SunSet - SunColor", SunColor, kSunset, 100, 0, 0xFFCB8455, 0, 0, 1800},
        {"SunSet - GlowColor", GlowColor, kSunset, 120, 0, 0xFFC08080, 0, 0, 1800},
        {"SunSet - FlareColor", FlareColor, kSunset, 150, 0, 0xFFCC8028, 0, 0, 1800},
        {"SunSet - Cloud1Color", Cloud1Color, kSunset, 0, 0, 0xFFB69874, 0, 0, 1800},
        {"SunSet - Cloud2Color", Cloud2Color, kSunset, 0, 0, 0xFFA2916B, 0, 0, 1800},
        {"SunSet - Light0", Light0, kSunset, 0, 0, 0xFF87A29F, 0xFF5E716F, 0, 1800},
        {"SunSet - Light1", Light1, kSunset, 0, 0, 0xFF000000, 0, 0, 1800},
        {"SunSet - Light2", Light2, kSunset, 4, 0, 0xFF87A29F, 0, 0, 1800},
        {"SunSet - CLEAR", Clear, kSunset, 4, 0, 0xFFA57355, 0, 0, 1800, 100},

        {"MidNight - SkyColor", SkyColor, kNight, 0, 0, 0xFF0F1231, 0, 0, 2160},
        {"MidNight - FogColor", FogColor, kNight, 0, 0, 0xFF27345F, 0, 0, 2160},
        {"MidNight - StarCount", StarCount, kNight, 200, 0, 0, 0, 0, 300},
        {"MidNight - SunColor", SunColor, kNight, 100, 0, 0xFF1E2455, 0, 0, 1800},
        {"MidNight - GlowColor", GlowColor, kNight, 120, 0, 0xFF0F1231, 0, 0, 1800},
        {"MidNight - FlareColor", FlareColor, kNight, 150, 0, 0xFF0F1231, 0, 0, 1800},
        {"MidNight - Cloud1Color", Cloud1Color, kNight, 0, 0, 0xFF9790A0, 0, 0, 1800},
        {"MidNight - Cloud2Color", Cloud2Color, kNight, 0, 0, 0xFF4F4E5C, 0, 0, 1800},
        {"MidNight - Light0", Light0, kNight, 0, 0, 0xFF313145, 0xFF0F1214, 0, 1800},
        {"MidNight - Light1", Light1, kNight, 0, 0, 0xFF000000, 0, 0, 1800},
        {"MidNight - Light2", Light2, kNight, 4, 0, 0xFFC8C864, 0, 0xFF1E1E0F, 1800},
        {"MidNight - CLEAR", Clear, kNight, 4, 0, 0xFFA57355, 0, 0, 1800, 100},
    };
}
