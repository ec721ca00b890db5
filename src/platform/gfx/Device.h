#pragma once

#include "platform/Image.h"
#include "platform/gfx/GammaRamp.h"
#include "platform/gfx/IndexBuffer.h"
#include "platform/gfx/RenderState.h"
#include "platform/gfx/Texture.h"
#include "platform/gfx/VertexBuffer.h"

#include <functional>
#include <memory>
#include <optional>
#include <unordered_set>

namespace platform
{
class Window;
}

namespace gfx
{

class Backend;
class StateScope;

// What Device::Clear fills; a buffer without a value keeps its contents.
struct ClearValues
{
    std::optional<Color> color{};
    std::optional<float> depth{};
    std::optional<uint8_t> stencil{};
};

// One checked draw: it holds whole primitives only, and every index names one of its vertices.
struct DrawCall
{
    Primitive primitive = Primitive::TriangleList;
    VertexSpan vertices{};
    std::span<const uint16_t> indices{};         // empty: the vertices in their order
    const VertexBuffer* vertexBuffer = nullptr;  // where the two views point, unless into the caller's memory
    const IndexBuffer* indexBuffer = nullptr;

    size_t Elements() const { return indices.empty() ? vertices.Count() : indices.size(); }
};

struct DeviceStats
{
    // Since the last ResetStats.
    size_t frames = 0;
    size_t clears = 0;
    size_t draws = 0;
    size_t primitives = 0;
    size_t refusedDraws = 0;  // an index named no vertex, or a buffer was another device's
    size_t driverDraws = 0;   // what was left of the draws after merging; 0 on the counting device
    size_t textureUploads = 0;
    size_t bufferUploads = 0;

    size_t liveTextures = 0;
    size_t liveBuffers = 0;
};

// The fixed-function graphics device: left-handed, row vectors, depth 0 to 1, y down on screen.
// Setting a state only stores it; the cost comes with a draw that differs from the one before.
class Device
{
public:
    static constexpr size_t kAll = SIZE_MAX;

    // Draws with OpenGL into a back buffer of the window's size. Null, with a log line, when that is not
    // to be had. A headless window gets the counting device. The window must outlive the device.
    static std::unique_ptr<Device> Create(platform::Window& window);

    // Draws nothing, but checks and counts like the real one. Its back buffer reads as black.
    static std::unique_ptr<Device> CreateCounting(Size size = {1024, 768});

    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;
    ~Device();

    // The back buffer

    Size BackBufferSize() const { return m_size; }

    // Also sets the viewport to the whole of it. Resources and the other states stay.
    bool Resize(Size size);

    // Clears the part of `area` that lies in the viewport and the scissor rectangle.
    void Clear(const ClearValues& values, const std::optional<Rect>& area = {});
    void Clear(Color color) { Clear({.color = color, .depth = 1.0f, .stencil = 0}); }

    // Shows the back buffer, stretched over the window. It keeps its contents.
    void Present();

    // Opaque pixels in rows from the top, as they are before the gamma ramp.
    platform::Image ReadBackBuffer();

    void SetGammaRamp(const GammaRamp& ramp);
    const GammaRamp& GetGammaRamp() const { return m_gammaRamp; }

    // Resources. A senseless size gives null and a log line; more levels than the size has are cut.

    std::unique_ptr<Texture> CreateTexture(Size size, PixelFormat format = PixelFormat::A8R8G8B8,
                                           int levels = 1);
    std::unique_ptr<VertexBuffer> CreateVertexBuffer(VertexFormat format, size_t count);
    std::unique_ptr<VertexBuffer> CreateVertexBuffer(VertexSpan vertices);
    std::unique_ptr<IndexBuffer> CreateIndexBuffer(size_t count);
    std::unique_ptr<IndexBuffer> CreateIndexBuffer(std::span<const uint16_t> indices);

    // Drawing. Counts are of vertices or indices (see ElementCount) and are cut to what exists. Memory
    // may be reused as soon as the call returns.

    void Draw(Primitive primitive, VertexSpan vertices);
    void Draw(Primitive primitive, const VertexBuffer& vertices, size_t first = 0, size_t count = kAll);
    void DrawIndexed(Primitive primitive, VertexSpan vertices, std::span<const uint16_t> indices);
    void DrawIndexed(Primitive primitive, const VertexBuffer& vertices, const IndexBuffer& indices,
                     size_t firstIndex = 0, size_t indexCount = kAll, size_t baseVertex = 0);
    // For a mesh that changes its shape and keeps its triangles.
    void DrawIndexed(Primitive primitive, VertexSpan vertices, const IndexBuffer& indices);

    // States. RenderState has the defaults. A stage or light index out of range is ignored.

    const RenderState& State() const { return m_state; }

    // The defaults, with every light off and the viewport over the whole back buffer.
    void ResetState();

    void SetWorld(const Matrix44& world) { m_state.world = world; }
    void SetView(const Matrix44& view) { m_state.view = view; }
    void SetProjection(const Matrix44& projection) { m_state.projection = projection; }

    // Screen-space vertices are cut by the viewport, not moved by it.
    void SetViewport(const Viewport& viewport) { m_state.viewport = viewport; }
    void SetScissor(const Rect& area)
    {
        m_state.scissorTest = true;
        m_state.scissor = area;
    }
    void DisableScissor() { m_state.scissorTest = false; }

    void SetDepthTest(bool on) { m_state.depthTest = on; }
    void SetDepthWrite(bool on) { m_state.depthWrite = on; }
    void SetDepthCompare(Compare compare) { m_state.depthCompare = compare; }
    void SetCull(Cull cull) { m_state.cull = cull; }
    void SetWireframe(bool on) { m_state.wireframe = on; }
    void SetPointSize(float pixels) { m_state.pointSize = pixels; }

    // SetBlend switches blending on and sets the factors; the other two do one half each.
    void SetBlend(Blend source, Blend dest)
    {
        SetBlending(true);
        SetBlendFactors(source, dest);
    }
    void SetBlending(bool on) { m_state.blending = on; }
    void SetBlendFactors(Blend source, Blend dest)
    {
        m_state.sourceBlend = source;
        m_state.destBlend = dest;
    }

    // Switches the test on: a pixel is drawn when `its alpha <compare> reference`.
    void SetAlphaTest(Compare compare, uint8_t reference)
    {
        m_state.alphaTest = true;
        m_state.alphaCompare = compare;
        m_state.alphaReference = reference;
    }
    void SetAlphaTest(bool on) { m_state.alphaTest = on; }

    // Switches the test on: a pixel is drawn when `reference <compare> its stencil value`.
    void SetStencil(Compare compare, uint8_t reference, StencilOp pass)
    {
        m_state.stencilTest = true;
        m_state.stencilCompare = compare;
        m_state.stencilReference = reference;
        m_state.stencilPass = pass;
    }

    // Linear in the depth from the camera, worked out for each vertex.
    void SetFog(bool on) { m_state.fog = on; }
    void SetFogColor(Color color) { m_state.fogColor = color; }
    void SetFogRange(float start, float end)
    {
        m_state.fogStart = start;
        m_state.fogEnd = end;
    }

    // Normals are always brought to unit length. Vertices without one get ambient and emissive light only.
    void SetLighting(bool on) { m_state.lighting = on; }
    void SetSpecular(bool on) { m_state.specular = on; }
    void SetAmbient(Color color) { m_state.ambient = color; }
    void SetMaterial(const Material& material) { m_state.material = material; }
    void SetLight(size_t index, const Light& light);
    void EnableLight(size_t index, bool on);
    void DisableLights() { m_state.enabledLights = 0; }
    bool IsLightEnabled(size_t index) const
    {
        return index < kLightCount && (m_state.enabledLights >> index & 1);
    }
    const LightSet& Lights() const { return m_lights; }

    void SetTextureFactor(Color color) { m_state.textureFactor = color; }
    void SetTexture(size_t stage, const Texture* texture)
    {
        StageAt(stage).texture = texture && texture->m_device == this ? texture : nullptr;
    }

    // The arguments that are not given stay as they are.
    void SetColorOp(size_t stage, StageOp op) { StageAt(stage).color.op = op; }
    void SetColorOp(size_t stage, StageOp op, StageArg arg1)
    {
        SetColorOp(stage, op, arg1, StageAt(stage).color.arg2);
    }
    void SetColorOp(size_t stage, StageOp op, StageArg arg1, StageArg arg2)
    {
        StageAt(stage).color = {op, arg1, arg2};
    }
    void SetAlphaOp(size_t stage, StageOp op) { StageAt(stage).alpha.op = op; }
    void SetAlphaOp(size_t stage, StageOp op, StageArg arg1)
    {
        SetAlphaOp(stage, op, arg1, StageAt(stage).alpha.arg2);
    }
    void SetAlphaOp(size_t stage, StageOp op, StageArg arg1, StageArg arg2)
    {
        StageAt(stage).alpha = {op, arg1, arg2};
    }
    void DisableStage(size_t stage) { StageAt(stage).color.op = StageAt(stage).alpha.op = StageOp::Disable; }

    // The usual stage 0: texture times diffuse in colour and alpha, or the diffuse alone for null.
    void SetModulatedTexture(const Texture* texture)
    {
        SetTexture(0, texture);
        SetColorOp(0, StageOp::Modulate, StageArg::Texture, StageArg::Diffuse);
        SetAlphaOp(0, StageOp::Modulate, StageArg::Texture, StageArg::Diffuse);
    }

    void SetTexCoords(size_t stage, TexCoords source) { StageAt(stage).coords = source; }

    // Switches the transform on. A vertex's coordinates enter as (u, v, 1, 0), so the third row moves
    // them; generated ones enter as (x, y, z, 1).
    void SetTextureTransform(size_t stage, const Matrix44& matrix);
    void DisableTextureTransform(size_t stage) { StageAt(stage).transformed = false; }

    void SetAddress(size_t stage, Address both) { SetAddress(stage, both, both); }
    void SetAddress(size_t stage, Address u, Address v)
    {
        StageAt(stage).sampler.addressU = u;
        StageAt(stage).sampler.addressV = v;
    }
    void SetFilter(size_t stage, Filter filter) { StageAt(stage).sampler.filter = filter; }
    void SetMipFilter(size_t stage, Filter filter) { StageAt(stage).sampler.mipFilter = filter; }

    // Measuring

    const DeviceStats& Stats() const { return m_stats; }
    void ResetStats();

    // Waits until everything so far has been drawn, so that a timing includes it.
    void Finish();

    // Called with every draw that is not refused, while State() is still the one it is drawn with.
    void SetDrawObserver(std::function<void(const DrawCall&)> observer) { m_observer = std::move(observer); }

private:
    friend class Resource;
    friend class StateScope;
    friend class Texture;

    Device();

    Stage& StageAt(size_t stage) { return stage < kStageCount ? m_state.stages[stage] : m_ignoredStage; }

    void Adopt(Resource& resource);
    void Forget(Resource& resource);
    void Unbind(const Texture& texture);
    size_t& LiveCount(const Resource& resource);
    void Prepare(const VertexBuffer& buffer);
    void Prepare(const IndexBuffer& buffer);
    void Prepare(const Texture& texture);
    void Submit(const DrawCall& call);
    void Refuse(const char* reason);

    RenderState m_state;
    LightSet m_lights;
    uint64_t m_lastLightsStamp = 0;
    Stage m_ignoredStage;
    StateScope* m_scope = nullptr;  // the innermost

    Size m_size{};
    GammaRamp m_gammaRamp;
    DeviceStats m_stats;
    bool m_refusalLogged = false;
    std::function<void(const DrawCall&)> m_observer;
    std::unordered_set<Resource*> m_resources;
    std::unique_ptr<Backend> m_backend;
};

// Puts every state back when it ends: transforms, textures, viewport, material and lights too.
class StateScope
{
public:
    explicit StateScope(Device& device) : m_device(device), m_outer(device.m_scope), m_state(device.m_state)
    {
        device.m_scope = this;
    }

    ~StateScope()
    {
        m_device.m_state = m_state;
        if (m_lights)
            m_device.m_lights = *m_lights;
        m_device.m_scope = m_outer;
    }

    StateScope(const StateScope&) = delete;
    StateScope& operator=(const StateScope&) = delete;

private:
    friend class Device;

    Device& m_device;
    StateScope* m_outer;
    RenderState m_state;
    std::optional<LightSet> m_lights;  // large and seldom changed, so saved by the first change
};

}  // namespace gfx
