#pragma once

#include <functional>
#include <string_view>

// What the client asks of the desktop around it. Texts are code page 949.
namespace platform
{

// Always logged. Waits for the player only when there is a display and no off-screen or headless window.
void ShowSystemMessage(std::string_view caption, std::string_view text);

// For a file that the client cannot do without: shows the message and asks the main loop to end with
// exit code 1. It returns, so the caller must carry on safely. Once the client is quitting, further
// failures are only logged.
void ReportFatalError(std::string_view caption, std::string_view text);
// The same, for such a file that has failed its load.
void ReportDamagedFile(std::string_view path);

// Whether it is a whole http or https address, without blanks.
bool IsWebAddress(std::string_view address);

// Opens an http or https address in the player's browser; anything else is refused and logged.
bool OpenWebAddress(std::string_view address);

// Stand-ins for the message box and the browser; an empty function brings the real one back.
void SetSystemMessageHook(std::function<void(std::string_view caption, std::string_view text)> hook);
void SetWebAddressHook(std::function<void(std::string_view address)> hook);

}  // namespace platform
