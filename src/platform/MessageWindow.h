#pragma once

#include <string_view>

namespace platform
{

// A small window with a text in it, which waits for Enter, Escape, a click or its close button. It is for
// desktops on which the system has no message box to offer. False when it cannot be opened.
bool ShowMessageWindow(std::string_view caption, std::string_view text);

}  // namespace platform
