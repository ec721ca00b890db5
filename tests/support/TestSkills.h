#pragma once

#include <cstdint>

// The sample installation's skills, as its tables name them.
namespace sample_skill
{
inline constexpr int32_t kWillowSword = 7001;  // the technique that holds the five below
inline constexpr int32_t kWillowCut = 7101;
inline constexpr int32_t kWhirlingLeaves = 7102;  // around the player
inline constexpr int32_t kThunderBolt = 7103;
inline constexpr int32_t kIronVigour = 7104;   // for oneself
inline constexpr int32_t kFallingStar = 7105;  // aimed at the ground
inline constexpr int32_t kFeatherStep = 7302;  // lets the player leap
}  // namespace sample_skill
