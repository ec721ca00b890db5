#pragma once

#include <cstdint>

// UI strings that many windows put on their buttons.
inline constexpr int32_t kTextOk = 1;
inline constexpr int32_t kTextCancel = 2;
inline constexpr int32_t kTextClose = 18;
