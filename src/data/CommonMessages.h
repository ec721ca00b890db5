#pragma once

#include <cstdint>

// Messages that several parts of the game show, named after their texts.
inline constexpr int32_t kMessageNotForAppraised = 4025;
inline constexpr int32_t kMessageNoUseHere = 4026;
inline constexpr int32_t kMessageDoNotGoTogether = 4101;
inline constexpr int32_t kMessageBrokenOff = 4106;
inline constexpr int32_t kMessageNotEnoughToWorkOn = 10010;
inline constexpr int32_t kMessageNotEnoughMoney = 10030;
inline constexpr int32_t kMessageLocked = 52000;
