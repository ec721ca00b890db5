/*
 * Draws the sun as stacked sprites that share one angle, while each layer has its own texture and
 * its own faders for size and colour. Tick advances the faders, and Render reads their current
 * values.
 */
#include "engine/world/J8SkySun.h"

#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/world/SkySprite.h"
#include "platform/gfx/Device.h"

void CJ8SkySun::Init(const std::array<std::string, kLayerCount>& textureNames, ResourceSet set)
{
    *this = {};
    for (size_t i = 0; i < kLayerCount; ++i)
        m_layers[i].texture = CJ8Mng<J8Texture>::Of(set).GetOrLoad(textureNames[i]);
}

void CJ8SkySun::Tick()
{
    for (Layer& layer : m_layers)
    {
        layer.color.Tick();
        layer.size.Tick();
    }
}

void CJ8SkySun::Render(gfx::Device& device) const
{
    const gfx::StateScope scope(device);
    // Source and target are summed, so black texels leave the sky unchanged.
    device.SetBlend(gfx::Blend::One, gfx::Blend::One);
    for (const Layer& layer : m_layers)
    {
        device.SetModulatedTexture(DeviceTextureOf(layer.texture));
        SkySprite{.angle = m_angle, .size = layer.size.Get(), .color = layer.color.Get()}.Draw(device);
    }
}
