#pragma once

#include "base/Geometry.h"
#include "base/Math.h"

#include <array>
#include <optional>

class CJ8HeightMap;

// Where a ray meets the ground.
struct TerrainHit
{
    std::array<Vector3, 3> triangle{};
    Vector3 point{};
    Vector3 cell{};  // the column, the ray's height and the row at which the search ended
};

std::optional<TerrainHit> PickGround(const CJ8HeightMap& heights, const Vector3& origin,
                                     const Vector3& direction);

// Moves the ends onto the rectangle, whose edges all count as inside. False when the segment misses it.
bool ClipSegmentToRect(Vector2& start, Vector2& end, const Rect& area);
