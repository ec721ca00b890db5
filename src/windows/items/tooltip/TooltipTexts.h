#pragma once

#include "base/Color.h"
#include "data/Texts.h"

#include <array>

// The string-table texts that several tooltips use.
namespace tooltip_text
{
inline constexpr int32_t kSealed = 21;
inline constexpr int32_t kType = 22;
inline constexpr int32_t kPrice = 24;
inline constexpr int32_t kGroup = 25;
inline constexpr int32_t kWeapon = 26;
inline constexpr int32_t kDuration = 81;
inline constexpr int32_t kManaCost = 82;
inline constexpr int32_t kHealthCost = 83;
inline constexpr int32_t kExperienceNeeded = 150;
inline constexpr int32_t kActive = 308;
inline constexpr int32_t kTimeLeft = 322;
inline constexpr int32_t kBonus = 325;
inline constexpr int32_t kBonusUnit = 326;
inline constexpr int32_t kFirstGradeRate = 352;  // one for each grade code from 1 to 5
inline constexpr int32_t kSecondRate = 357;
inline constexpr int32_t kMaxUserLevel = 407;
inline constexpr int32_t kFuryNote = 536;
inline constexpr int32_t kNotice = 3018;
inline constexpr int32_t kMaxLevel = 3129;
inline constexpr std::array<int32_t, 6> kAttributes{29, 30, 31, 379, 380, 381};
}  // namespace tooltip_text

// And the UI strings.
namespace tooltip_ui_text
{
inline constexpr int32_t kNextLevel = 544;
inline constexpr int32_t kWornNow = 560;
}  // namespace tooltip_ui_text

bool HasTableString(int32_t id);
// A single blank stands in for a text that is missing.
std::string_view GetLabel(int32_t id);

// What items of the kind are called; nothing for a kind without a name.
std::string_view GetItemKindText(uint8_t kind);

// Of an item's name.
Color GetGradeColour(uint8_t nameGrade);
