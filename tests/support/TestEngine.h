#pragma once

#include "engine/core/J8Eng.h"
#include "platform/gfx/Device.h"

// A window and an engine on it, so that g_pD3DDevice exists. Offscreen draws real pixels; Headless only
// counts.
class TestEngine
{
public:
    explicit TestEngine(platform::WindowKind kind = platform::WindowKind::Headless, Size size = {1024, 768});

    CJ8Eng& Engine() { return m_engine; }
    gfx::Device& Device() const { return *g_pD3DDevice; }

private:
    std::unique_ptr<platform::Window> m_window;
    CJ8Eng m_engine;
};
