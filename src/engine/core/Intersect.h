#pragma once

#include "base/Math.h"

// Whether the line through `origin` crosses the triangle, from either side and even behind the origin.
bool IntersectTriangle(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                       const Vector3& corner1, const Vector3& corner2);

// Whether the ray hits the triangle's front. The hit lies at origin + direction * t, and at u and v along
// the edges from corner 0 to corners 1 and 2. A hit behind the origin is written too, but gives false.
bool IntersectTriangleEx(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                         const Vector3& corner1, const Vector3& corner2, float& t, float& u, float& v,
                         Vector3* hit = nullptr);
