#pragma once

#include "platform/gfx/Device.h"

namespace gfx
{

// Where the device's work goes. The device has checked every argument by then.
class Backend
{
public:
    virtual ~Backend() = default;

    virtual bool Resize(Size size) = 0;
    virtual void Clear(const ClearValues& values, const Rect& area) = 0;
    virtual void Draw(const DrawCall& call, const RenderState& state, const LightSet& lights) = 0;
    virtual void Present() = 0;
    virtual void Finish() = 0;
    virtual void Read(platform::Image& backBuffer) = 0;
    virtual void SetGammaRamp(const GammaRamp& ramp) = 0;

    // Both make the backend's copy when the resource has no handle yet, and return the handle.
    virtual uint32_t UploadTexture(const Texture& texture) = 0;
    virtual uint32_t UploadBuffer(const Resource& buffer, std::span<const std::byte> bytes) = 0;
    virtual void Destroy(const Resource& resource) = 0;
};

}  // namespace gfx
