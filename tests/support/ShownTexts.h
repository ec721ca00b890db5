#pragma once

#include "base/Geometry.h"

#include <string>
#include <string_view>
#include <vector>

class CJ8UIBase;

// What each window says within that part of the screen, in UTF-8, a line for each: "text | text".
std::vector<std::string> ShownTexts(const Rect& area);

// What the text with this ID says: the frontmost that is shown, empty for none; or that of a window, shown or
// not.
std::string TextOf(std::string_view id);
std::string TextOf(const CJ8UIBase& window, std::string_view id);
