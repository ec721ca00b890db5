#pragma once

#include <array>

class CIniFile;

// The colour correction of the picture: section COLORCORRECT of the shared settings.
struct ColorSettings
{
    static constexpr int kMaxBrightness = 128;
    static constexpr float kMinContrast = 0.5f;
    static constexpr float kMaxContrast = 2.0f;

    struct Channel
    {
        int brightness = 0;
        float contrast = 1.0f;
        float gamma = 1.0f;
    };

    void Load(CIniFile& file);
    void Save(CIniFile& file) const;

    std::array<Channel, 3> channels;  // red, green, blue
};
