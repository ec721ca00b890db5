#pragma once

// The places of a player's model. Each body slot is a pair of parts: the piece itself and its overlay.
namespace body_part
{
inline constexpr int kClothes = 0;
inline constexpr int kFace = 2;
inline constexpr int kHead = 4;
inline constexpr int kBoots = 6;
inline constexpr int kHands = 8;
inline constexpr int kHandsOverlay = 9;
inline constexpr int kCount = 10;
}  // namespace body_part

namespace body_plug
{
inline constexpr int kWeapon = 0;
inline constexpr int kWeaponOverlay = 1;
inline constexpr int kSecondWeapon = 2;  // of a pair
inline constexpr int kSecondOverlay = 3;
inline constexpr int kCount = 4;
}  // namespace body_plug

namespace light_step_clip
{
inline constexpr int kSkim = 354;  // over water
inline constexpr int kFly = 355;
inline constexpr int kLand = 356;
}  // namespace light_step_clip

// On to a game board and back.
namespace leap_clip
{
inline constexpr int kStart = 546;
inline constexpr int kOut = 547;
inline constexpr int kStrike = 548;
inline constexpr int kBack = 549;
}  // namespace leap_clip
