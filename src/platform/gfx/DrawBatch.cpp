/*
 * Copies the vertices of small draws end to end and turns strips and fans into list indices
 * shifted to match, so that several draws become one. IsWorthMerging and Accepts have to be asked
 * before Add, which checks nothing itself. Merged returns views into the batch's own vectors, so
 * its result must be used before the next Add or Clear.
 */
#include "platform/gfx/DrawBatch.h"

namespace gfx
{
namespace
{

constexpr size_t kMaxMergedVertices = 128;
constexpr size_t kMaxMergedElements = 384;
constexpr size_t kCapacity = 8192;  // vertices

Primitive ListOf(Primitive primitive)
{
    switch (primitive)
    {
    case Primitive::LineStrip: return Primitive::LineList;
    case Primitive::TriangleStrip:
    case Primitive::TriangleFan: return Primitive::TriangleList;
    default: return primitive;
    }
}

// Calls `add` with the position of each element of the same primitives as a list.
template <class Add>
void ForEachListElement(Primitive primitive, size_t elements, Add add)
{
    switch (primitive)
    {
    case Primitive::LineStrip:
        for (size_t i = 1; i < elements; ++i)
        {
            add(i - 1);
            add(i);
        }
        break;
    case Primitive::TriangleStrip:
        // Every other triangle of a strip is turned round to keep the winding.
        for (size_t i = 2; i < elements; ++i)
        {
            // For i = 2 this gives 0, 1, 2 and for i = 3 it gives 2, 1, 3.
            add(i - 2 + i % 2);
            add(i - 1 - i % 2);
            add(i);
        }
        break;
    case Primitive::TriangleFan:
        for (size_t i = 2; i < elements; ++i)
        {
            add(0);
            add(i - 1);
            add(i);
        }
        break;
    default:
        for (size_t i = 0; i < elements; ++i)
            add(i);
    }
}

}  // namespace

DrawBatch::DrawBatch()
{
    m_vertices.reserve(kCapacity * sizeof(NormalColorUvVertex));
    m_indices.reserve(kCapacity * 3);
}

bool DrawBatch::IsWorthMerging(const DrawCall& call)
{
    return call.vertices.Count() <= kMaxMergedVertices && call.Elements() <= kMaxMergedElements;
}

bool DrawBatch::Accepts(const DrawCall& call) const
{
    // An empty batch takes any format and primitive, since Add sets both. The vertex limit also
    // keeps the shifted indices within 16 bits.
    return IsEmpty() || (ListOf(call.primitive) == m_primitive && call.vertices.Format() == m_format &&
                         m_vertexCount + call.vertices.Count() <= kCapacity);
}

void DrawBatch::Add(const DrawCall& call)
{
    m_primitive = ListOf(call.primitive);
    m_format = call.vertices.Format();

    ForEachListElement(call.primitive, call.Elements(), [&](size_t element) {
        const size_t vertex = call.indices.empty() ? element : call.indices[element];
        // After 100 gathered vertices, index 2 of the next draw becomes 102, so m_vertexCount may
        // grow only after this loop.
        m_indices.push_back(static_cast<uint16_t>(m_vertexCount + vertex));
    });

    const auto bytes = call.vertices.Bytes();
    m_vertices.insert(m_vertices.end(), bytes.begin(), bytes.end());
    m_vertexCount += call.vertices.Count();
}

void DrawBatch::Clear()
{
    m_vertexCount = 0;
    m_vertices.clear();
    m_indices.clear();
}

DrawCall DrawBatch::Merged() const
{
    return {m_primitive, {m_format, m_vertices.data(), m_vertexCount}, m_indices};
}

}  // namespace gfx
