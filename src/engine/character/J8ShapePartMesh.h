#pragma once

#include "engine/core/DrawState.h"
#include "engine/core/J8PMeshInstance.h"

#include <optional>
#include <vector>

class J8Texture;

// Of the names in the files of shapes and their parts.
constexpr size_t kMaxShapeFileName = 255;

// One mesh of a shape part, with its material and its animated textures. Without a mesh it does nothing.
class CJ8ShapePartMesh : public CJ8FileObject
{
public:
    CJ8ShapePartMesh();

    void Release() override;
    // The record has no name.
    bool Load(LoadContext& file) override;

    const CJ8PMesh* GetMesh() const { return m_mesh.GetMesh(); }
    // In its own space; all zero without a mesh.
    BoundingBox GetBounds() const;
    const Matrix44& GetMatrix() const { return m_matrix; }
    void ReCalcMatrix(const Matrix44& partMatrix);

    // While its part hides the player, an opaque mesh is drawn translucent.
    void SetBlocking(bool blocking);
    uint32_t GetRenderFlags() const { return m_flags; }
    // Of this moment; null for none.
    J8Texture* GetTexture() const;

    // Culls, chooses the level of detail and animates. `scale` is the largest of the part's.
    void Tick(const Matrix44& partMatrix, const Quaternion& partRotation, float scale);
    // `materialAlpha` stands in for the alpha of the material's colours. A translucent mesh fades with
    // `alpha` only when its part is `inView`.
    void Draw(bool inView, float alpha, std::optional<float> materialAlpha = {}) const;
    // The first triangle whose front the ray hits, in world space.
    bool Pick(const Vector3& origin, const Vector3& direction, Vector3* hit, Vector3* normal) const;

private:
    void AdvanceTexture();
    void FaceCamera(const Matrix44& partMatrix, const Quaternion& partRotation);
    void TickSway(const Matrix44& partMatrix);
    void TurnWithin(const Matrix44& partMatrix, const Matrix44& turn);
    void Enqueue(const gfx::Material& material, bool inView, float alpha) const;
    void DrawNow(const gfx::Material& material, float alpha) const;

    CJ8PMeshInstance m_mesh;
    Vector3 m_offset;
    Matrix44 m_matrix;
    bool m_culled = true;

    DrawState m_state;
    uint32_t m_flags = 0;  // the state's, unless the part is blocking

    std::vector<ResourceRef<J8Texture>> m_textures;
    float m_textureRate = 10;
    float m_textureFrame = 0;

    float m_swayTimer = 0;
    float m_swayTarget = 0;
    float m_sway = 0;
};
