#pragma once

// Brings the brightness, contrast and gamma of the settings to the screen.
class CJ8ColorCorrection
{
public:
    // Saves the device's own gamma ramp, and applies the settings when asked.
    static void Init(bool apply);
    // Reads the values from the settings file again; does not touch the device.
    static void Load();
    // Corrects a full screen only; a window shows the ramp that Init saved.
    static void ApplyGammaRamp();
};
