/*
 * Announces a resource to its device at birth and, while that device exists, at its end.
 */
#include "platform/gfx/Resource.h"

#include "platform/gfx/Device.h"

namespace gfx
{

Resource::Resource(Device& device, Kind kind) : m_device(&device), m_kind(kind)
{
    device.Adopt(*this);
}

Resource::~Resource()
{
    if (m_device)
        m_device->Forget(*this);
}

}  // namespace gfx
