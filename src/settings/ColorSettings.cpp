/*
 * Moves the colour correction between the three channels and an INI file. Load and Save build the
 * same key names from the channel's name, so whatever one writes the other finds.
 */
#include "settings/ColorSettings.h"

#include "settings/IniFile.h"

#include <algorithm>
#include <string>

namespace
{

constexpr std::string_view kSection = "COLORCORRECT";
// In the order of ColorSettings::channels, as both are read with the same index.
constexpr std::array<const char*, 3> kChannelNames = {"RED", "GREEN", "BLUE"};

constexpr float kMinGamma = 0.1f;
constexpr float kMaxGamma = 10.0f;

}  // namespace

void ColorSettings::Load(CIniFile& file)
{
    for (size_t i = 0; i < channels.size(); ++i)
    {
        const std::string name = kChannelNames[i];
        // A missing key gives the neutral value, and one out of range goes to the nearest limit:
        // BRIGHT_RED = 200 is loaded as 128.
        channels[i] = {
            .brightness =
                std::clamp(file.GetInt(kSection, "BRIGHT_" + name, 0), -kMaxBrightness, kMaxBrightness),
            .contrast =
                std::clamp(file.GetFloat(kSection, "CONTRAST_" + name, 1.0f), kMinContrast, kMaxContrast),
            .gamma = std::clamp(file.GetFloat(kSection, "GAMMA_" + name, 1.0f), kMinGamma, kMaxGamma),
        };
    }
}

void ColorSettings::Save(CIniFile& file) const
{
    for (size_t i = 0; i < channels.size(); ++i)
    {
        const std::string name = kChannelNames[i];
        file.SetInt(kSection, "BRIGHT_" + name, channels[i].brightness);
        file.SetFloat(kSection, "CONTRAST_" + name, channels[i].contrast);
        file.SetFloat(kSection, "GAMMA_" + name, channels[i].gamma);
    }
}
