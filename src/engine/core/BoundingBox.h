#pragma once

#include "base/Math.h"

#include <array>

// A box along the axes.
struct BoundingBox
{
    // The smallest box around the positions of a range of vertices; all zero for none.
    template <class Vertices>
    static BoundingBox Around(const Vertices& vertices)
    {
        if (vertices.empty())
            return {};
        BoundingBox box{vertices.front().position, vertices.front().position};
        for (const auto& vertex : vertices)
            box.Include(vertex.position);
        return box;
    }

    void Include(const Vector3& point);

    Vector3 Center() const { return (min + max) * 0.5f; }
    // Half the diagonal.
    float Radius() const { return (max - min).Magnitude() * 0.5f; }
    // Bits 0, 1 and 2 of a corner's index choose the maximum in x, y and z.
    std::array<Vector3, 8> Corners() const;
    // The box around all eight corners after the transform.
    BoundingBox Transformed(const Matrix44& matrix) const;

    Vector3 min{};
    Vector3 max{};
};
