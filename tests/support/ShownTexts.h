#pragma once

#include "base/Geometry.h"

#include <string>
#include <vector>

// What each window says within that part of the screen, in UTF-8, a line for each: "text | text".
std::vector<std::string> ShownTexts(const Rect& area);
