#pragma once

#include "engine/core/BoundingBox.h"

#include <limits>

// Whether the line through `origin` crosses the triangle, from either side and even behind the origin.
bool IntersectTriangle(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                       const Vector3& corner1, const Vector3& corner2);

// Whether the ray hits the triangle's front. The hit lies at origin + direction * t, and at u and v along
// the edges from corner 0 to corners 1 and 2. A hit behind the origin is written too, but gives false.
bool IntersectTriangleEx(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                         const Vector3& corner1, const Vector3& corner2, float& t, float& u, float& v,
                         Vector3* hit = nullptr);

// The same with a finer tolerance, and for the triangle's back too unless `cull` is set.
bool IntersectRayTriangle(bool cull, const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                          const Vector3& corner1, const Vector3& corner2, Vector3* hit, float& t, float& u,
                          float& v);

// Whether the line through `origin` crosses the box, even behind the origin; or only the part of it between
// these two multiples of the direction.
bool IntersectBox(const Vector3& origin, const Vector3& direction, const BoundingBox& box,
                  float enter = -std::numeric_limits<float>::infinity(),
                  float leave = std::numeric_limits<float>::infinity());

// Of unit length, towards the side from which the corners run clockwise.
Vector3 FaceNormal(const Vector3& corner0, const Vector3& corner1, const Vector3& corner2);
