#pragma once

#include "engine/world/J8SkyFader.h"

namespace gfx
{
class Device;
}

// The horizon: a wall of fog colour in front of the camera, which thins out upwards.
class CJ8SkyDome
{
public:
    // Keys set the sky colour, but nothing is drawn in it: the frame is cleared with the fog colour.
    CJ8SkyColorFader& SkyColor() { return m_skyColor; }
    CJ8SkyColorFader& FogColor() { return m_fogColor; }

    void Tick();
    void Render(gfx::Device& device) const;

private:
    CJ8SkyColorFader m_skyColor{0xFF081021};
    CJ8SkyColorFader m_fogColor{0xFF102942};
};
