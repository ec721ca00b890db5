/*
 * Shows messages, reports fatal errors and opens web addresses, each by way of a hook if one is
 * set. A fatal error requests the quit and then goes the way of a plain message: into the log,
 * then to the hook or the box. The box falls back from SDL's own to MessageWindow, and is left out
 * where nobody could see it.
 */
#include "platform/Desktop.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "base/Text.h"
#include "platform/Events.h"
#include "platform/MessageWindow.h"
#include "platform/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cstdio>
#include <unistd.h>

namespace platform
{
namespace
{

constexpr int kFatalExitCode = 1;

std::function<void(std::string_view, std::string_view)> g_messageHook;
std::function<void(std::string_view)> g_addressHook;

bool SomeoneIsWatching()
{
    // An existing window decides alone, whatever the environment says. Only before there is one do
    // the display variables count.
    if (const Window* window = Window::Current())
        return window->Kind() == WindowKind::Desktop;
    return SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY");
}

// SDL starts this program for an address, and reports success even where there is none.
bool HasAddressOpener()
{
    const char* path = SDL_getenv("PATH");
    std::string_view folders = path ? path : "";
    while (!folders.empty())
    {
        // With a PATH of /usr/bin:/bin this tries /usr/bin/xdg-open and then /bin/xdg-open.
        const std::string folder{TakeField(folders, ':')};
        if (access((folder + "/xdg-open").c_str(), X_OK) == 0)
            return true;
    }
    return false;
}

void ShowBox(std::string_view caption, std::string_view text)
{
    // The log may not be open yet, and there may be no display.
    const std::string caption8 = cp949::ToUtf8(caption);
    const std::string text8 = cp949::ToUtf8(text);
    std::fprintf(stderr, "%s: %s\n", caption8.c_str(), text8.c_str());
    if (!SomeoneIsWatching())
        return;

    const Window* window = Window::Current();
    // A result other than 0 means that SDL could not show its box. The fallback gets the texts in
    // code page 949, not the UTF-8 copies.
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, caption8.c_str(), text8.c_str(),
                                 window ? window->Handle() : nullptr) != 0)
        ShowMessageWindow(caption, text);
}

}  // namespace

void ShowSystemMessage(std::string_view caption, std::string_view text)
{
    WriteLog("{}: {}", caption, text);
    if (g_messageHook)
        g_messageHook(caption, text);
    else
        ShowBox(caption, text);
}

void ReportFatalError(std::string_view caption, std::string_view text)
{
    if (QuitRequested())
    {
        WriteLog("{}: {}", caption, text);
        return;
    }

    // This comes before the message, so that a further failure while the box is open finds the
    // quit already requested and is only logged.
    RequestQuit(kFatalExitCode);
    ShowSystemMessage(caption, text);
}

void ReportDamagedFile(std::string_view path)
{
    ReportFatalError(
        "File load failed",
        std::string("The game cannot go on without this file, which is damaged:\n").append(path));
}

bool IsWebAddress(std::string_view address)
{
    const auto hasScheme = [address](std::string_view scheme) {
        return address.size() > scheme.size() &&
               cp949::EqualsNoCase(address.substr(0, scheme.size()), scheme);
    };
    // Taken as unsigned, since the bytes of Korean text are above 0x7F and as negative numbers
    // would count as blanks.
    const auto isBlankOrControl = [](unsigned char c) { return c <= ' ' || c == 0x7F; };
    return (hasScheme("http://") || hasScheme("https://")) &&
           std::none_of(address.begin(), address.end(), isBlankOrControl);
}

// Addresses can carry an account or a session key, so they stay out of the log.
bool OpenWebAddress(std::string_view address)
{
    if (!IsWebAddress(address))
    {
        WriteLog("Refused to open an address that is not a plain http or https one");
        return false;
    }

    // The hook comes before the checks for a display and an opener, so it works on a machine that
    // has neither.
    if (g_addressHook)
    {
        g_addressHook(address);
        return true;
    }

    if (SomeoneIsWatching() && HasAddressOpener() && SDL_OpenURL(cp949::ToUtf8(address).c_str()) == 0)
        return true;

    WriteLog("Can't start the web browser");
    return false;
}

void SetSystemMessageHook(std::function<void(std::string_view caption, std::string_view text)> hook)
{
    g_messageHook = std::move(hook);
}

void SetWebAddressHook(std::function<void(std::string_view address)> hook)
{
    g_addressHook = std::move(hook);
}

}  // namespace platform
