#pragma once

#include <string>
#include <vector>

class CUIItemIcon;

// The icon's tooltip. Blank lines are left out. A line that is not white starts with its colour, as in
// "red Level : 4", and a suffix follows its line after a '|'.
std::vector<std::string> TooltipLines(CUIItemIcon& icon);
