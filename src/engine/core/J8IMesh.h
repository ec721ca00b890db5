#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8FileObject.h"
#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

// One frame of a vertex-animated mesh. Its record indexes positions and texture coordinates apart, so
// in memory it is a plain triangle list in one colour.
class CJ8IMesh : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;

    // A blank mesh that CopyTo can fill, up to this size, without allocating. False for sizes that no
    // record can have.
    bool Create(int faceCount, int vertexCount, int uvCount);
    // Copies geometry, bounds and colour.
    void CopyTo(CJ8IMesh& target) const;

    int GetFaceCount() const { return static_cast<int>(m_corners.size() / 3); }
    int GetVertexCount() const { return m_vertexCount; }
    bool HasBuffers() const { return !m_corners.empty(); }
    const BoundingBox& GetBounds() const { return m_bounds; }

    // Three for each triangle.
    std::span<gfx::NormalColorUvVertex> Vertices() { return m_corners; }
    std::span<const gfx::NormalColorUvVertex> Vertices() const { return m_corners; }

    Color GetColor() const { return m_color; }
    void SetColor(Color color);

    // With the device's current states.
    void Draw() const;

private:
    std::vector<gfx::NormalColorUvVertex> m_corners;
    BoundingBox m_bounds;
    int m_vertexCount = 0;
    Color m_color = 0xFFFFFFFF;
};
