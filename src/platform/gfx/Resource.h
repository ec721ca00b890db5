#pragma once

#include <cstdint>

namespace gfx
{

class Device;

// A texture or a buffer. Its contents live in our own memory and go to the driver with the first
// draw after a change. It may be destroyed at any time: while bound, or after its device.
class Resource
{
public:
    enum class Kind : uint8_t
    {
        Texture,
        Buffer,
    };

    Resource(const Resource&) = delete;
    Resource& operator=(const Resource&) = delete;

    Kind GetKind() const { return m_kind; }
    bool BelongsTo(const Device& device) const { return m_device == &device; }

    // The backend's name for its copy; 0 while there is none.
    uint32_t Handle() const { return m_handle; }

protected:
    Resource(Device& device, Kind kind);
    ~Resource();

    Device* Owner() const { return m_device; }  // null once the device is gone
    void MarkChanged() { m_changed = true; }

private:
    friend class Device;

    Device* m_device;
    Kind m_kind;
    mutable bool m_changed = true;
    mutable uint32_t m_handle = 0;
};

}  // namespace gfx
