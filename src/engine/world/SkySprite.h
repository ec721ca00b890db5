#pragma once

#include "base/Color.h"
#include "base/Math.h"

namespace gfx
{
class Device;
}

// A square picture at a place on the circle that sun and moon travel around the camera.
struct SkySprite
{
    float angle = 0;  // from +x over the zenith
    float size = 0;   // as a part of the viewport's width
    Color color = kWhite;
    Vector2 uvMin{0, 0};
    Vector2 uvMax{1, 1};

    // With the device's texture, view and projection. Nothing when it is behind the camera or off the screen.
    void Draw(gfx::Device& device) const;
};
