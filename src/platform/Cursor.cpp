/*
 * Passes the pointer's state on to SDL, but only while the current window is a desktop one.
 * Visibility and confinement are also kept in two flags, which answer the queries with or without
 * a window. A shape is not remembered, so one set without a desktop window is lost.
 */
#include "platform/Cursor.h"

#include "platform/Events.h"
#include "platform/Image.h"
#include "platform/Window.h"

#include <SDL.h>

namespace platform
{
namespace
{

bool g_visible = true;
bool g_confined = false;

SDL_Window* DesktopWindow()
{
    const Window* window = Window::Current();
    return window && window->Kind() == WindowKind::Desktop ? window->Handle() : nullptr;
}

SDL_SystemCursor SystemCursorOf(CursorShape shape)
{
    switch (shape)
    {
    case CursorShape::Hand: return SDL_SYSTEM_CURSOR_HAND;
    case CursorShape::Crosshair: return SDL_SYSTEM_CURSOR_CROSSHAIR;
    case CursorShape::Forbidden: return SDL_SYSTEM_CURSOR_NO;
    case CursorShape::Arrow: break;
    }
    return SDL_SYSTEM_CURSOR_ARROW;
}

// SDL never frees its default cursor here, and frees the last of ours when the window goes.
void ReplaceCursor(SDL_Cursor* cursor)
{
    // When SDL could not make the shape, the present cursor stays.
    if (!cursor)
        return;

    // The new cursor is put to use before the old one is freed, so the one on show is never freed.
    SDL_Cursor* previous = SDL_GetCursor();
    SDL_SetCursor(cursor);
    SDL_FreeCursor(previous);
}

}  // namespace

void SetCursorVisible(bool visible)
{
    g_visible = visible;
    if (DesktopWindow())
        SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE);
}

bool IsCursorVisible()
{
    return g_visible;
}

void SetCursorConfined(bool confined)
{
    g_confined = confined;
    if (SDL_Window* window = DesktopWindow())
        SDL_SetWindowMouseGrab(window, confined ? SDL_TRUE : SDL_FALSE);
}

bool IsCursorConfined()
{
    return g_confined;
}

void WarpCursor(Point position)
{
    // Without a desktop window SDL reports no movement, so the event is posted here and handlers
    // learn of it all the same.
    if (SDL_Window* window = DesktopWindow())
        SDL_WarpMouseInWindow(window, position.x, position.y);
    else
        PostEvent(MouseMoveEvent{position});
}

void SetCursorShape(CursorShape shape)
{
    if (DesktopWindow())
        ReplaceCursor(SDL_CreateSystemCursor(SystemCursorOf(shape)));
}

}  // namespace platform
