/*
 * Turns the brightness, contrast and gamma of each channel into a curve and gives the three to the
 * device as its gamma ramp. Init should run first, while there is a device, because the ramp it
 * saves is the one a window gets.
 */
#include "engine/core/J8ColorCorrection.h"

#include "engine/core/Device.h"
#include "platform/Window.h"
#include "platform/gfx/Device.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"

namespace
{
gfx::GammaRamp& SavedRamp()
{
    static gfx::GammaRamp ramp;
    return ramp;
}

gfx::GammaCurve CurveOf(const ColorSettings::Channel& channel)
{
    return gfx::MakeGammaCurve(channel.brightness, channel.contrast, channel.gamma);
}
}  // namespace

void CJ8ColorCorrection::Init(bool apply)
{
    // Read before the settings are applied, or a corrected ramp would be saved as the device's
    // own.
    if (g_pD3DDevice)
        SavedRamp() = g_pD3DDevice->GetGammaRamp();
    if (apply)
        ApplyGammaRamp();
}

void CJ8ColorCorrection::Load()
{
    CIniFile file(kSharedSettingsFile);
    if (g_pOptionMgr)
        g_pOptionMgr->color.Load(file);
}

void CJ8ColorCorrection::ApplyGammaRamp()
{
    if (!g_pD3DDevice)
        return;

    const platform::Window* window = platform::Window::Current();
    // Missing options or a missing window bring back the saved ramp too.
    if (!g_pOptionMgr || !window || !window->IsFullScreen())
    {
        g_pD3DDevice->SetGammaRamp(SavedRamp());
        return;
    }
    const auto& [red, green, blue] = g_pOptionMgr->color.channels;
    g_pD3DDevice->SetGammaRamp({CurveOf(red), CurveOf(green), CurveOf(blue)});
}
