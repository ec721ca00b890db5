#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8FileObject.h"

#include <span>
#include <vector>

// Bare triangles for collision and picking (".j8vmesh"). Shared ones come from CJ8Mng<J8VMesh>.
class J8VMesh : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;

    // Each replaces its array by so many zeros, for the caller to fill.
    std::span<Vector3> AllocVertices(size_t count);
    std::span<uint16_t> AllocIndices(size_t count);
    // 8 corners and 12 triangles that face outwards.
    void CreateCube(const Vector3& min, const Vector3& max);

    std::span<const Vector3> Vertices() const { return m_vertices; }
    // Empty when every three vertices make a triangle.
    std::span<const uint16_t> Indices() const { return m_indices; }
    BoundingBox CalcBounds() const;

    // Finds the first triangle, not the nearest, whose front the ray hits. Ray, hit and unit normal are
    // in world space.
    bool Pick(const Matrix44& world, const Vector3& origin, const Vector3& direction, Vector3* hit = nullptr,
              Vector3* normal = nullptr) const;

private:
    std::vector<Vector3> m_vertices;
    std::vector<uint16_t> m_indices;
};
