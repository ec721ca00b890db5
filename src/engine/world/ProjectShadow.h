#pragma once

#include "engine/core/J8Object.h"
#include "platform/gfx/Vertex.h"

#include <span>
#include <vector>

class CJ8Chr;

// The shadow of the character that is being drawn: its own meshes, flattened onto the ground. The
// stencil buffer keeps any pixel from being darkened twice in a frame.
class CProjectShadow : public CJ8Object
{
public:
    CProjectShadow();
    CProjectShadow(const CProjectShadow&) = delete;
    CProjectShadow& operator=(const CProjectShadow&) = delete;
    ~CProjectShadow() override;

    void Release() override { ClearShadows(); }

    // Also enables the shadow.
    void SetDefaultLight();
    // While it is disabled, nothing is added or drawn.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    void Disable() { m_enabled = false; }

    // The character's skins must be in its pose.
    void AddShadow(const CJ8Chr& character, Color color);
    // One triangle list of something that stands at `feet`.
    void AddMesh(std::span<const gfx::NormalUvVertex> vertices, std::span<const uint16_t> indices,
                 const Matrix44& world, const Vector3& feet, Color color);
    void ClearShadows();
    // Leaves the device's states as they were.
    void Render() const;

private:
    // As many meshes as 16-bit indices reach, which is one draw.
    struct Batch
    {
        size_t firstVertex = 0;
        size_t vertexCount = 0;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };

    bool m_enabled = true;
    Vector3 m_lightDirection;
    std::vector<gfx::ColorVertex> m_vertices;
    std::vector<uint16_t> m_indices;
    std::vector<Batch> m_batches;
};

// The shadow that was made last, for as long as it lives.
inline CProjectShadow* g_pProjectShadow = nullptr;
