/*
 * Finds the distance from a point to a line segment.
 */
#pragma once

#include "base/Math.h"

#include <algorithm>

inline float SegmentDistance(Vector2 p, Vector2 a, Vector2 b)
{
    const Vector2 along = b - a;
    const Vector2 to = p - a;
    /* The floor avoids dividing by zero when a equals b. */
    const float lengthSquared = std::max(along.x * along.x + along.y * along.y, 1e-9f);
    return (to - along * std::clamp((to.x * along.x + to.y * along.y) / lengthSquared, 0.0f, 1.0f))
        .Magnitude();
}
