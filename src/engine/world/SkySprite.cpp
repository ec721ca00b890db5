/*
 * Projects a point on a circle to the screen and draws an upright square around it in pixels, so
 * its size does not depend on perspective.
 */
#include "engine/world/SkySprite.h"

#include "platform/gfx/Device.h"

namespace
{
constexpr float kOrbitRadius = 5;
constexpr float kDepth = 0.9f;
}  // namespace

void SkySprite::Draw(gfx::Device& device) const
{
    const gfx::RenderState& state = device.State();
    const Vector4 place =
        Vector4{kOrbitRadius, 0, 0, 1} * (Matrix44::RotationZ(angle) * state.view * state.projection);
    // Written as a negation so that NaN is refused too; w must be positive for the divisions
    // below.
    if (!(place.w > 0 && place.z >= 0 && place.z <= place.w))
        return;

    const auto width = static_cast<float>(state.viewport.width);
    const auto height = static_cast<float>(state.viewport.height);
    const float x = std::trunc((1 + place.x / place.w) * width / 2);
    const float y = std::trunc((1 - place.y / place.w) * height / 2);
    // Both sides come from the width: size 0.1 in a viewport 800 wide gives 80 by 80 pixels.
    const float half = std::trunc(width * size / 2);
    if (half <= 0 || x + half < 0 || y + half < 0 || x - half > width || y - half > height)
        return;

    // The viewport's origin is added only now, because the test above is relative to it.
    const float left = static_cast<float>(state.viewport.x) + x - half;
    const float top = static_cast<float>(state.viewport.y) + y - half;
    const float right = left + 2 * half;
    const float bottom = top + 2 * half;
    const gfx::ScreenUvVertex corners[] = {
        {left, top, kDepth, 1, color, uvMin},
        {right, top, kDepth, 1, color, {uvMax.x, uvMin.y}},
        {right, bottom, kDepth, 1, color, uvMax},
        {left, bottom, kDepth, 1, color, {uvMin.x, uvMax.y}},
    };
    device.Draw(gfx::Primitive::TriangleFan, corners);
}
