#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ObjectPool.h"
#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

// A progressive mesh at its full detail, shared through CJ8Mng<FXPMesh>. Effects rewrite colours and
// texture coordinates on every tick, so each user draws a copy of the vertices, from memory.
class FXPMesh : public CJ8FileObject, public Pooled<FXPMesh, 100>
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;
    // Refuses: the splits are gone once they have been applied.
    bool Save(ByteWriter& file) override;

    std::span<const gfx::ColorUvVertex> Vertices() const { return m_vertices; }
    // A triangle list; every index names a vertex.
    std::span<const uint16_t> Indices() const { return m_indices; }
    const BoundingBox& GetBounds() const { return m_bounds; }

private:
    std::vector<gfx::ColorUvVertex> m_vertices;
    std::vector<uint16_t> m_indices;
    BoundingBox m_bounds;
};
