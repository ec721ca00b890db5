#pragma once

#include <cstdint>
#include <string>

struct BuffTableRow;

// What the icon of a status effect says.

// The row's description, with its values at that level in place of the marks. A '|' parts its lines.
std::string BuildDescription(const BuffTableRow& row, int level);

// Under the icon: hours or minutes for what lasts longer than a minute, else seconds.
std::string FormatStateLabel(int32_t seconds);

// In the tooltip. Only a state whose whole duration is above an hour shows hours. Empty without a template.
std::string FormatStateTimeLeft(int32_t remaining, int32_t duration);
