/*
 * Checks each draw, clear and resource request, counts it, and hands what is left to one backend.
 * The draw overloads cut their input to whole primitives and end in Submit, or in Refuse when a
 * buffer is foreign or an index too high. Uploads are lazy: a change only marks a resource, and
 * Prepare consumes that mark just before a draw needs it. The device lists its resources and they
 * point back to it, while open StateScope objects form a chain that SetLight and Unbind also write
 * to.
 */
#include "platform/gfx/Device.h"

#include "base/Bytes.h"
#include "base/Log.h"
#include "platform/Window.h"
#include "platform/gfx/CountingBackend.h"
#include "platform/gfx/GlBackend.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace gfx
{
namespace
{

constexpr size_t kMaxBufferElements = 1 << 22;

bool IsUsableSize(Size size)
{
    return size.width > 0 && size.height > 0 && size.width <= Texture::kMaxSide &&
           size.height <= Texture::kMaxSide;
}

bool IsUsableCount(size_t count)
{
    if (count > 0 && count <= kMaxBufferElements)
        return true;

    WriteLog("Graphics: no buffer of {} elements can be made", count);
    return false;
}

// Runs for every indexed draw from memory; the fixed lanes let the compiler use vector instructions.
uint16_t Highest(std::span<const uint16_t> indices)
{
    // Each lane holds the maximum of every eighth index, and the zero start makes an empty span
    // give 0. Of 19 indices, 16 go through the lanes and the last 3 through the loop below.
    constexpr size_t kLanes = 8;
    uint16_t lanes[kLanes]{};
    for (; indices.size() >= kLanes; indices = indices.subspan(kLanes))
    {
        for (size_t lane = 0; lane < kLanes; ++lane)
            lanes[lane] = indices[lane] > lanes[lane] ? indices[lane] : lanes[lane];
    }

    uint16_t highest = *std::max_element(lanes, lanes + kLanes);
    for (const uint16_t index : indices)
        highest = std::max(highest, index);
    return highest;
}

// Drops an unfinished last primitive by converting to primitives and back: 8 elements of a
// triangle list make 2 triangles, so 6 elements stay.
size_t WholeElements(Primitive primitive, size_t elements)
{
    return ElementCount(primitive, PrimitiveCount(primitive, elements));
}

}  // namespace

std::unique_ptr<Device> Device::Create(platform::Window& window)
{
    if (window.Kind() == platform::WindowKind::Headless)
        return CreateCounting(window.ClientSize());

    std::unique_ptr<Device> device(new Device);
    device->m_backend = std::make_unique<GlBackend>(window, device->m_stats);
    // If the first Resize fails, the half-made device is destroyed here and the caller gets null.
    return device->Resize(window.ClientSize()) ? std::move(device) : nullptr;
}

std::unique_ptr<Device> Device::CreateCounting(Size size)
{
    std::unique_ptr<Device> device(new Device);
    device->m_backend = std::make_unique<CountingBackend>();
    return device->Resize(size) ? std::move(device) : nullptr;
}

Device::Device() = default;

Device::~Device()
{
    for (Resource* resource : m_resources)
    {
        // Resources can outlive the device, so their handles are released while the backend still
        // exists, and the null pointer then marks them as belonging to no device.
        m_backend->Destroy(*resource);
        resource->m_device = nullptr;
    }
}

bool Device::Resize(Size size)
{
    // The size is checked first, so the backend is not asked for an empty or oversized buffer.
    // After a failure m_size and the viewport keep their former values.
    if (!IsUsableSize(size) || !m_backend->Resize(size))
    {
        WriteLog("Graphics: no back buffer of {} x {} can be made", size.width, size.height);
        return false;
    }

    m_size = size;
    SetViewport({0, 0, size.width, size.height});
    return true;
}

void Device::Clear(const ClearValues& values, const std::optional<Rect>& area)
{
    const Rect drawable = DrawableArea(m_state, m_size);
    const Rect cleared = area ? drawable.Intersection(*area) : drawable;
    if (cleared.IsEmpty())
        return;

    ++m_stats.clears;
    m_backend->Clear(values, cleared);
}

void Device::Present()
{
    ++m_stats.frames;
    m_backend->Present();
}

void Device::Finish()
{
    m_backend->Finish();
}

platform::Image Device::ReadBackBuffer()
{
    platform::Image image(m_size.width, m_size.height);
    m_backend->Read(image);
    for (Color& pixel : image.pixels)
        pixel = WithAlpha(pixel, 255);
    return image;
}

void Device::SetGammaRamp(const GammaRamp& ramp)
{
    m_gammaRamp = ramp;
    m_backend->SetGammaRamp(ramp);
}

std::unique_ptr<Texture> Device::CreateTexture(Size size, PixelFormat format, int levels)
{
    if (!IsUsableSize(size) || !IsKnown(format) || levels < 0)
    {
        WriteLog("Graphics: no texture of {} x {} with format {} and {} levels can be made", size.width,
                 size.height, static_cast<int>(format), levels);
        return nullptr;
    }
    return std::unique_ptr<Texture>(new Texture(*this, size, format, levels));
}

std::unique_ptr<VertexBuffer> Device::CreateVertexBuffer(VertexFormat format, size_t count)
{
    return std::unique_ptr<VertexBuffer>(IsUsableCount(count) ? new VertexBuffer(*this, format, count)
                                                              : nullptr);
}

std::unique_ptr<VertexBuffer> Device::CreateVertexBuffer(VertexSpan vertices)
{
    auto buffer = CreateVertexBuffer(vertices.Format(), vertices.Count());
    if (buffer)
        std::memcpy(buffer->m_bytes.data(), vertices.Bytes().data(), vertices.Bytes().size());
    return buffer;
}

std::unique_ptr<IndexBuffer> Device::CreateIndexBuffer(size_t count)
{
    return std::unique_ptr<IndexBuffer>(IsUsableCount(count) ? new IndexBuffer(*this, count) : nullptr);
}

std::unique_ptr<IndexBuffer> Device::CreateIndexBuffer(std::span<const uint16_t> indices)
{
    auto buffer = CreateIndexBuffer(indices.size());
    if (buffer)
        std::copy(indices.begin(), indices.end(), buffer->Lock().begin());
    return buffer;
}

void Device::Draw(Primitive primitive, VertexSpan vertices)
{
    Submit({primitive, vertices.Slice(0, WholeElements(primitive, vertices.Count()))});
}

void Device::Draw(Primitive primitive, const VertexBuffer& vertices, size_t first, size_t count)
{
    if (vertices.m_device != this)
        return Refuse("a buffer belongs to another device");

    Prepare(vertices);
    const VertexSpan range = vertices.Vertices().Slice(first, count);
    Submit({primitive, range.Slice(0, WholeElements(primitive, range.Count())), {}, &vertices});
}

void Device::DrawIndexed(Primitive primitive, VertexSpan vertices, std::span<const uint16_t> indices)
{
    indices = indices.first(WholeElements(primitive, indices.size()));
    if (indices.empty())
        return;
    if (Highest(indices) >= vertices.Count())
        return Refuse("an index names no vertex");

    Submit({primitive, vertices, indices});
}

void Device::DrawIndexed(Primitive primitive, const VertexBuffer& vertices, const IndexBuffer& indices,
                         size_t firstIndex, size_t indexCount, size_t baseVertex)
{
    if (vertices.m_device != this || indices.m_device != this)
        return Refuse("a buffer belongs to another device");

    // A start past the end is clamped, since subspan must not exceed the span; it gives an empty
    // range, which is dropped without counting as refused. With 12 triangle-list indices, a start
    // of 3 and a count of 8, 9 remain, 8 are asked for and 6 are drawn.
    auto range = indices.Indices().subspan(std::min(firstIndex, indices.Count()));
    range = range.first(WholeElements(primitive, std::min(indexCount, range.size())));
    if (range.empty())
        return;

    Prepare(vertices);
    // Must come before the test below, because this is where m_highest is brought up to date.
    Prepare(indices);
    const VertexSpan reachable = vertices.Vertices().Slice(baseVertex, kAll);
    // Indices count from baseVertex, so the limit is the number of vertices after it. m_highest
    // covers the whole buffer and usually spares a scan; only when it is too high is the drawn
    // range searched. With 100 vertices and a base of 40 the limit is 60: a highest index of 70
    // forces the search, and the draw passes if its own range stays below 60.
    if (indices.m_highest >= reachable.Count() && Highest(range) >= reachable.Count())
        return Refuse("an index names no vertex");

    Submit({primitive, reachable, range, &vertices, &indices});
}

void Device::DrawIndexed(Primitive primitive, VertexSpan vertices, const IndexBuffer& indices)
{
    if (indices.m_device != this)
        return Refuse("a buffer belongs to another device");

    Prepare(indices);
    // The whole buffer is drawn, so the stored maximum is enough and no scan is needed per call.
    if (indices.m_highest >= vertices.Count())
        return Refuse("an index names no vertex");

    const size_t count = WholeElements(primitive, indices.Count());
    Submit({primitive, vertices, indices.Indices().first(count), nullptr, &indices});
}

void Device::Submit(const DrawCall& call)
{
    if (call.Elements() == 0)
        return;

    // Textures are brought up to date here and not when they are bound, so that pixels changed
    // after SetTexture still reach this draw.
    for (const Stage& stage : m_state.stages)
    {
        if (stage.texture)
            Prepare(*stage.texture);
    }

    ++m_stats.draws;
    m_stats.primitives += PrimitiveCount(call.primitive, call.Elements());
    if (m_observer)
        m_observer(call);
    m_backend->Draw(call, m_state, m_lights);
}

void Device::Refuse(const char* reason)
{
    // A damaged mesh comes back every frame.
    if (!std::exchange(m_refusalLogged, true))
        WriteLog("Graphics: a draw was left out because {}; further ones are not logged", reason);
    ++m_stats.refusedDraws;
}

void Device::Prepare(const VertexBuffer& buffer)
{
    if (!std::exchange(buffer.m_changed, false))
        return;

    buffer.m_handle = m_backend->UploadBuffer(buffer, buffer.Vertices().Bytes());
    ++m_stats.bufferUploads;
}

void Device::Prepare(const IndexBuffer& buffer)
{
    if (!std::exchange(buffer.m_changed, false))
        return;

    buffer.m_highest = Highest(buffer.Indices());
    buffer.m_handle = m_backend->UploadBuffer(buffer, std::as_bytes(buffer.Indices()));
    ++m_stats.bufferUploads;
}

void Device::Prepare(const Texture& texture)
{
    if (!std::exchange(texture.m_changed, false))
        return;

    texture.m_handle = m_backend->UploadTexture(texture);
    // Comes after the upload, so that the backend receives the texture with its record of changes
    // still in place.
    texture.ForgetChanges();
    ++m_stats.textureUploads;
}

void Device::ResetState()
{
    // The reset leaves m_lights alone, so the stamp that stands for their present values has to
    // survive it.
    const uint64_t lightsStamp = m_state.lightsStamp;
    m_state = {};
    m_state.lightsStamp = lightsStamp;
    SetViewport({0, 0, m_size.width, m_size.height});
}

void Device::SetLight(size_t index, const Light& light)
{
    if (index >= kLightCount || HaveSameBytes(m_lights[index], light))
        return;

    // The first change inside a scope saves the old set in the innermost scope only. That scope
    // puts it back when it ends, so the outer ones need no copy for this change.
    if (m_scope && !m_scope->m_lights)
        m_scope->m_lights = m_lights;
    m_lights[index] = light;
    // The counter is kept outside the state so that a scope cannot turn it back. If a scope
    // restores stamp 5 after 6 was given out, the next change gets 7, and 6 does not come to mean
    // two different sets.
    m_state.lightsStamp = ++m_lastLightsStamp;
}

void Device::EnableLight(size_t index, bool on)
{
    if (index < kLightCount && on != IsLightEnabled(index))
        m_state.enabledLights ^= static_cast<uint8_t>(1u << index);
}

void Device::SetTextureTransform(size_t stage, const Matrix44& matrix)
{
    // StageAt has a spare stage to absorb a bad index, but the matrices have no spare entry, hence
    // the early return.
    if (stage >= kStageCount)
        return;

    m_state.stages[stage].transformed = true;
    m_state.textureMatrices[stage] = matrix;
}

void Device::ResetStats()
{
    // The live counts tell what exists now, not what has happened since a reset, so they are
    // carried over.
    m_stats = {.liveTextures = m_stats.liveTextures, .liveBuffers = m_stats.liveBuffers};
}

void Device::Adopt(Resource& resource)
{
    m_resources.insert(&resource);
    ++LiveCount(resource);
}

void Device::Forget(Resource& resource)
{
    m_backend->Destroy(resource);
    m_resources.erase(&resource);
    --LiveCount(resource);
}

size_t& Device::LiveCount(const Resource& resource)
{
    return resource.GetKind() == Resource::Kind::Texture ? m_stats.liveTextures : m_stats.liveBuffers;
}

// Also from the states that open scopes will bring back.
void Device::Unbind(const Texture& texture)
{
    // A scope copies its saved state back whole when it ends, so a pointer left there would bring
    // back a texture that is gone.
    const auto unbind = [&](RenderState& state) {
        for (Stage& stage : state.stages)
        {
            if (stage.texture == &texture)
                stage.texture = nullptr;
        }
    };

    unbind(m_state);
    for (StateScope* scope = m_scope; scope; scope = scope->m_outer)
        unbind(scope->m_state);
}

}  // namespace gfx
