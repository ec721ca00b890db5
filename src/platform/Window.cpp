/*
 * Creates the client's one SDL window with its OpenGL context and switches it between windowed and
 * full-screen modes. Create checks the size, has Open start SDL video and make the hidden window
 * and then the context, and settles the first mode through SetMode. SetMode checks and records a
 * mode, while ApplyMode carries it out by kind: nothing when headless, a new surface when off
 * screen, SDL calls on a desktop. g_current is a borrowed pointer that the destructor clears.
 */
#include "platform/Window.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "platform/Cursor.h"
#include "platform/TextInput.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <algorithm>
#include <string>
#include <thread>

namespace platform
{
namespace
{

constexpr int kMaxSide = 16384;
// What a frame and title bar may take: on a 1920 x 1080 desktop a framed window can be at most
// 1914 x 1051.
constexpr Size kFrameAllowance{6, 29};
constexpr const char* kOffscreenDriver = "offscreen";

// The display that is pretended when there is none.
constexpr DisplayMode kVirtualDesktop{1920, 1080, 60};
// Modes hands these out as they stand, so they must stay sorted by width, then height.
constexpr DisplayMode kVirtualModes[] = {{800, 600, 60},   {1024, 768, 60}, {1280, 720, 60},
                                         {1280, 1024, 60}, {1600, 900, 60}, kVirtualDesktop};

Window* g_current = nullptr;

bool IsUsable(Size size)
{
    return size.width > 0 && size.height > 0 && size.width <= kMaxSide && size.height <= kMaxSide;
}

// SDL keeps only its latest error, so call this before anything else goes to SDL. The constant
// false lets a caller log and fail in one statement.
bool LogFailure(const char* what)
{
    WriteLog("Window - {} ({})", what, SDL_GetError());
    return false;
}

// SDL picks its driver when video starts, so this has to run before SDL_InitSubSystem.
void SetHints(WindowKind kind)
{
    const bool offscreen = kind == WindowKind::Offscreen;
    // Drops what an earlier off-screen window forced, so that the environment's choice counts
    // again.
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (offscreen)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, kOffscreenDriver, SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, offscreen ? "1" : "0");
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    // Two quick clicks on neighbouring cells or buttons are no double click.
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "4");
}

// Without graphics hardware, Mesa draws with a thread for each core. One more thread has to feed them.
void LeaveCoreForMainThread()
{
    // An unknown count comes back as 0 and, like a single core, changes nothing. With 8 cores the
    // value is 7, unless the environment already holds one.
    if (const unsigned cores = std::thread::hardware_concurrency(); cores > 1)
        SDL_setenv("LP_NUM_THREADS", std::to_string(cores - 1).c_str(), false);
}

// Left to itself, SDL falls back on a driver that shows nothing, and the player would wait for ever.
bool FellBackToNoDisplay()
{
    // A driver hint that is set means the driver was asked for, by SetHints or the environment,
    // and is no fallback.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return (driver == kOffscreenDriver || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER);
}

// The attributes affect only windows created after them. Replacement surfaces are made here too,
// so that they suit the context they take over.
SDL_Window* CreateHiddenWindow(const std::string& title, Size size)
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    for (const SDL_GLattr channel :
         {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width,
                            size.height, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
}

int DisplayOf(SDL_Window* window)
{
    // SDL reports failure as a negative index; the first display then stands in.
    return std::max(SDL_GetWindowDisplayIndex(window), 0);
}

bool EnterFullScreen(SDL_Window* window, Size size)
{
    const SDL_DisplayMode wanted{0, size.width, size.height, 0, nullptr};
    SDL_DisplayMode mode;
    if (!SDL_GetClosestDisplayMode(DisplayOf(window), &wanted, &mode))
        return false;

    SDL_SetWindowSize(window, size.width, size.height);
    // The mode is stored first, because going full screen switches the display to the mode the
    // window holds.
    return SDL_SetWindowDisplayMode(window, &mode) == 0 &&
           SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN) == 0;
}

bool EnterWindowed(SDL_Window* window, Size size, bool framed)
{
    if (SDL_SetWindowFullscreen(window, 0) != 0)
        return false;

    // The value carries the display's index, so the window is centred on the display it is already
    // on. Centring depends on the window's size, so the position is set after the size.
    const int centred = static_cast<int>(SDL_WINDOWPOS_CENTERED_DISPLAY(DisplayOf(window)));
    SDL_SetWindowBordered(window, framed ? SDL_TRUE : SDL_FALSE);
    SDL_SetWindowSize(window, size.width, size.height);
    SDL_SetWindowPosition(window, centred, centred);
    return true;
}

}  // namespace

std::unique_ptr<Window> Window::Create(const WindowSettings& settings)
{
    if (!IsUsable(settings.size))
    {
        WriteLog("Window - Can't be {} x {}", settings.size.width, settings.size.height);
        return nullptr;
    }

    std::unique_ptr<Window> window(new Window(settings));
    if (settings.kind != WindowKind::Headless && !window->Open(settings.title))
        return nullptr;

    // A full-screen wish of 2560 x 1440 on a 1920 x 1080 desktop without that mode fails in
    // SetMode, shrinks to 1920 x 1080 in FitToDesktop, and ends as a window without a frame.
    if (!settings.fullScreen || !window->SetMode(settings.size, true))
        window->SetMode(window->FitToDesktop(settings.size), false);

    // What was asked for while there was no window holds for this one.
    g_current = window.get();
    SetCursorVisible(IsCursorVisible());
    SetCursorConfined(IsCursorConfined());
    IsTextInputActive() ? StartTextInput() : StopTextInput();
    return window;
}

Window* Window::Current()
{
    return g_current;
}

Window::Window(const WindowSettings& settings)
    : m_kind(settings.kind), m_size(settings.size), m_desktop(kVirtualDesktop)
{}

// Takes down in reverse order of Open. Each step is checked on its own, since Open may have
// stopped halfway. The comparison keeps a window that failed to open from clearing the pointer to
// another.
Window::~Window()
{
    if (g_current == this)
        g_current = nullptr;
    if (m_context)
        SDL_GL_DeleteContext(m_context);
    if (m_handle)
        SDL_DestroyWindow(m_handle);
    if (m_videoStarted)
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::Open(std::string_view title)
{
    SetHints(m_kind);
    SDL_SetHint(SDL_HINT_APP_NAME, cp949::ToUtf8(title).c_str());  // for the desktop's volume control
    LeaveCoreForMainThread();
    m_videoStarted = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (!m_videoStarted)
        return LogFailure("No display");
    if (FellBackToNoDisplay())
    {
        WriteLog("Window - No display");
        return false;
    }

    m_handle = CreateHiddenWindow(cp949::ToUtf8(title), m_size);
    if (!m_handle)
        return LogFailure("Can't create the window");

    m_context = SDL_GL_CreateContext(m_handle);
    if (!m_context)
        return LogFailure("OpenGL 3.3 is not available");

    // The environment can choose the off-screen driver for a desktop window. The kind is corrected
    // before the desktop's mode and the swap interval are dealt with, as both depend on it.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == kOffscreenDriver)
        m_kind = WindowKind::Offscreen;

    SDL_DisplayMode desktop;
    if (m_kind == WindowKind::Desktop && SDL_GetDesktopDisplayMode(DisplayOf(m_handle), &desktop) == 0)
        m_desktop = {desktop.w, desktop.h, desktop.refresh_rate};
    // Not every driver can wait for the display, so the main loop keeps time as well.
    if (m_kind == WindowKind::Desktop)
        SDL_GL_SetSwapInterval(1);
    SDL_ShowWindow(m_handle);
    return true;
}

void Window::SetTitle(std::string_view title)
{
    if (m_handle)
        SDL_SetWindowTitle(m_handle, cp949::ToUtf8(title).c_str());
}

void Window::Focus()
{
    if (m_handle)
        SDL_RaiseWindow(m_handle);
}

uint64_t Window::SystemId() const
{
    SDL_SysWMinfo info;
    // SDL fills the structure only when it finds a version there that it knows.
    SDL_VERSION(&info.version);
    const bool known = m_handle && SDL_GetWindowWMInfo(m_handle, &info) && info.subsystem == SDL_SYSWM_X11;
    return known ? info.info.x11.window : 0;
}

void Window::Swap()
{
    if (m_handle)
        SDL_GL_SwapWindow(m_handle);
}

std::vector<DisplayMode> Window::Modes() const
{
    if (m_kind != WindowKind::Desktop)
        return {std::begin(kVirtualModes), std::end(kVirtualModes)};

    std::vector<DisplayMode> modes;
    const int display = DisplayOf(m_handle);
    // On failure the count is negative and the list stays empty, so HasMode then refuses every
    // full-screen size.
    for (int index = 0; index < SDL_GetNumDisplayModes(display); ++index)
    {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, index, &mode) == 0)
            modes.push_back({mode.w, mode.h, mode.refresh_rate});
    }
    std::sort(modes.begin(), modes.end());
    // Only neighbours are compared, hence the sort. 1920 x 1080 at 60 and at 144 both stay; modes
    // that differ only in pixel format become one.
    modes.erase(std::unique(modes.begin(), modes.end()), modes.end());
    return modes;
}

bool Window::HasMode(Size size) const
{
    const auto matches = [size](const DisplayMode& mode) { return size == Size{mode.width, mode.height}; };
    return std::ranges::any_of(Modes(), matches);
}

bool Window::FitsOnDesktop(Size size) const
{
    return size.width <= m_desktop.width - kFrameAllowance.width &&
           size.height <= m_desktop.height - kFrameAllowance.height;
}

// The size may have been chosen on a larger display, and this one would hide the edges of the game.
Size Window::FitToDesktop(Size size) const
{
    // If either side is too large, both are replaced: 1024 x 1200 on a 1920 x 1080 desktop becomes
    // 1920 x 1080, not 1024 x 1080.
    const bool fits = size.width <= m_desktop.width && size.height <= m_desktop.height;
    return fits || m_kind != WindowKind::Desktop ? size : Size{m_desktop.width, m_desktop.height};
}

bool Window::SetMode(Size size, bool fullScreen)
{
    if (!IsUsable(size) || (fullScreen && !HasMode(size)))
    {
        WriteLog("Window - The display has no mode of {} x {}", size.width, size.height);
        return false;
    }

    if (!ApplyMode(size, fullScreen))
    {
        // Logged before going back, because the calls that restore the old mode could replace
        // SDL's error. m_size and m_fullScreen still describe that mode, as they change only on
        // success.
        LogFailure("Can't change the display mode");
        ApplyMode(m_size, m_fullScreen);
        return false;
    }

    m_size = size;
    m_fullScreen = fullScreen;
    return true;
}

bool Window::ApplyMode(Size size, bool fullScreen)
{
    if (m_kind == WindowKind::Headless)
        return true;
    if (m_kind == WindowKind::Offscreen)
        return size == m_size || ReplaceOffscreenSurface(size);
    // A frame without room would push the lowest rows of the game off the desktop.
    return fullScreen ? EnterFullScreen(m_handle, size) : EnterWindowed(m_handle, size, FitsOnDesktop(size));
}

// The off-screen driver cannot resize its surface, so the context moves to a new one.
bool Window::ReplaceOffscreenSurface(Size size)
{
    SDL_Window* replacement = CreateHiddenWindow(SDL_GetWindowTitle(m_handle), size);
    if (!replacement)
        return false;

    // After the swap, replacement names the old surface; without it, the new one. Either way the
    // one not in use is destroyed. The handle changes here, so a pointer from Handle must not be
    // kept across SetMode.
    const bool moved = SDL_GL_MakeCurrent(replacement, m_context) == 0;
    if (moved)
        std::swap(m_handle, replacement);
    SDL_DestroyWindow(replacement);
    return moved;
}

}  // namespace platform
