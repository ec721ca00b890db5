#pragma once

#include "platform/AudioDevice.h"

constexpr float kAudible = 0.05f;
constexpr float kQuiet = 0.001f;

struct Levels
{
    float left = 0;
    float right = 0;
};

// The WAV file of a 440 Hz tone, in one channel at 22,050 Hz.
Bytes Tone(float seconds);

// Runs a loopback device and gives the peaks of the second half of that time, when changes of gain have
// settled.
Levels Listen(platform::AudioDevice& device, float seconds);
