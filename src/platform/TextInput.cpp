/*
 * Passes text input and the clipboard on to SDL when its video part is running, and otherwise
 * keeps to variables of its own, so callers need not know whether there is a window.
 */
#include "platform/TextInput.h"

#include "base/CodePage.h"

#include <SDL.h>

#include <memory>

namespace platform
{
namespace
{

bool g_active = false;
std::string g_ownClipboard;

}  // namespace

void StartTextInput()
{
    // Recorded even without video, so IsTextInputActive answers by what was asked for.
    g_active = true;
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_StartTextInput();
}

void StopTextInput()
{
    g_active = false;
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_StopTextInput();
}

bool IsTextInputActive()
{
    return g_active;
}

void SetTextInputArea(const Rect& area)
{
    SDL_Rect box{area.left, area.top, area.Width(), area.Height()};
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_SetTextInputRect(&box);
}

std::string GetClipboardText()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return g_ownClipboard;
    // SDL allocates this text, so it has to be released with SDL_free.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? cp949::FromUtf8(text.get()) : "";
}

void SetClipboardText(std::string_view text)
{
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_SetClipboardText(cp949::ToUtf8(text).c_str());
    else
        g_ownClipboard = text;
}

}  // namespace platform
