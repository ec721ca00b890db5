#pragma once

#include "base/Geometry.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct SDL_Window;

namespace platform
{

enum class WindowKind
{
    Desktop,    // what the player sees
    Offscreen,  // real OpenGL without a display
    Headless,   // no system window and no OpenGL: for the counting graphics backend
};

struct WindowSettings
{
    std::string title;  // code page 949
    Size size{1024, 768};
    bool fullScreen = false;
    WindowKind kind = WindowKind::Desktop;
};

struct DisplayMode
{
    int width = 0;
    int height = 0;
    int refreshRate = 0;

    // NOLINTNEXTLINE(modernize-use-nullptr): it takes the 0 of a three-way comparison for a pointer
    auto operator<=>(const DisplayMode&) const = default;
};

// The one window of the client, with its OpenGL 3.3 core context (24 depth and 8 stencil bits), which is
// current from creation on.
class Window
{
public:
    // Null, with the reason logged, when there is no display or no such OpenGL. Falls back to a window
    // when the display has no full-screen mode of that size, and to the desktop's size if that is smaller.
    static std::unique_ptr<Window> Create(const WindowSettings& settings);
    // The window that exists now, or null.
    static Window* Current();

    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    WindowKind Kind() const { return m_kind; }
    Size ClientSize() const { return m_size; }
    bool IsFullScreen() const { return m_fullScreen; }

    void SetTitle(std::string_view title);
    // Brings the window to the front and takes the keyboard.
    void Focus();

    void Swap();

    // The desktop as it was when the window was made.
    DisplayMode DesktopMode() const { return m_desktop; }
    // The display's modes, smallest first.
    std::vector<DisplayMode> Modes() const;
    bool HasMode(Size size) const;
    // Whether the desktop has room for this client area with a frame and a title bar.
    bool FitsOnDesktop(Size size) const;
    // A window is centred, and has no frame when it covers the desktop. On failure the old mode stays.
    // The OpenGL context and all that it holds survive.
    bool SetMode(Size size, bool fullScreen);

    // By which another program can find it under X11; 0 elsewhere and off screen.
    uint64_t SystemId() const;
    // For the rest of this layer; null when headless.
    SDL_Window* Handle() const { return m_handle; }

private:
    explicit Window(const WindowSettings& settings);

    bool Open(std::string_view title);
    Size FitToDesktop(Size size) const;
    bool ApplyMode(Size size, bool fullScreen);
    bool ReplaceOffscreenSurface(Size size);

    WindowKind m_kind;
    Size m_size;
    bool m_fullScreen = false;
    bool m_videoStarted = false;
    DisplayMode m_desktop;
    SDL_Window* m_handle = nullptr;
    void* m_context = nullptr;
};

}  // namespace platform
