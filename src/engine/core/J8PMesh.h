#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8FileObject.h"
#include "platform/gfx/Vertex.h"

#include <memory>
#include <span>
#include <vector>

namespace gfx
{
class IndexBuffer;
class VertexBuffer;
}  // namespace gfx

// A progressive mesh (".j8pmesh"), shared through CJ8Mng<CJ8PMesh> and shown by CJ8PMeshInstance. Its
// levels of detail are worked out once, when it is loaded.
class CJ8PMesh : public CJ8FileObject
{
public:
    static constexpr size_t kFullLevel = 0;

    CJ8PMesh();
    ~CJ8PMesh() override;

    void Release() override;
    bool Load(LoadContext& file) override;

    const BoundingBox& GetBounds() const { return m_bounds; }
    float GetRadius() const { return m_radius; }

    std::span<const gfx::NormalUvVertex> Vertices() const { return m_vertices; }
    // A triangle list; every index names a vertex.
    std::span<const uint16_t> Indices(size_t level = kFullLevel) const;

    // The full level for a mesh without a table of distances, which is logged once.
    size_t LevelForDistance(float distance);

    // With the device's current states.
    void Draw(size_t level);

private:
    struct Level
    {
        float distance = 0;
        std::vector<uint16_t> indices;
        std::unique_ptr<gfx::IndexBuffer> buffer;
    };

    std::vector<gfx::NormalUvVertex> m_vertices;
    std::unique_ptr<gfx::VertexBuffer> m_vertexBuffer;
    std::vector<Level> m_levels;  // the full mesh, then one for each row of the table
    BoundingBox m_bounds;
    float m_radius = 0;
    bool m_missingTableLogged = false;
};
