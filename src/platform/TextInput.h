#pragma once

#include "base/Geometry.h"

#include <string>
#include <string_view>

// Between start and stop, typing also yields TextEvent and CompositionEvent. Works without a window.
namespace platform
{

void StartTextInput();
void StopTextInput();
bool IsTextInputActive();

// Where text is being typed, so that the input method can put its candidates beside it.
void SetTextInputArea(const Rect& area);

// The system's clipboard, or without a window one of our own. Text is code page 949.
std::string GetClipboardText();
void SetClipboardText(std::string_view text);

}  // namespace platform
