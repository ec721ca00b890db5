#include "platform/TextInput.h"

#include <SDL.h>

namespace platform
{
namespace
{

bool g_active = false;

}  // namespace

void StartTextInput()
{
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

}  // namespace platform
