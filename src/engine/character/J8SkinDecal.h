#pragma once

#include "engine/core/J8Transform.h"
#include "platform/gfx/Vertex.h"

#include <memory>
#include <span>
#include <vector>

namespace gfx
{
class Texture;
}

class CJ8Skin;

// A small picture, such as a guild's emblem, laid onto the skin of a character's part.
class CJ8SkinDecal : public CJ8Transform
{
public:
    static constexpr int kTextureSide = 16;

    // Where the picture lies, in the bind pose.
    struct Placement
    {
        int partIndex = -1;
        Vector3 center;
        Vector3 projectionAxis;  // only faces that look along it take the picture
        Vector3 upAxis;
        int secondIndex = -1;  // at -1 the decal does not follow its joint
        int jointIndex = -1;
        float height = 0.2f;
        float width = 0.2f;
        float depth = 0.2f;
        bool keepX = false;  // otherwise both axes count without their x
    };

    CJ8SkinDecal();
    ~CJ8SkinDecal() override;

    void Release() override;
    // The record within a character file.
    void LoadPlacement(LoadContext& file);
    const Placement& GetPlacement() const { return m_placement; }
    void SetPlacement(const Placement& placement) { m_placement = placement; }

    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }

    void Clear();
    // Cuts the decal's triangles out of the skin.
    void Build(const CJ8Skin& skin);
    // Takes the joint's inverse bind matrix times its current matrix.
    void Deform(const Matrix44& skinMatrix);
    std::span<const gfx::NormalUvVertex> Vertices() const { return m_vertices; }
    size_t GetTriangleCount() const { return m_indices.size() / 3; }

    // The source must be 16 texels square.
    void CopyTexture(const gfx::Texture& source);
    // A strength above 0 becomes the alpha of the whole picture.
    void Render(float strength);

private:
    bool AddPolygon(std::span<const gfx::NormalUvVertex> corners);
    void SetTextureAlpha(uint8_t alpha);

    Placement m_placement;
    std::vector<gfx::NormalUvVertex> m_vertices;
    std::vector<Vector3> m_bindPositions;
    std::vector<uint16_t> m_indices;
    std::unique_ptr<gfx::Texture> m_texture;
    bool m_enabled = false;
};
