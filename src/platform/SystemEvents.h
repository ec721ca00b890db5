#pragma once

namespace platform
{

// Moves what the window system has to say into the event queue.
void PostSystemEvents();

}  // namespace platform
