#pragma once

#include "platform/gfx/Resource.h"
#include "platform/gfx/Vertex.h"

#include <vector>

namespace gfx
{

// Made by Device::CreateVertexBuffer. Worth having for geometry that stays; what changes every frame is
// as fast drawn from memory.
class VertexBuffer : public Resource
{
public:
    VertexFormat Format() const { return m_format; }
    size_t Count() const { return m_count; }
    VertexSpan Vertices() const { return {m_format, m_bytes.data(), m_count}; }

    // Empty for a vertex type of another format. There is no unlocking: write before the next draw, and
    // lock again to write again.
    template <Vertex V>
    std::span<V> Lock()
    {
        MarkChanged();
        return {reinterpret_cast<V*>(m_bytes.data()), V::kFormat == m_format ? m_count : 0};
    }

private:
    friend class Device;

    VertexBuffer(Device& device, VertexFormat format, size_t count)
        : Resource(device, Kind::Buffer), m_format(format), m_count(count), m_bytes(count * format.Stride())
    {}

    VertexFormat m_format;
    size_t m_count;
    std::vector<std::byte> m_bytes;
};

}  // namespace gfx
