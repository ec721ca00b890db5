/*
 * Creates the graphics device, publishes it in g_pD3DDevice, and handles the end of a frame and
 * changes of display mode. Present shows the picture and goes on to EndFrame, which empties the
 * translucent queue and measures the time since the previous call.
 */
#include "engine/core/J8Eng.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8LockedList.h"
#include "engine/core/J8Mng.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"

CJ8Eng::CJ8Eng()
{
    g_strBasePath = platform::InstallationPrefix();
}

CJ8Eng::~CJ8Eng()
{
    // The shared resources go while the device still exists: m_device is a member and is destroyed
    // after this body.
    CJ8AlphaPrimitiveMgr::Clear();
    g_ThreadBuffer.Clear();
    DeleteAllEngineResources();
    DeleteAllKeptResources();
    if (g_pD3DDevice == m_device.get())
        g_pD3DDevice = nullptr;
    WriteLog("CJ8Eng::~CJ8Eng");
}

bool CJ8Eng::CreateDevice(platform::Window& window)
{
    m_device = gfx::Device::Create(window);
    // Set before the check, so that after a failure the global is null and does not point at a
    // device just replaced.
    g_pD3DDevice = m_device.get();
    if (!m_device)
        return false;

    m_window = &window;
    m_desktopMode = window.DesktopMode();
    m_displayModes = window.Modes();
    return true;
}

void CJ8Eng::Clear(Color color, const std::optional<Rect>& area)
{
    if (m_device)
        m_device->Clear({.color = color, .depth = 1.0f, .stencil = 0}, area);
}

void CJ8Eng::Present()
{
    if (m_device)
        m_device->Present();
    EndFrame();
}

void CJ8Eng::EndFrame()
{
    // What was queued and not drawn points at memory that the next frame may free.
    CJ8AlphaPrimitiveMgr::Clear();
    MeasureFrame();
}

void CJ8Eng::MeasureFrame()
{
    constexpr float kSecondsPerMicrosecond = 1e-6f;

    const int64_t now = Clock::Microseconds();
    // The first call has nothing to measure from. Then, and when the clock has not advanced,
    // g_fFrameTime keeps its value instead of becoming zero or negative.
    if (m_lastPresent && now > *m_lastPresent)
        g_fFrameTime = static_cast<float>(now - *m_lastPresent) * kSecondsPerMicrosecond;
    m_lastPresent = now;
}

bool CJ8Eng::Reset()
{
    if (!m_device || !m_device->Resize(m_window->ClientSize()))
        return false;
    m_device->ResetState();
    return true;
}

bool CJ8Eng::Reset(bool windowed, int width, int height)
{
    if (!m_device || width <= 0 || height <= 0)
        return false;

    const Size oldSize = m_window->ClientSize();
    const bool wasFullScreen = m_window->IsFullScreen();
    // The window changes first, because Reset takes the back buffer's size from it. If either step
    // fails, both are put back below.
    if (m_window->SetMode({width, height}, !windowed) && Reset())
        return true;

    WriteLog("CJ8Eng::Reset - Insufficient video memory");
    m_window->SetMode(oldSize, wasFullScreen);
    Reset();
    return false;
}

Size CJ8Eng::GetScreenSize()
{
    return g_pD3DDevice ? g_pD3DDevice->BackBufferSize() : Size{};
}
