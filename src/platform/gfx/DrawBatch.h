#pragma once

#include "platform/gfx/Device.h"

namespace gfx
{

// Gathers small draws of one vertex format into a single indexed list, in their order. A call to the
// driver costs as much as drawing dozens of glyphs or particles.
class DrawBatch
{
public:
    DrawBatch();

    // Whether copying the draw is cheaper than a call of its own.
    static bool IsWorthMerging(const DrawCall& call);

    bool IsEmpty() const { return m_indices.empty(); }
    bool Accepts(const DrawCall& call) const;
    void Add(const DrawCall& call);
    void Clear();

    DrawCall Merged() const;

private:
    Primitive m_primitive = Primitive::TriangleList;
    VertexFormat m_format;
    size_t m_vertexCount = 0;
    std::vector<std::byte> m_vertices;
    std::vector<uint16_t> m_indices;
};

}  // namespace gfx
