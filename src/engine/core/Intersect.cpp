#include "engine/core/Intersect.h"

namespace
{
constexpr float kTolerance = 0.0001f;
}

// Both are the Möller-Trumbore test, with comparisons that a value which is not a number fails.

bool IntersectTriangle(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                       const Vector3& corner1, const Vector3& corner2)
{
    const Vector3 edge1 = corner1 - corner0;
    const Vector3 edge2 = corner2 - corner0;
    const Vector3 p = direction.Cross(edge2);
    const float signedDeterminant = edge1.Dot(p);
    const float determinant = std::abs(signedDeterminant);

    const Vector3 offset = signedDeterminant > 0 ? origin - corner0 : corner0 - origin;
    const float u = offset.Dot(p);
    const float v = direction.Dot(offset.Cross(edge1));
    return determinant >= kTolerance && u >= 0 && v >= 0 && u + v <= determinant;
}

bool IntersectTriangleEx(const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                         const Vector3& corner1, const Vector3& corner2, float& t, float& u, float& v,
                         Vector3* hit)
{
    const Vector3 edge1 = corner1 - corner0;
    const Vector3 edge2 = corner2 - corner0;
    const Vector3 p = direction.Cross(edge2);
    // This is minus the direction times the face normal, so it also rejects a triangle's back.
    const float determinant = edge1.Dot(p);
    if (!(determinant >= kTolerance))
        return false;

    const Vector3 offset = origin - corner0;
    const Vector3 q = offset.Cross(edge1);
    const float scaledU = offset.Dot(p);
    const float scaledV = direction.Dot(q);
    if (!(scaledU >= 0 && scaledV >= 0 && scaledU + scaledV <= determinant))
        return false;

    t = edge2.Dot(q) / determinant;
    u = scaledU / determinant;
    v = scaledV / determinant;
    if (hit)
        *hit = origin + direction * t;
    return t >= 0;
}
