/*
 * Draws the horizon as two panels of fog colour that turn with the camera. The lower one is a
 * plain wall, and the upper one fades from the fog colour to nothing.
 */
#include "engine/world/J8SkyDome.h"

#include "engine/core/CameraState.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr float kDistance = 1.5f;
// At a distance of 1.5 this reaches about 67 degrees to either side of the view direction.
constexpr float kHalfWidth = 3.5f;
constexpr float kBandTop = 0.5f;
constexpr float kWallTop = 0.1f;
constexpr float kWallBottom = -5.0f;

void DrawPanel(gfx::Device& device, float top, Color topColor, float bottom, Color bottomColor)
{
    const gfx::ColorVertex corners[] = {
        {{kHalfWidth, top, kDistance}, topColor},
        {{kHalfWidth, bottom, kDistance}, bottomColor},
        {{-kHalfWidth, bottom, kDistance}, bottomColor},
        {{-kHalfWidth, top, kDistance}, topColor},
    };
    device.Draw(gfx::Primitive::TriangleFan, corners);
}
}  // namespace

void CJ8SkyDome::Tick()
{
    m_skyColor.Tick();
    m_fogColor.Tick();
}

void CJ8SkyDome::Render(gfx::Device& device) const
{
    // Restores the world matrix and the blending changed below, which the parts drawn afterwards
    // depend on.
    const gfx::StateScope scope(device);
    const Vector3 ahead = g_CameraState.lookAt - g_CameraState.eye;
    device.SetWorld(Matrix44::RotationY(AngleOfVector2(ahead.x, ahead.z)));
    device.SetModulatedTexture(nullptr);

    const Color fog = m_fogColor.Get();
    DrawPanel(device, kBandTop, WithAlpha(fog, 0), kWallTop, fog);
    // The wall fills most of the screen, so it is not blended unless that shows.
    device.SetBlending(AlphaOf(fog) != AlphaOf(kWhite));
    DrawPanel(device, kWallTop, fog, kWallBottom, fog);
}
