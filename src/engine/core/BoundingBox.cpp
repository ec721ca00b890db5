/*
 * Grows a box point by point and carries it through a matrix by boxing its transformed corners.
 */
#include "engine/core/BoundingBox.h"

void BoundingBox::Include(const Vector3& point)
{
    min = min.Min(point);
    max = max.Max(point);
}

std::array<Vector3, 8> BoundingBox::Corners() const
{
    std::array<Vector3, 8> corners;
    // Corner 5, with bits 0 and 2 set, has the maximum x and z but the minimum y.
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i] = {i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z};
    return corners;
}

BoundingBox BoundingBox::Transformed(const Matrix44& matrix) const
{
    // Starts from a real corner, since a default box would draw in the origin.
    BoundingBox box{min * matrix, min * matrix};
    for (const Vector3& corner : Corners())
        box.Include(corner * matrix);
    return box;
}
