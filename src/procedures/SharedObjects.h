#pragma once

namespace platform
{
class Window;
}

// Makes everything that the procedures share. False when there is no graphics device; what was made
// until then is left for ReleaseSharedObjects.
bool InitSharedObjects(platform::Window& window);

// Deletes it all again, with a timed log line for each step.
void ReleaseSharedObjects();
