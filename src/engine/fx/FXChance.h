#pragma once

#include "base/Random.h"
#include "engine/core/BoundingBox.h"

// Effects choose in hundredths of a range, and so never its upper end. With fewer `steps`, they choose
// from only that many of the lowest hundredths.
inline float RandomBetween(float low, float high, int steps = 100)
{
    return low + static_cast<float>(Random::Below(steps)) * (high - low) / 100;
}

inline Vector3 RandomPointIn(const BoundingBox& box)
{
    return {RandomBetween(box.min.x, box.max.x), RandomBetween(box.min.y, box.max.y),
            RandomBetween(box.min.z, box.max.z)};
}
