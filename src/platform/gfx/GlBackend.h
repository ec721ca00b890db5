#pragma once

#include "platform/gfx/Backend.h"
#include "platform/gfx/DrawBatch.h"
#include "platform/gfx/GlBackBuffer.h"
#include "platform/gfx/GlGeometry.h"
#include "platform/gfx/GlSamplers.h"
#include "platform/gfx/GlShader.h"

#include <unordered_map>

namespace gfx
{

// Draws with OpenGL 3.3 core. Small draws wait in a batch for as long as the state stays the same, so
// whatever else touches the driver flushes that batch first.
class GlBackend final : public Backend
{
public:
    GlBackend(platform::Window& window, DeviceStats& stats) : m_window(window), m_stats(stats) {}
    ~GlBackend() override;

    bool Resize(Size size) override;
    void Clear(const ClearValues& values, const Rect& area) override;
    void Draw(const DrawCall& call, const RenderState& state, const LightSet& lights) override;
    void Present() override;
    void Finish() override;
    void Read(platform::Image& backBuffer) override;
    void SetGammaRamp(const GammaRamp& ramp) override;
    uint32_t UploadTexture(const Texture& texture) override;
    uint32_t UploadBuffer(const Resource& buffer, std::span<const std::byte> bytes) override;
    void Destroy(const Resource& resource) override;

private:
    bool IsApplied(const RenderState& state, VertexFormat format) const;
    void Apply(const RenderState& state, const LightSet& lights, VertexFormat format);
    void Send(const DrawCall& call);
    void Flush();
    void FlushAndForgetState();

    platform::Window& m_window;
    DeviceStats& m_stats;

    GlPipeline m_pipeline;
    GlBackBuffer m_backBuffer{m_pipeline};
    GlGeometry m_geometry;
    GlSamplers m_samplers;
    std::unordered_map<ShaderKey, GlShader, ShaderKeyHash> m_shaders;

    DrawBatch m_batch;
    RenderState m_state;                   // what the driver is set up for
    std::optional<VertexFormat> m_format;  // none: the driver has been set up for something else since
    bool m_canDraw = false;
    size_t m_waitingWork = 0;  // sent to the driver since it was last flushed
};

}  // namespace gfx
