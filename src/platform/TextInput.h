#pragma once

#include "base/Geometry.h"

// Between start and stop, typing also yields TextEvent and CompositionEvent. Works without a window.
namespace platform
{

void StartTextInput();
void StopTextInput();
bool IsTextInputActive();

// Where text is being typed, so that the input method can put its candidates beside it.
void SetTextInputArea(const Rect& area);

}  // namespace platform
