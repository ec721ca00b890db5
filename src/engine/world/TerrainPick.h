#pragma once

#include "base/Geometry.h"
#include "base/Math.h"

#include <optional>

class CJ8HeightMap;

// Where a ray first meets the ground.
std::optional<Vector3> PickGround(const CJ8HeightMap& heights, const Vector3& origin,
                                  const Vector3& direction);

// Moves the ends onto the rectangle, whose edges all count as inside. False when the segment misses it.
bool ClipSegmentToRect(Vector2& start, Vector2& end, const Rect& area);
