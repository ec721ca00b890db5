#pragma once

#include "engine/core/DrawState.h"
#include "engine/core/ResourceRef.h"
#include "engine/fx/FXPMesh.h"
#include "engine/fx/FXRenderSwitches.h"

#include <vector>

class J8Texture;

// One textured mesh of an effect shape. A copy shares mesh and textures and has vertices of its own.
class CJ8FXShapePart : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;

    // False, leaving the part without a mesh, when the file cannot be loaded.
    bool SetMesh(std::string_view fileName);

    void Tick(const Matrix44& shapeWorld);
    // Queued when the part blends; else drawn at once, with the shape's depth, lighting and cull switches.
    void Render(const FXRenderSwitches& shapeSwitches) const;

    // Where the corners of the mesh's box have gone; the origin without a mesh.
    Vector3 GetWorldMin() const;
    Vector3 GetWorldMax() const;

    // Replaces the flags that the switches stand for, and keeps the others.
    void SetSwitchFlags(const FXRenderSwitches& switches);
    void SetBlend(const FXRenderSwitches& switches);
    void SetTextureAnimation(float framesPerSecond, bool loops);
    void SetColor(Color color);
    void ScrollUV(Vector2 offset);

private:
    // Null for a slot that is empty or does not exist.
    J8Texture* GetTexture(int index) const;
    J8Texture* CurrentTexture() const;
    void TurnToEye(const Matrix44& shapeWorld);
    void Queue(const gfx::Texture* texture) const;
    void Draw(const gfx::Texture* texture, const FXRenderSwitches& switches) const;

    Vector3 m_position;
    DrawState m_drawState;
    ResourceRef<FXPMesh> m_mesh;
    std::vector<gfx::ColorUvVertex> m_vertices;

    std::vector<ResourceRef<J8Texture>> m_textures;
    float m_textureFrameRate = 10;
    float m_textureTime = 0;  // in frames
    bool m_loopsTextures = true;

    Matrix44 m_world;
    bool m_culled = true;
};
