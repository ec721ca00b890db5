#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "engine/core/Device.h"
#include "platform/Window.h"

#include <memory>
#include <optional>
#include <vector>

// Owns the graphics device, and with it the life of the shared resources. There is one at a time.
class CJ8Eng
{
public:
    CJ8Eng();
    CJ8Eng(const CJ8Eng&) = delete;
    CJ8Eng& operator=(const CJ8Eng&) = delete;
    virtual ~CJ8Eng();

    // Makes g_pD3DDevice at the window's size and mode. The window must outlive this object.
    bool CreateDevice(platform::Window& window);

    // Fills colour, depth and stencil, in the area or everywhere.
    void Clear(Color color, const std::optional<Rect>& area = {});
    // Shows the frame, and ends it.
    void Present();
    // Measures g_fFrameTime. By itself it ends a frame that nobody would have seen and that was not drawn.
    void EndFrame();

    // Fits the back buffer to the window again and gives the device its initial states.
    bool Reset();
    // Changes the mode of window and device; on failure the old one stays. Colour is always 32 bits deep.
    bool Reset(bool windowed, int width, int height);

    // The back buffer's size; zero without a device.
    static Size GetScreenSize();

    // Both as they were when the device was made.
    const platform::DisplayMode& GetDesktopMode() const { return m_desktopMode; }
    const std::vector<platform::DisplayMode>& GetDisplayModes() const { return m_displayModes; }

private:
    void MeasureFrame();

    platform::Window* m_window = nullptr;
    std::unique_ptr<gfx::Device> m_device;
    platform::DisplayMode m_desktopMode;
    std::vector<platform::DisplayMode> m_displayModes;
    std::optional<int64_t> m_lastPresent;  // in microseconds
};
