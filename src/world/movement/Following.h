#pragma once

#include "base/Math.h"

// Whoever follows another stops this far short of it.
inline constexpr float kFollowDistance = 2;

inline Vector3 PointBehind(const Vector3& leader, const Vector3& follower)
{
    return leader - (leader - follower).Normalized() * kFollowDistance;
}
