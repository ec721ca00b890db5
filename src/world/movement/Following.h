#pragma once

#include "base/Math.h"

struct TrackRecord;

// Whoever follows another stops this far short of it.
inline constexpr float kFollowDistance = 2;

inline Vector3 PointBehind(const Vector3& leader, const Vector3& follower)
{
    return leader - (leader - follower).Normalized() * kFollowDistance;
}

// The local player goes the way that its leader takes now.
void GoAfterLeader(const TrackRecord& way);
// For one that could not do so then.
void CatchUpWithLeader();
