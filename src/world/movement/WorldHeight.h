#pragma once

#include "base/Math.h"

// The height at which a body stands at a point: on the terrain, or on a bridge, a floor or a roof.
// Where there are two levels, the point's own y chooses. kNoHeight where there is no ground at all.
float GetWorldHeight(const Vector3& point);

// The point, at that height. One without ground keeps its own.
Vector3 OnGround(const Vector3& point);

// Of the bare terrain, whatever stands on it.
float TerrainHeight(const Vector3& point);
