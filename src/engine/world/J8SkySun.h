#pragma once

#include "engine/core/J8Object.h"
#include "engine/core/ResourceRef.h"
#include "engine/world/J8SkyFader.h"

#include <array>

class J8Texture;

namespace gfx
{
class Device;
}

// The sun: a disk, a glow and a flare, which are added to what is behind them.
class CJ8SkySun
{
public:
    enum LayerIndex
    {
        kDisk,
        kGlow,
        kFlare,
        kLayerCount,
    };

    struct Layer
    {
        CJ8SkyFloatFader size;  // as a part of the viewport's width
        CJ8SkyColorFader color{kWhite};
        ResourceRef<J8Texture> texture{};
    };

    void Init(const std::array<std::string, kLayerCount>& textureNames, ResourceSet set);

    Layer& GetLayer(LayerIndex index) { return m_layers[index]; }
    const Layer& GetLayer(LayerIndex index) const { return m_layers[index]; }
    float GetAngle() const { return m_angle; }
    void SetAngle(float radians) { m_angle = radians; }

    void Tick();
    void Render(gfx::Device& device) const;

private:
    std::array<Layer, kLayerCount> m_layers{
        Layer{CJ8SkyFloatFader(0.1f)},
        Layer{CJ8SkyFloatFader(0.25f)},
        Layer{CJ8SkyFloatFader(0.13f)},
    };
    float m_angle = 0;
};
