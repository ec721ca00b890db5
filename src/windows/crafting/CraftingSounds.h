#pragma once

#include <cstdint>

// A piece of work begins.
inline constexpr int32_t kSoundWork = 18;
