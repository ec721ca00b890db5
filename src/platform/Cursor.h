#pragma once

#include "base/Geometry.h"

// The mouse pointer. All of this works without a window, where it only keeps the state.
namespace platform
{

enum class CursorShape
{
    Arrow,
    Hand,
    Crosshair,
    Forbidden,
};

void SetCursorVisible(bool visible);
bool IsCursorVisible();

// Keeps the pointer inside the window.
void SetCursorConfined(bool confined);
bool IsCursorConfined();

// Moves the pointer to a point of the client area; a MouseMoveEvent follows.
void WarpCursor(Point position);

// Gives the pointer one of the desktop's shapes. Call it on a change, not each frame.
void SetCursorShape(CursorShape shape);

}  // namespace platform
