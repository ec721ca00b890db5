#pragma once

#include "platform/gfx/Backend.h"

namespace gfx
{

// Takes everything and draws nothing, which leaves the device's own checks and counts.
class CountingBackend final : public Backend
{
public:
    bool Resize(Size) override { return true; }
    void Clear(const ClearValues&, const Rect&) override {}
    void Draw(const DrawCall&, const RenderState&, const LightSet&) override {}
    void Present() override {}
    void Finish() override {}
    void Read(platform::Image&) override {}
    void SetGammaRamp(const GammaRamp&) override {}
    uint32_t UploadTexture(const Texture&) override { return 0; }
    uint32_t UploadBuffer(const Resource&, std::span<const std::byte>) override { return 0; }
    void Destroy(const Resource&) override {}
};

}  // namespace gfx
