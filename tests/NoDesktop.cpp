// Tests run the same on a developer's desktop as on a build machine: no box waits for a click, no
// browser opens and nothing is heard.

#include <cstdlib>

namespace
{

[[gnu::constructor]] void HideTheDesktop()
{
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    setenv("SDL_AUDIODRIVER", "none", 1);
}

}  // namespace
