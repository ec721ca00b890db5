#include "engine/core/J8AlphaPrimitiveMgr.h"

#include "base/Log.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"

#include <bit>
#include <cstring>
#include <numeric>
#include <utility>
#include <vector>

namespace
{
// Larger geometry gains nothing from being copied into a shared draw.
constexpr size_t kMaxMergedVertices = 64;
constexpr size_t kMaxBatchVertices = 4096;

// The order in which the entries are drawn.
class DepthOrder
{
public:
    struct Item
    {
        uint32_t key;
        uint32_t entry;
    };

    // A radix sort: stable, linear, and untroubled by a depth that is not a number.
    std::span<const Item> Sort(std::span<const AlphaPrimitive> entries)
    {
        m_items.resize(entries.size());
        m_scratch.resize(entries.size());
        for (uint32_t i = 0; i < entries.size(); ++i)
            m_items[i] = {FarthestFirstKey(entries[i].depth), i};
        for (int shift = 0; shift < 32; shift += 8)
            SortByByte(shift);
        return m_items;
    }

private:
    // The bits of a positive float grow with it, and those of a negative one shrink.
    static uint32_t FarthestFirstKey(float depth)
    {
        constexpr uint32_t kSignBit = 0x80000000;
        const auto bits = std::bit_cast<uint32_t>(depth);
        return bits & kSignBit ? bits : ~bits & ~kSignBit;
    }

    void SortByByte(int shift)
    {
        std::array<uint32_t, 256> places{};
        for (const Item& item : m_items)
            ++places[item.key >> shift & 0xFF];
        std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
        for (const Item& item : m_items)
            m_scratch[places[item.key >> shift & 0xFF]++] = item;
        m_items.swap(m_scratch);
    }

    std::vector<Item> m_items;
    std::vector<Item> m_scratch;
};

gfx::VertexFormat FormatOf(const AlphaPrimitive& entry)
{
    return entry.vertexBuffer ? entry.vertexBuffer->Format() : entry.vertices.Format();
}

// Vertices with neither normal nor colour would come out dark, and are meant to show their texture.
bool IsLit(const AlphaPrimitive& entry)
{
    const gfx::VertexFormat format = FormatOf(entry);
    return !(entry.flags & render_flag::kNoLighting) && (format.normal || format.color);
}

bool HaveSameState(const AlphaPrimitive& a, const AlphaPrimitive& b)
{
    return a.texture == b.texture && a.flags == b.flags && a.sourceBlend == b.sourceBlend &&
           a.destBlend == b.destBlend && a.factorAlpha == b.factorAlpha && FormatOf(a) == FormatOf(b) &&
           HaveSameBytes(a.world, b.world) && (!IsLit(a) || HaveSameBytes(a.material, b.material));
}

void SetStates(gfx::Device& device, const AlphaPrimitive& entry)
{
    ApplyRenderFlags(device, entry.flags);
    device.SetLighting(IsLit(entry));
    device.SetBlend(entry.sourceBlend, entry.destBlend);
    device.SetMaterial(entry.material);
    device.SetWorld(entry.world);
    device.SetModulatedTexture(entry.texture);

    if (entry.factorAlpha)
    {
        device.SetTextureFactor(WithAlpha(kWhite, *entry.factorAlpha));
        device.SetAlphaOp(0, entry.texture ? gfx::StageOp::Modulate : gfx::StageOp::SelectArg2,
                          gfx::StageArg::Texture, gfx::StageArg::Factor);
    }
    else if (entry.texture && !(entry.flags & render_flag::kDiffuseAlpha))
        device.SetAlphaOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Texture);
}

void DrawAlone(gfx::Device& device, const AlphaPrimitive& entry)
{
    if (entry.vertexBuffer && entry.indexBuffer)
        device.DrawIndexed(entry.primitive, *entry.vertexBuffer, *entry.indexBuffer);
    else if (entry.vertexBuffer)
        device.Draw(entry.primitive, *entry.vertexBuffer);
    else if (!entry.indices.empty())
        device.DrawIndexed(entry.primitive, entry.vertices, entry.indices);
    else
        device.Draw(entry.primitive, entry.vertices);
}

// It must not hide what is drawn later, such as a name. So the stencil buffer and not the depth keeps its
// other side from being drawn over it, and the player is seen through one layer.
void DrawSeenThrough(gfx::Device& device, const AlphaPrimitive& entry)
{
    constexpr uint8_t kDrawn = 2;  // shadows leave a 1
    const gfx::StateScope scope(device);
    device.SetDepthWrite(false);
    device.SetStencil(gfx::Compare::NotEqual, kDrawn, gfx::StencilOp::Replace);
    DrawAlone(device, entry);
}

// Gathers small fans, which is what particles are, into one triangle list.
class FanBatch
{
public:
    static bool CanTake(const AlphaPrimitive& entry)
    {
        return entry.primitive == gfx::Primitive::TriangleFan && !entry.vertexBuffer &&
               entry.indices.empty() && entry.vertices.Count() >= 3 &&
               entry.vertices.Count() <= kMaxMergedVertices;
    }

    void Add(gfx::Device& device, const gfx::VertexSpan& fan)
    {
        if (m_vertexCount + fan.Count() > kMaxBatchVertices)
            Flush(device);

        m_format = fan.Format();
        const std::span<const std::byte> bytes = fan.Bytes();
        std::memcpy(&m_vertices[m_vertexCount * m_format.Stride()], bytes.data(), bytes.size());
        for (size_t corner = 2; corner < fan.Count(); ++corner)
        {
            m_indices[m_indexCount++] = static_cast<uint16_t>(m_vertexCount);
            m_indices[m_indexCount++] = static_cast<uint16_t>(m_vertexCount + corner - 1);
            m_indices[m_indexCount++] = static_cast<uint16_t>(m_vertexCount + corner);
        }
        m_vertexCount += fan.Count();
    }

    void Flush(gfx::Device& device)
    {
        if (m_indexCount == 0)
            return;
        device.DrawIndexed(gfx::Primitive::TriangleList, {m_format, m_vertices.data(), m_vertexCount},
                           std::span(m_indices).first(m_indexCount));
        m_vertexCount = m_indexCount = 0;
    }

private:
    static constexpr size_t kMaxStride = gfx::VertexFormat{true, true, true, 2}.Stride();

    std::vector<std::byte> m_vertices = std::vector<std::byte>(kMaxBatchVertices * kMaxStride);
    std::vector<uint16_t> m_indices = std::vector<uint16_t>(kMaxBatchVertices * 3);
    gfx::VertexFormat m_format;
    size_t m_vertexCount = 0;
    size_t m_indexCount = 0;
};

struct Queue
{
    // All the room is taken at once, so that an entry stays where it is while others are added.
    Queue() { entries.reserve(CJ8AlphaPrimitiveMgr::kCapacity); }

    std::vector<AlphaPrimitive> entries;
    DepthOrder order;
    FanBatch batch;
    bool overflowLogged = false;
};

Queue& TheQueue()
{
    static Queue queue;
    return queue;
}

void DrawQueue(gfx::Device& device, Queue& queue)
{
    gfx::StateScope scope(device);
    device.SetAlphaTest(false);
    device.SetAddress(0, gfx::Address::Wrap);
    device.DisableStage(1);
    const bool fog = device.State().fog;

    const AlphaPrimitive* previous = nullptr;
    for (const DepthOrder::Item& item : queue.order.Sort(queue.entries))
    {
        const AlphaPrimitive& entry = queue.entries[item.entry];
        if (!previous || !HaveSameState(*previous, entry))
        {
            queue.batch.Flush(device);
            // What an entry's flags can switch off is on unless they do.
            device.SetFog(fog);
            device.SetCull(gfx::Cull::CounterClockwise);
            device.SetDepthTest(true);
            device.SetDepthWrite(true);
            SetStates(device, entry);
            previous = &entry;
        }

        if (FanBatch::CanTake(entry))
            queue.batch.Add(device, entry.vertices);
        else
        {
            queue.batch.Flush(device);
            entry.flags& render_flag::kBlocking ? DrawSeenThrough(device, entry) : DrawAlone(device, entry);
        }
    }
    queue.batch.Flush(device);
}
}  // namespace

AlphaPrimitive* CJ8AlphaPrimitiveMgr::Add()
{
    std::vector<AlphaPrimitive>& entries = TheQueue().entries;
    return entries.size() < kCapacity ? &entries.emplace_back() : nullptr;
}

AlphaPrimitive* CJ8AlphaPrimitiveMgr::AddOrLog()
{
    AlphaPrimitive* entry = Add();
    if (!entry && !std::exchange(TheQueue().overflowLogged, true))
        WriteLog("Alpha primitive buffer is NULL Pointer!!!");
    return entry;
}

size_t CJ8AlphaPrimitiveMgr::GetCount()
{
    return TheQueue().entries.size();
}

void CJ8AlphaPrimitiveMgr::Render()
{
    if (g_pD3DDevice && GetCount() > 0)
        DrawQueue(*g_pD3DDevice, TheQueue());
    Clear();
}

void CJ8AlphaPrimitiveMgr::Clear()
{
    TheQueue().entries.clear();
    TheQueue().overflowLogged = false;
}
