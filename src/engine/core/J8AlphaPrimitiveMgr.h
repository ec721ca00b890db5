#pragma once

#include "engine/core/DrawState.h"
#include "platform/gfx/Vertex.h"

#include <optional>
#include <span>

namespace gfx
{
class IndexBuffer;
class VertexBuffer;
}  // namespace gfx

// One translucent draw. Nothing is copied: what it points to must stay until the queue is drawn.
struct AlphaPrimitive
{
    // Takes the material, the flags and the blend factors.
    void SetDrawState(const DrawState& state)
    {
        material = state.material;
        flags = state.flags;
        sourceBlend = state.sourceBlend;
        destBlend = state.destBlend;
    }

    float depth = 0;     // the larger, the earlier it is drawn
    uint32_t flags = 0;  // render_flag bits; it is blended whatever they say
    const gfx::Texture* texture = nullptr;
    gfx::Blend sourceBlend = gfx::Blend::SrcAlpha;
    gfx::Blend destBlend = gfx::Blend::InvSrcAlpha;
    gfx::Primitive primitive = gfx::Primitive::TriangleList;
    std::optional<uint8_t> factorAlpha;  // when given, the alpha drawn is the texture's times this

    // The geometry is either in memory or, when there is a vertex buffer, in buffers. Indices are optional.
    gfx::VertexSpan vertices;
    std::span<const uint16_t> indices;
    const gfx::VertexBuffer* vertexBuffer = nullptr;
    const gfx::IndexBuffer* indexBuffer = nullptr;

    Matrix44 world = Matrix44::Identity();
    gfx::Material material;
};

// The frame's queue of translucent primitives, which must be drawn last and from back to front.
class CJ8AlphaPrimitiveMgr
{
public:
    static constexpr size_t kCapacity = 16384;

    // A fresh entry for the caller to fill; null when the queue is full.
    static AlphaPrimitive* Add();
    // The same, but a full queue is logged (once until it is drawn).
    static AlphaPrimitive* AddOrLog();
    static size_t GetCount();

    // Sorts, draws and empties the queue. Entries of equal depth keep their order, and small fans that are
    // neighbours in the same state go to the device as one draw.
    static void Render();
    static void Clear();
};
