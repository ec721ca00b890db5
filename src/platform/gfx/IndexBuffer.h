#pragma once

#include "platform/gfx/Resource.h"

#include <cstddef>
#include <span>
#include <vector>

namespace gfx
{

// Made by Device::CreateIndexBuffer.
class IndexBuffer : public Resource
{
public:
    size_t Count() const { return m_indices.size(); }
    std::span<const uint16_t> Indices() const { return m_indices; }

    // There is no unlocking: write before the next draw, and lock again to write again.
    std::span<uint16_t> Lock()
    {
        MarkChanged();
        return m_indices;
    }

private:
    friend class Device;

    IndexBuffer(Device& device, size_t count) : Resource(device, Kind::Buffer), m_indices(count) {}

    std::vector<uint16_t> m_indices;
    mutable uint16_t m_highest = 0;  // as of the last upload
};

}  // namespace gfx
