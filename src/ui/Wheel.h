#pragma once

#include "input/LocalInput.h"

// Uses this frame's turn of the wheel up: 1 scrolls towards the end of a list, -1 towards its start.
inline int TakeWheelStep()
{
    const float wheel = g_pLocalInput ? g_pLocalInput->TakeWheel() : 0;
    return wheel < 0 ? 1 : wheel > 0 ? -1 : 0;
}
