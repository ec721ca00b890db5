#pragma once

namespace gfx
{
class Device;
}

// The graphics device, owned by CJ8Eng. Null before it exists and after it has gone.
inline gfx::Device* g_pD3DDevice = nullptr;
