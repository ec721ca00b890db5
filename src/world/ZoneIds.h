#pragma once

// Zones with rules of their own.
namespace zone_id
{
inline constexpr int kBattleRealm = 233;
inline constexpr int kOreWar = 235;
}  // namespace zone_id
