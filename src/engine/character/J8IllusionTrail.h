#pragma once

#include "engine/core/J8Object.h"
#include "engine/core/ResourceRef.h"
#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

class J8Texture;

// The glowing strip that a thrown weapon leaves behind.
class CJ8IllusionTrail : public CJ8Object
{
public:
    static constexpr size_t kMaxVertices = 1000;

    CJ8IllusionTrail();

    // From the middle of the strip to its edge.
    void SetWidth(const Vector3& side) { m_side = side; }
    // Gives the number of vertices; a full strip stays as it is.
    size_t AddPoint(const Vector3& position);
    void RemoveFront();
    std::span<const gfx::UvVertex> Vertices() const { return m_vertices; }

    // Gives the number of vertices.
    size_t Render() const;

private:
    void SpreadTexture();

    std::vector<gfx::UvVertex> m_vertices;
    Vector3 m_side;
    ResourceRef<J8Texture> m_texture;
};
