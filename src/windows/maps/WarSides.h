#pragma once

#include <cstdint>

// UI strings: the names of the two sides of a war, which are the factions 1 and 2.
inline constexpr int32_t kTextWarSides[] = {249, 250};
