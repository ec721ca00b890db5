#pragma once

#include <cfloat>

// What a height query gives where there is nothing to stand on.
constexpr float kNoHeight = -FLT_MAX;
