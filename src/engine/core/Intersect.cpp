/*
 * Tests rays against triangles and boxes, and computes face normals. CastRay does the work for the
 * two triangle functions that return the distance and the position within the face, which differ
 * in tolerance and in whether the caller chooses culling. IntersectTriangle makes the same inside
 * test but computes no distance, so a triangle behind the origin counts too.
 */
#include "engine/core/Intersect.h"

#include <algorithm>

// The triangle tests are Möller-Trumbore's, with comparisons that a value which is not a number fails.
namespace
{
constexpr float kTolerance = 0.0001f;
constexpr float kFineTolerance = 0.000001f;

bool CastRay(float tolerance, bool cull, const Vector3& origin, const Vector3& direction,
             const Vector3& corner0, const Vector3& corner1, const Vector3& corner2, float& t, float& u,
             float& v, Vector3* hit)
{
    const Vector3 edge1 = corner1 - corner0;
    const Vector3 edge2 = corner2 - corner0;
    const Vector3 p = direction.Cross(edge2);
    // This is minus the direction times the face normal, so it is negative for a triangle's back.
    const float signedDeterminant = edge1.Dot(p);
    // With culling the sign is kept, so a back face fails the tolerance test just as a ray
    // parallel to the face does.
    const float determinant = cull ? signedDeterminant : std::abs(signedDeterminant);
    // The determinant grows with the triangle's area and the length of the direction, so the
    // tolerance also rejects small triangles. Two edges of 0.005 at right angles, hit head-on by a
    // unit direction, give 0.000025: too little for kTolerance, enough for kFineTolerance.
    if (!(determinant >= tolerance))
        return false;

    // For a back face the offset is reversed. This flips the sign of the three numerators below,
    // so they can be compared with and divided by the positive determinant.
    const Vector3 offset = signedDeterminant > 0 ? origin - corner0 : corner0 - origin;
    const Vector3 q = offset.Cross(edge1);
    const float scaledU = offset.Dot(p);
    const float scaledV = direction.Dot(q);
    // Compares the values while they are still scaled by the determinant, which puts off the
    // divisions until the line is known to pass through the triangle.
    if (!(scaledU >= 0 && scaledV >= 0 && scaledU + scaledV <= determinant))
        return false;

    // Measured in lengths of the direction: a face 10 units away along a direction of length 2
    // gives 5.
    t = edge2.Dot(q) / determinant;
    u = scaledU / determinant;
    v = scaledV / determinant;
    if (hit)
        *hit = origin + direction * t;
    // A hit behind the origin returns false although t, u, v and the hit point have been written.
    // The earlier exits leave them untouched.
    return t >= 0;
}
}  // namespace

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
    return CastRay(kTolerance, true, origin, direction, corner0, corner1, corner2, t, u, v, hit);
}

bool IntersectRayTriangle(bool cull, const Vector3& origin, const Vector3& direction, const Vector3& corner0,
                          const Vector3& corner1, const Vector3& corner2, Vector3* hit, float& t, float& u,
                          float& v)
{
    return CastRay(kFineTolerance, cull, origin, direction, corner0, corner1, corner2, t, u, v, hit);
}

bool IntersectBox(const Vector3& origin, const Vector3& direction, const BoundingBox& box, float enter,
                  float leave)
{
    // Narrows the range from enter to leave, axis by axis, to the part of the ray that lies
    // between the box's two faces. With the origin at 0, a direction of 2 and faces at 4 and 6, a
    // range of 0 to 10 becomes 2 to 3.
    for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
    {
        const float low = box.min.*axis - origin.*axis;
        const float high = box.max.*axis - origin.*axis;
        // A ray parallel to these faces never crosses them, and dividing would give infinities or
        // no number at all. It passes if its origin lies between them or on one.
        if (direction.*axis == 0)
        {
            if (low > 0 || high < 0)
                return false;
            continue;
        }
        // The inner minimum and maximum sort the two crossings, since a negative direction meets
        // the high face first.
        enter = std::max(enter, std::min(low / direction.*axis, high / direction.*axis));
        leave = std::min(leave, std::max(low / direction.*axis, high / direction.*axis));
    }
    return enter <= leave;
}

Vector3 FaceNormal(const Vector3& corner0, const Vector3& corner1, const Vector3& corner2)
{
    // The order of the corners decides the side: (0,0,0), (1,0,0), (0,1,0) give (0,0,1), and
    // swapping the last two reverses it.
    return (corner1 - corner0).Cross(corner2 - corner0).Normalized();
}
