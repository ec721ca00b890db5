#pragma once

#include <cmath>

namespace stand_in
{

// The stand-in knows no heights: the client puts everything on its own ground.
struct Place
{
    float x = 0;
    float z = 0;

    float DistanceTo(Place other) const { return std::hypot(other.x - x, other.z - z); }

    // That far along the way, and no further than its end.
    Place Towards(Place end, float distance) const
    {
        const float whole = DistanceTo(end);
        if (!(distance < whole))
            return end;
        return {x + (end.x - x) * distance / whole, z + (end.z - z) * distance / whole};
    }
};

}  // namespace stand_in
